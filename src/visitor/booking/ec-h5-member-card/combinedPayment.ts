import { memberAccountApi } from '@/core/api/memberAccounts'
import { messageOf } from '@/core/http'
import { yuanOf } from '@/core/lib/money'
import { latestEntries } from '@/core/members/memberLedger'
import type { MemberAccountRecord, MemberPayment, MemberPaySplit } from '@/core/records/memberAccounts'
import { usePaymentNotice } from '@/visitor/shared/payments/paymentNotice'
import { COMBINED, takeBack } from '@/visitor/shared/payments/paymentStep'
import {
  forgetStarted,
  isRecent,
  isUnderWay,
  lastStarted,
  started,
  startedNumber,
  toTheEnd,
} from '@/visitor/shared/payments/startedPayments'
import { toast } from '@/visitor/ui'
import { useMoneyOnce, type Moved } from './moneyOnce'

type Wish = Omit<MemberPayment, 'bizNo'>

const UNCLEAR = '支付结果暂未确认，请稍后在交易记录中查看，先不要重复支付'

/** A new payment, which has no number yet, or the question what became of the last one: one at a time. */
const ANY = 'AP'

/** `moved` hears that money may have moved, with the account as it is now, if anybody told. */
export function useCombinedPayment(moved: (account?: MemberAccountRecord) => void) {
  const { moveMoney, unsure } = useMoneyOnce()
  const tell = usePaymentNotice()

  const move = (wish: Wish, before?: string, isBack?: boolean) =>
    moveMoney({
      wish,
      send: (bizNo) => memberAccountApi.pay({ ...wish, bizNo }),
      makeNumber: () => before ?? `AP${Date.now()}`,
      method: 'WECHAT',
      isBack,
      failed: '支付失败',
    })

  /** Gives the split of what is paid, and nothing when the visitor may try again. */
  function pay(wish: Wish) {
    // After a reload, only its note tells of one that got no answer: under a new number, it would be paid twice.
    const before = startedNumber(wish)
    return toTheEnd(before ?? ANY, async () => end(await move(wish, before), before))
  }

  async function end(
    payment: Moved<Wish, MemberPaySplit> | undefined,
    before?: string,
  ): Promise<{ split?: MemberPaySplit } | undefined> {
    if (!payment) return void moved()
    const { wish, bizNo, reply, result, elsewhere, isOther } = payment
    if (!reply || result === 'unclear') {
      moved()
      await tell(UNCLEAR)
      return {}
    }
    if (result === 'unpaid' && !(await isPaidAfterAll(wish, bizNo, reply))) return undefined
    forgetStarted(bizNo)
    moved(reply.account)
    const split = reply
    if (isOther) return { split } // That was told already.
    const { thirdPartyCent } = reply
    if (elsewhere) toast(COMBINED.paid(wish.amountCent - thirdPartyCent), 'success')
    else if (!before) toast(`支付成功，第三方需付 ¥${yuanOf(thirdPartyCent)}`, 'success')
    else
      await tell(
        `¥${yuanOf(wish.amountCent)} 已支付。上次没有答复的是同一笔，没有重复扣款；如需再付一笔，请重新支付。`,
      )
    return { split }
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
    if (!last || isUnderWay(ANY) || isUnderWay(last.bizNo)) return
    const { wish, bizNo } = last
    try {
      const entries = await entriesOf(userId, bizNo)
      // An empty account has no entry for what its visitor left to pay elsewhere. Any other payment without one was
      // never booked: sent again, it would take money that nobody wants to pay any more.
      if (entries.includes('REFUND') || !(entries.length || last.wasLeft)) forgetStarted(bizNo)
      else if (entries.length || isRecent(last))
        await toTheEnd(ANY, async () => {
          const payment = await move(wish, bizNo, true)
          // Its visitor may have pressed again meanwhile, and be paying the rest by now.
          if (!isUnderWay(bizNo)) await end(payment)
        })
      else {
        // Left long ago, it was paid, or given up without a word.
        const { payNo } = await started({ wish, bizNo }, () => memberAccountApi.pay({ ...wish, bizNo }))
        forgetStarted(bizNo)
        if (!payNo) toast(COMBINED.paid(0), 'success')
      }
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
