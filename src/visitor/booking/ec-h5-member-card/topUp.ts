import { memberAccountApi } from '@/core/api/memberAccounts'
import { yuanOf } from '@/core/lib/money'
import type { MemberAccountRecord, MemberRecharge } from '@/core/records/memberAccounts'
import { usePaymentNotice } from '@/visitor/shared/payments/paymentNotice'
import {
  findLastStartedPayment,
  removeStartedPayment,
  startedPaymentNumberOf,
} from '@/visitor/shared/payments/startedPayments'
import { toast } from '@/visitor/ui'
import { useCardPayment } from './cardPayment'

type Wish = Omit<MemberRecharge, 'bizNo'>

/** `onChange` runs whenever money may have moved, with the new account if the service returned it. */
export function useTopUp(onChange: (account?: MemberAccountRecord) => void) {
  const { payOnce, isResultUnknown } = useCardPayment()
  const showNotice = usePaymentNotice('充值结果')

  /**
   * Returns true once the money is in the account. An unpaid top-up stays stored: if the visitor confirms the
   * same sum again, it continues under the same number. So a late payment can't be followed by a second one.
   */
  async function topUp(wish: Wish, isResumed?: boolean): Promise<boolean> {
    const startedNumber = startedPaymentNumberOf(wish)
    const payment = await payOnce({
      wish,
      send: (bizNo) => memberAccountApi.recharge({ ...wish, bizNo }),
      makeNumber: () => startedNumber ?? `RC${Date.now()}`,
      method: wish.channel,
      isResumed,
      failed: '充值失败',
    })
    onChange(payment?.reply)
    if (!payment) return false
    const { result, bizNo, hasVisited, isEarlierRequest, reply } = payment
    if (result !== 'paid') {
      if (hasVisited || !reply) {
        await showNotice(
          '还没有收到付款。如已付款，到账后会自动记入余额；如未付款，可再次确认充值，不会重复扣款。',
        )
      }
      return false
    }
    removeStartedPayment(bizNo)
    if (isEarlierRequest) return true // `useOnce` has already shown a message.
    if (!startedNumber || hasVisited) {
      toast('充值成功', 'success')
    } else {
      await showNotice(`上次的 ¥${yuanOf(wish.cent)} 充值已到账，这次没有再扣款。如需再充一笔，请重新充值。`)
    }
    return true
  }

  /** Shows the result of a top-up if the client was closed while the visitor was on the payment page. */
  async function endInterrupted(userId: number): Promise<void> {
    const startedTopUp = findLastStartedPayment<Wish>(userId, ({ wish, screen }) => screen && 'cent' in wish)
    if (startedTopUp) await topUp(startedTopUp.wish, true)
  }

  return { topUp, endInterrupted, isResultUnknown }
}
