import { memberAccountApi } from '@/core/api/memberAccounts'
import { yuanOf } from '@/core/lib/money'
import type { MemberAccountRecord, MemberRecharge } from '@/core/records/memberAccounts'
import { usePaymentNotice } from '@/visitor/shared/payments/paymentNotice'
import { forgetStarted, lastStarted, startedNumber } from '@/visitor/shared/payments/startedPayments'
import { toast } from '@/visitor/ui'
import { useMoneyOnce } from './moneyOnce'

type Wish = Omit<MemberRecharge, 'bizNo'>

/** `moved` hears that money may have moved, with the account as it is now, if anybody told. */
export function useTopUp(moved: (account?: MemberAccountRecord) => void) {
  const { moveMoney, unsure } = useMoneyOnce()
  const tell = usePaymentNotice('充值结果')

  /** True once the money is there. What isn't paid so far goes on under its number. */
  async function topUp(wish: Wish, isBack?: boolean): Promise<boolean> {
    const before = startedNumber(wish)
    const done = await moveMoney({
      wish,
      send: (bizNo) => memberAccountApi.recharge({ ...wish, bizNo }),
      makeNumber: () => before ?? `RC${Date.now()}`,
      method: wish.channel,
      isBack,
      failed: '充值失败',
    })
    moved(done?.reply)
    if (!done) return false
    if (done.result === 'paid') {
      forgetStarted(done.bizNo)
      if (done.isOther) return true
      if (!before || done.elsewhere) toast('充值成功', 'success')
      else await tell(`上次的 ¥${yuanOf(wish.cent)} 充值已到账，这次没有再扣款。如需再充一笔，请重新充值。`)
      return true
    }
    if (done.elsewhere || !done.reply)
      await tell('还没有收到付款。如已付款，到账后会自动记入余额；如未付款，可再次确认充值，不会重复扣款。')
    return false
  }

  /** Ends the one whose visitor left for the payment side's page and finds the client started anew. */
  async function endLast(userId: number): Promise<void> {
    const left = lastStarted<Wish>(userId, ({ wish, screen }) => screen && 'cent' in wish)
    if (left) await topUp(left.wish, true)
  }

  return { topUp, endLast, unsure }
}
