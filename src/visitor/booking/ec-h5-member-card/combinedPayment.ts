import { memberAccountApi } from '@/core/api/memberAccounts'
import { messageOf } from '@/core/http'
import { yuanOf } from '@/core/lib/money'
import { latestEntries } from '@/core/members/memberLedger'
import type { MemberAccountRecord, MemberPayment, MemberPaySplit } from '@/core/records/memberAccounts'
import { usePaymentNotice } from '@/visitor/shared/payments/paymentNotice'
import { COMBINED, takeBack } from '@/visitor/shared/payments/paymentStep'
import { forgetStarted, isUnderWay, lastStarted, toTheEnd } from '@/visitor/shared/payments/startedPayments'
import { toast } from '@/visitor/ui'
import { useMoneyOnce } from './moneyOnce'

type Wish = Omit<MemberPayment, 'bizNo'>

const UNCLEAR = '支付结果暂未确认，请稍后在交易记录中查看，先不要重复支付'

/** They are made one after the other. */
const ANY = 'AP'

/** `moved` hears that money may have moved, with the account as it is now, if anybody told. */
export function useCombinedPayment(moved: (account?: MemberAccountRecord) => void) {
  const { moveMoney, unsure } = useMoneyOnce()
  const tell = usePaymentNotice()

  /** Gives the split of what is paid, and nothing when the visitor may try again. */
  const pay = (wish: Wish, begun?: string) => toTheEnd(ANY, () => payOnce(wish, begun))

  async function payOnce(wish: Wish, begun?: string): Promise<{ split?: MemberPaySplit } | undefined> {
    const payment = await moveMoney({
      wish,
      send: (bizNo) => memberAccountApi.pay({ ...wish, bizNo }),
      makeNumber: () => begun ?? `AP${Date.now()}`,
      method: 'WECHAT',
      isBack: !!begun,
      failed: '支付失败',
    })
    if (!payment) return void moved()
    const { bizNo, reply, result, elsewhere, isOther } = payment
    if (!reply || result === 'unclear') {
      moved()
      await tell(UNCLEAR)
      return {}
    }
    if (result === 'unpaid' && !(await isPaidAfterAll(payment.wish, bizNo, reply))) return undefined
    forgetStarted(bizNo)
    moved(reply.account)
    const { thirdPartyCent } = reply
    const done = elsewhere
      ? COMBINED.paid(payment.wish.amountCent - thirdPartyCent)
      : `支付成功，第三方需付 ¥${yuanOf(thirdPartyCent)}`
    if (!isOther) toast(done, 'success')
    return { split: reply }
  }

  /** Gives the member money back, unless the rest was paid in the last moment. */
  async function isPaidAfterAll(wish: Wish, bizNo: string, { thirdPartyCent }: MemberPaySplit) {
    const { userId, amountCent } = wish
    const end = await takeBack(() => memberAccountApi.rollback({ userId, bizNo }), {
      isPaid: async () => !(await memberAccountApi.pay({ ...wish, bizNo })).payNo,
      isReturned: async () => (await entriesOf(userId, bizNo)).includes('REFUND'),
    })
    if (end === 'paid') return true
    if (end === 'returned') forgetStarted(bizNo)
    moved()
    await tell(end === 'unclear' ? UNCLEAR : COMBINED[end](amountCent - thirdPartyCent))
    return false
  }

  /** After a reload, the account may still hold money for a payment whose rest nobody has paid. */
  async function endLast(userId: number): Promise<void> {
    const last = lastStarted<Wish>(userId, ({ wish }) => 'amountCent' in wish)
    if (!last || isUnderWay(ANY)) return
    const { wish, bizNo } = last
    try {
      const entries = await entriesOf(userId, bizNo)
      // Sent again, a payment that was never booked would take money that nobody wants to pay any more.
      if (!entries.length || entries.includes('REFUND')) forgetStarted(bizNo)
      else await pay(wish, bizNo)
    } catch (error) {
      // The next visit looks again; by then the service may have given the money back by itself.
      console.error(messageOf(error, '查询未完成的支付失败'))
    }
  }

  return { pay, endLast, unsure }
}

/** What the ledger says of a payment. */
const entriesOf = async (userId: number, number: string) =>
  (await latestEntries(userId)).filter(({ bizNo }) => bizNo === number).map(({ bizType }) => bizType)
