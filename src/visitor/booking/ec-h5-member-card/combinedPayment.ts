import { memberAccountApi } from '@/core/api/memberAccounts'
import { messageOf } from '@/core/http'
import { type Cents, yuanOf } from '@/core/lib/money'
import { latestEntries } from '@/core/members/memberLedger'
import type { MemberAccountRecord, MemberPayment, MemberPaySplit } from '@/core/records/memberAccounts'
import { usePaymentNotice } from '@/visitor/shared/payments/paymentNotice'
import { COMBINED_TEXTS, rollBackDeduction } from '@/visitor/shared/payments/paymentStep'
import {
  canStillBePaid,
  isUnderWay,
  findLastStartedPayment,
  markUnderWay,
  removeStartedPayment,
  startedPaymentNumberOf,
  storeAndSend,
  type StartedPayment,
} from '@/visitor/shared/payments/startedPayments'
import { toast } from '@/visitor/ui'
import { useCardPayment, type CardPaymentResult } from './cardPayment'

type Wish = Omit<MemberPayment, 'bizNo'>

const UNCLEAR = '支付结果暂未确认，请稍后在交易记录中查看，先不要重复支付'

/**
 * Key for `markUnderWay` while a new payment, which has no number yet, or a check of the last one is running.
 */
const NEW_PAYMENT_OR_CHECK = 'AP'

/**
 * Payments that member account and third party share. The service deducts the account's part at once. If the
 * third party's part stays unpaid, `returnDeduction` asks the service to return the deduction.
 *
 * `onChange` runs whenever money may have moved, with the new account if the service returned it.
 */
export function useCombinedPayment(onChange: (account?: MemberAccountRecord) => void) {
  const { payOnce, isResultUnknown } = useCardPayment()
  const showNotice = usePaymentNotice()

  /** With a `startedNumber`, the service continues that payment instead of starting a new one. */
  const send = (wish: Wish, startedNumber?: string, isResumed?: boolean) =>
    payOnce({
      wish,
      send: (bizNo) => memberAccountApi.pay({ ...wish, bizNo }),
      makeNumber: () => startedNumber ?? `AP${Date.now()}`,
      method: 'WECHAT',
      isResumed,
      failed: '支付失败',
    })

  /** Returns undefined if the visitor can try again. `split` is missing while the result is unclear. */
  function pay(wish: Wish) {
    // If the reply to the same wish was lost before a reload, a new number would take the money twice.
    const startedNumber = startedPaymentNumberOf(wish)
    return markUnderWay(startedNumber ?? NEW_PAYMENT_OR_CHECK, async () =>
      showResult(await send(wish, startedNumber), startedNumber),
    )
  }

  async function showResult(
    payment: CardPaymentResult<Wish, MemberPaySplit> | undefined,
    startedNumber?: string,
  ): Promise<{ split?: MemberPaySplit } | undefined> {
    if (!payment) {
      onChange()
      return undefined
    }
    const { wish, bizNo, reply, result, hasVisited, isEarlierRequest } = payment
    if (!reply || result === 'unclear') {
      onChange()
      await showNotice(UNCLEAR)
      return {}
    }
    if (result === 'unpaid' && !(await returnDeduction(wish, bizNo, reply))) return undefined

    removeStartedPayment(bizNo)
    onChange(reply.account)
    const split = reply
    if (isEarlierRequest) return { split } // `useOnce` has already shown a message.
    if (hasVisited) {
      toast(COMBINED_TEXTS.paid(deductionOf(wish, reply)), 'success')
    } else if (!startedNumber) {
      toast(`支付成功，第三方需付 ¥${yuanOf(reply.thirdPartyCent)}`, 'success')
    } else {
      await showNotice(
        `¥${yuanOf(wish.amountCent)} 已支付。上次没有答复的是同一笔，没有重复扣款；如需再付一笔，请重新支付。`,
      )
    }
    return { split }
  }

  /** Returns the account's part of an unpaid sum. True if the rest has just arrived: then all is paid. */
  async function returnDeduction(wish: Wish, bizNo: string, split: MemberPaySplit) {
    const { userId } = wish
    const result = await rollBackDeduction(() => memberAccountApi.rollback({ userId, bizNo }), {
      isPaid: async () => !(await memberAccountApi.pay({ ...wish, bizNo })).payNo,
      isReturned: async () => (await entryTypesOf(userId, bizNo)).includes('REFUND'),
    })
    if (result === 'paid') return true
    if (result === 'returned') removeStartedPayment(bizNo)
    onChange()
    await showNotice(result === 'unclear' ? UNCLEAR : COMBINED_TEXTS[result](deductionOf(wish, split)))
    return false
  }

  /** Finishes the visitor's last payment if a restart of the client has interrupted it. */
  async function endInterrupted(userId: number): Promise<void> {
    const last = findLastStartedPayment<Wish>(userId, ({ wish }) => 'amountCent' in wish)
    if (!last || isUnderWay(NEW_PAYMENT_OR_CHECK) || isUnderWay(last.bizNo)) return
    try {
      await finishPayment(last)
    } catch (error) {
      // The next visit tries again. By then the service may have returned the money by itself.
      console.error(messageOf(error, '查询未完成的支付失败'))
    }
  }

  /** The entries in the ledger show how far the payment got. */
  async function finishPayment(payment: StartedPayment<Wish>): Promise<void> {
    const { wish, bizNo, wasLeft } = payment
    const entryTypes = await entryTypesOf(wish.userId, bizNo)
    const isBooked = entryTypes.length > 0
    const isInTime = canStillBePaid(payment)

    if (entryTypes.includes('REFUND')) {
      removeStartedPayment(bizNo)
    } else if (!isBooked && !wasLeft) {
      // The request never arrived, or the service is still working on it. Within the time limit, its number
      // stays stored, in case the visitor pays the same sum again.
      if (!isInTime) removeStartedPayment(bizNo)
    } else if (isBooked || isInTime) {
      // Waits for the third party's part. If it stays unpaid, `showResult` returns the deduction.
      await markUnderWay(NEW_PAYMENT_OR_CHECK, async () => {
        const result = await send(wish, bizNo, true)
        // The visitor may have continued this payment meanwhile, and be paying the rest right now.
        if (!isUnderWay(bizNo)) await showResult(result)
      })
    } else {
      // The account had nothing to deduct, and the time to pay is over. Shows a message only if it was paid.
      const { payNo } = await storeAndSend({ wish, bizNo }, () => memberAccountApi.pay({ ...wish, bizNo }))
      removeStartedPayment(bizNo)
      if (!payNo) toast(COMBINED_TEXTS.paid(0), 'success')
    }
  }

  return { pay, endInterrupted, isResultUnknown }
}

/** What the member account has paid. The service may send null if nothing is left for the third party. */
const deductionOf = ({ amountCent }: Wish, { thirdPartyCent }: MemberPaySplit): Cents =>
  amountCent - (thirdPartyCent ?? 0)

/** Types of the ledger's entries for one payment, such as "CONSUME" or "REFUND". */
const entryTypesOf = async (userId: number, paymentNo: string) =>
  (await latestEntries(userId)).filter(({ bizNo }) => bizNo === paymentNo).map(({ bizType }) => bizType)
