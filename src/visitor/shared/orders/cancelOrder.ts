import { ecOrderApi } from '@/core/api/ec/orders'
import { ask, attempt, toast } from '@/visitor/ui'

/**
 * Cancels an unpaid order if its visitor says yes to the question. Afterwards the order is to be read again,
 * also when that failed: a lost reply may have been a yes. False when nothing was tried.
 */
export async function cancelOrder(orderNo: string, question: string): Promise<boolean> {
  if (!(await ask(question, { title: '取消订单', no: '暂不取消' }))) return false
  if (await attempt(() => ecOrderApi.cancel(orderNo), '取消失败')) toast('订单已取消', 'success')
  return true
}
