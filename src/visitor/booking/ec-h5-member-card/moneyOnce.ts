import { messageOf } from '@/core/http'
import { isBooked } from '@/core/members/memberLedger'
import type { ThirdPartyPayment } from '@/core/records/ec/orders'
import { useOnce } from '@/core/use/once'
import { usePaymentNotice } from '@/visitor/shared/payments/paymentNotice'
import { restOf, visit } from '@/visitor/shared/payments/paymentStep'
import { started } from '@/visitor/shared/payments/startedPayments'
import { toast } from '@/visitor/ui'

interface Movement<Wish, Reply> {
  /** What is asked for, without its number. */
  wish: Wish
  send: (bizNo: string) => Promise<Reply>
  /** A number of its own, or that of a payment to go on with. */
  makeNumber: () => string
  /** How the payment side is to take what the account doesn't pay. */
  method: string
  /** The visitor has been on the payment side's page already. */
  isBack?: boolean
  /** The sentence for a refusal that brings none. */
  failed: string
}

export interface Moved<Wish, Reply> {
  bizNo: string
  /** What it was made for: an earlier wish when `isOther`. */
  wish: Wish
  result: 'paid' | 'unpaid' | 'unclear'
  /** Whether the visitor was on the payment side's page for a part of it. */
  elsewhere: boolean
  /** The latest answer; missing when only the ledger tells that the money has moved. */
  reply?: Reply
  /** As `once` says it. */
  isOther?: boolean
}

/**
 * Money moves once under its business number, however often that is sent. What the member account doesn't
 * pay, the visitor pays on the payment side's page.
 */
export function useMoneyOnce() {
  const { once, unsure } = useOnce()
  const tell = usePaymentNotice()

  async function moveMoney<Wish extends { userId: number }, Reply extends Partial<ThirdPartyPayment>>({
    wish,
    makeNumber,
    method,
    isBack = false,
    failed,
    ...movement
  }: Movement<Wish, Reply>): Promise<Moved<Wish, Reply> | undefined> {
    const send = (bizNo: string) => started({ wish, bizNo }, () => movement.send(bizNo))
    if (isBack) toast('正在确认支付结果，请稍候')
    let sent = ''
    const begun = await once({
      request: [failed, wish],
      about: `${failed} ${wish.userId}`, // Also when its dialog was closed: another sum would be taken beside it.
      send: async (bizNo) => {
        sent = bizNo
        return { bizNo, wish, reply: await send(bizNo) }
      },
      isDone: () => isBooked(wish.userId, sent),
      failed,
      answersAgain: true,
      makeKey: makeNumber,
    })
    if (!begun) return undefined
    // An answer without the account doesn't tell, either.
    if (!begun.reply?.reply) return { bizNo: sent, wish, result: 'unclear', elsewhere: false }
    const { bizNo, reply } = begun.reply
    const made = { bizNo, wish: begun.reply.wish }
    if (!reply.payNo) return { ...made, reply, result: 'paid', elsewhere: isBack, isOther: begun.isOther }
    // Nobody is led to pay the rest of a sum that was changed here meanwhile.
    if (begun.isOther) return { ...made, reply, result: 'unpaid', elsewhere: false }
    try {
      const payment = { wish, bizNo, screen: '/ec/h5/member-card' }
      if (!isBack && !(await visit(reply, method, payment)))
        return { ...made, reply, result: 'unpaid', elsewhere: false }
      return { ...made, elsewhere: true, ...(await restOf(reply, () => send(bizNo))) }
    } catch (error) {
      // Said after a payment, it tells where the money is.
      await tell(messageOf(error, failed))
      return undefined
    }
  }

  return { moveMoney, unsure }
}
