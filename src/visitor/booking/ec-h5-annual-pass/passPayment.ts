import { annualPassApi } from '@/core/api/annualPasses'
import type { AnnualPassOrderReply } from '@/core/records/annualPasses'
import { usePaymentNotice } from '@/visitor/shared/payments/paymentNotice'
import { resultOf, visit } from '@/visitor/shared/payments/paymentStep'
import {
  forgetStarted,
  isOpen,
  isUnderWay,
  lastStarted,
  toTheEnd,
} from '@/visitor/shared/payments/startedPayments'
import { toast } from '@/visitor/ui'

const PAID = ['ISSUING', 'ACTIVE', 'PARTIAL_USED', 'MANUAL']

/** A payment can still be on its way to the service, so nobody is promised that none was made. */
export const CANCELLED = '这张年卡已取消。如果已经付款，款项会原路退回。'

const screen = '/ec/h5/annual-pass'

/** Takes the visitor to the payment side's page for a pass, and finds out whether it was paid. */
export function usePassPayment(userId: number, reload: () => Promise<void>) {
  const tell = usePaymentNotice()

  const pay = ({ passNo, payNo, payUrl }: AnnualPassOrderReply): Promise<void> =>
    toTheEnd(passNo, async () => {
      const payment = { wish: { userId }, bizNo: passNo, screen }
      if (await visit({ payNo, payUrl }, 'WECHAT', payment)) await end(passNo)
    })

  async function end(passNo: string): Promise<void> {
    let status = ''
    const result = await resultOf(async () => {
      status = (await annualPassApi.my(userId)).find((pass) => pass.passNo === passNo)?.status ?? ''
      return status === 'REFUNDED' || PAID.includes(status)
    })
    forgetStarted(passNo)
    void reload()
    if (status === 'REFUNDED') return tell(CANCELLED)
    if (result === 'paid') return toast('支付成功，正在出票', 'success')
    await tell('还没有收到付款。如已付款，到账后会自动出票；如未付款，可在年卡上继续支付，不会重复扣款。')
  }

  const left = lastStarted(userId, (payment) => payment.screen === screen && isOpen(payment))
  if (left && !isUnderWay(left.bizNo)) void toTheEnd(left.bizNo, () => end(left.bizNo))

  return { pay }
}
