import { getCurrentScope } from 'vue'
import { annualPassApi } from '@/core/api/annualPasses'
import type { AnnualPassOrderReply } from '@/core/records/annualPasses'
import { usePaymentNotice } from '@/visitor/shared/payments/paymentNotice'
import { visitPaymentPage, waitForResult } from '@/visitor/shared/payments/paymentStep'
import {
  isOnPaymentPage,
  isUnderWay,
  findLastStartedPayment,
  markUnderWay,
  removeStartedPayment,
} from '@/visitor/shared/payments/startedPayments'
import { toast } from '@/visitor/ui'

const PAID_STATUSES = ['ISSUING', 'ACTIVE', 'PARTIAL_USED', 'MANUAL']

/** The text mentions a possible payment, because a new one may not have reached the service yet. */
export const CANCELLED = '这张年卡已取消。如果已经付款，款项会原路退回。'

const PAGE = '/ec/h5/annual-pass'

/**
 * `pay` opens the payment page for a pass, and shows the result when the visitor is back. If the client was
 * closed meanwhile, the result is shown as soon as this screen opens again.
 */
export function usePassPayment(userId: number, reload: () => Promise<void>) {
  const showNotice = usePaymentNotice()
  const scope = getCurrentScope()!

  const pay = ({ passNo, payNo, payUrl }: AnnualPassOrderReply): Promise<void> =>
    markUnderWay(passNo, async () => {
      const payment = { wish: { userId }, bizNo: passNo, screen: PAGE }
      const hasVisited = await visitPaymentPage({ payNo, payUrl }, 'WECHAT', payment, () => scope.active)
      if (hasVisited) await showResult(passNo)
    })

  async function showResult(passNo: string): Promise<void> {
    let status = ''
    const result = await waitForResult(async () => {
      status = (await annualPassApi.my(userId)).find((pass) => pass.passNo === passNo)?.status ?? ''
      return status === 'REFUNDED' || PAID_STATUSES.includes(status)
    })
    removeStartedPayment(passNo)
    void reload()
    if (status === 'REFUNDED') return showNotice(CANCELLED)
    if (result === 'paid') return toast('支付成功，正在出票', 'success')
    await showNotice(
      '还没有收到付款。如已付款，到账后会自动出票；如未付款，可在年卡上继续支付，不会重复扣款。',
    )
  }

  const interrupted = findLastStartedPayment(
    userId,
    (payment) => payment.screen === PAGE && isOnPaymentPage(payment),
  )
  if (interrupted && !isUnderWay(interrupted.bizNo)) {
    void markUnderWay(interrupted.bizNo, () => showResult(interrupted.bizNo))
  }

  return { pay }
}
