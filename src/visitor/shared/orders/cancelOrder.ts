import { ecOrderApi } from '@/core/api/ec/orders'
import { ask, attempt, toast } from '@/visitor/ui'

/**
 * Cancels an unpaid order after a question. Returns false if the visitor declined. Otherwise the caller must
 * load the order again, also after a failure: the service may have cancelled it although the reply was lost.
 */
export async function cancelOrder(orderNo: string, question: string): Promise<boolean> {
  if (!(await ask(question, { title: '取消订单', no: '暂不取消' }))) return false
  if (await attempt(() => ecOrderApi.cancel(orderNo), '取消失败')) toast('订单已取消', 'success')
  return true
}
