import { getCurrentScope } from 'vue'
import { messageOf } from '@/core/http'
import { isBooked } from '@/core/members/memberLedger'
import type { ThirdPartyPayment } from '@/core/records/ec/orders'
import { useOnce } from '@/core/use/once'
import { usePaymentNotice } from '@/visitor/shared/payments/paymentNotice'
import { visitPaymentPage, waitForResultByResending } from '@/visitor/shared/payments/paymentStep'
import { storeAndSend } from '@/visitor/shared/payments/startedPayments'
import { toast } from '@/visitor/ui'

/*
 * The steps that top-ups and combined payments of the member card share:
 *
 * 1. The client sends the request with a number. The service books each number only once, even if the request
 *    arrives several times.
 * 2. If the reply has a `payNo`, the visitor pays the third party on its payment page.
 * 3. Back in the client, it sends the same request again for some seconds. Once the reply has no `payNo`, the sum
 *    is paid.
 */

interface CardPayment<Wish, Reply> {
  /** What the visitor wants to pay: the request without its number. */
  wish: Wish
  send: (bizNo: string) => Promise<Reply>
  /** Returns a new number, or that of a started payment to continue. */
  makeNumber: () => string
  /** How the third party is paid. */
  method: string
  /**
   * Whether the visitor was on the payment page before the client restarted. Then only the result is missing.
   */
  isResumed?: boolean
  /** Shown when the service refuses without giving a reason. */
  failed: string
}

export interface CardPaymentResult<Wish, Reply> {
  bizNo: string
  /** The wish that `result` belongs to. With `isEarlierRequest`, it is the earlier one. */
  wish: Wish
  /** "unpaid" if the third party's part is missing, "unclear" if the service didn't answer. */
  result: 'paid' | 'unpaid' | 'unclear'
  /** Whether the visitor was on the payment page. */
  hasVisited: boolean
  /** The latest reply. Missing if only the ledger shows that the request was booked. */
  reply?: Reply
  /** An earlier request, whose reply was lost, turned out to be booked. This one was not sent. */
  isEarlierRequest?: boolean
}

export function useCardPayment() {
  const { once, isResultUnknown } = useOnce()
  const showNotice = usePaymentNotice()
  const scope = getCurrentScope()!

  /** Undefined if the service refused, or its reply is still missing. The visitor has then seen a message. */
  async function payOnce<Wish extends { userId: number }, Reply extends Partial<ThirdPartyPayment>>({
    wish,
    send,
    makeNumber,
    method,
    isResumed = false,
    failed,
  }: CardPayment<Wish, Reply>): Promise<CardPaymentResult<Wish, Reply> | undefined> {
    const storeAndSendWish = (bizNo: string) => storeAndSend({ wish, bizNo }, () => send(bizNo))
    if (isResumed) toast('正在确认支付结果，请稍候')
    let sentNumber = ''
    const done = await once({
      request: [failed, wish],
      // The same for every sum: after a lost reply, a new dialog with another sum must not pay a second time.
      about: `${failed} ${wish.userId}`,
      send: async (bizNo) => {
        sentNumber = bizNo
        return { bizNo, wish, reply: await storeAndSendWish(bizNo) }
      },
      isDone: () => isBooked(wish.userId, sentNumber),
      failed,
      isIdempotent: true,
      makeKey: makeNumber,
    })
    if (!done) return undefined
    // Only the ledger shows the booking, or the reply is empty: then the third party may still be unpaid.
    if (!done.reply?.reply) return { bizNo: sentNumber, wish, result: 'unclear', hasVisited: false }

    const { bizNo, reply } = done.reply
    const sentPayment = { bizNo, wish: done.reply.wish }
    if (!reply.payNo) {
      return {
        ...sentPayment,
        reply,
        result: 'paid',
        hasVisited: isResumed,
        isEarlierRequest: done.isEarlierRequest,
      }
    }
    // The visitor has changed the sum since then, and the payment page would ask for the old one.
    if (done.isEarlierRequest) return { ...sentPayment, reply, result: 'unpaid', hasVisited: false }
    try {
      const startedPayment = { wish, bizNo, screen: '/ec/h5/member-card' }
      const hasVisited =
        isResumed || (await visitPaymentPage(reply, method, startedPayment, () => scope.active))
      if (!hasVisited) return { ...sentPayment, reply, result: 'unpaid', hasVisited }
      const outcome = await waitForResultByResending(reply, () => storeAndSendWish(bizNo))
      return { ...sentPayment, ...outcome, hasVisited }
    } catch (error) {
      // After a payment, the refusal says where the money is. The visitor could overlook a toast.
      await showNotice(messageOf(error, failed))
      return undefined
    }
  }

  return { payOnce, isResultUnknown }
}
