import { isRefusal } from '@/core/http'
import { isFinalRefusal } from '@/core/use/idempotency'
import { safeLink } from '@/core/lib/link'
import { type Cents, yuanOf } from '@/core/lib/money'
import type { ThirdPartyPayment } from '@/core/records/ec/orders'
import { loadSettings } from '@/core/settings'
import { overlaysSettled } from '@/core/use/overlays'
import { toast } from '@/visitor/ui'
import { storeStartedPayment, type StartedPayment } from './startedPayments'

/*
 * The steps that all payments through a third party share:
 *
 * 1. `visitPaymentPage`: the visitor pays on the provider's page, or leaves it without paying.
 * 2. `waitForResult`: the client asks the service whether the money has arrived.
 * 3. `rollBackDeduction`: if not, the service returns what the member account has paid of the same sum.
 */

/** Long enough for the provider to report a payment to the service. */
const MAX_RESULT_WAIT_MS = 10_000
const CHECK_EVERY_MS = 1000
/** How long the service may take to answer one check. */
const MAX_CHECK_MS = 4000

/** Returns false after the visitor has opened another page: a form there must not be lost to the payment page. */
export type IsPageOpen = () => boolean

/** Asks the service about a payment, for example whether it is paid. */
export type PaymentCheck = () => Promise<boolean>

/**
 * Opens the payment page in place of the client, and resolves when the visitor is back. The browser may close
 * the client meanwhile. Then the next start finds the stored `payment`, and shows its result.
 *
 * Returns false if the page was not opened, so that the third party has received nothing: the visitor has gone on to
 * another page of the client, or there is no payment page. In the second case a toast says so.
 */
export async function visitPaymentPage(
  thirdParty: Partial<ThirdPartyPayment>,
  method: string,
  payment: StartedPayment,
  isPageOpen: IsPageOpen,
): Promise<boolean> {
  const page = await pageOf(thirdParty, method)
  if (!isPageOpen()) return false
  if (!page) {
    toast('景区尚未开通在线支付', 'warning')
    return false
  }
  storeStartedPayment(payment)
  // A dialog that just closed still goes one step back in the history, which would cancel the new page.
  await overlaysSettled()
  const isBack = waitForReturn()
  location.assign(page)
  await isBack
  return true
}

async function pageOf({ payNo, payUrl }: Partial<ThirdPartyPayment>, method: string) {
  if (payUrl || !payNo) return safeLink(payUrl)
  const { paymentPage } = await loadSettings()
  return safeLink(paymentPage.replace('{payNo}', encodeURIComponent(payNo)).replace('{method}', method))
}

/**
 * Resolves when the browser restores the client as it was ("pageshow", persisted), or shows it again after
 * another app took the payment ("visibilitychange").
 */
const waitForReturn = () =>
  new Promise<void>((resolve) => {
    const listening = new AbortController()
    const onEvent = (event: Event) => {
      if ('persisted' in event ? !event.persisted : document.hidden) return
      listening.abort()
      resolve()
    }
    for (const name of ['pageshow', 'visibilitychange']) {
      window.addEventListener(name, onEvent, { signal: listening.signal })
    }
  })

/**
 * Asks the service until the sum is paid, or the time is up. "unpaid" means that the service has not received
 * the money so far, "unclear" that it didn't answer.
 */
export async function waitForResult(isPaid: PaymentCheck): Promise<'paid' | 'unpaid' | 'unclear'> {
  let deadline = performance.now() + MAX_RESULT_WAIT_MS
  for (;;) {
    const isPaidNow = await checkInTime(isPaid)
    if (isPaidNow) return 'paid'
    // The visitor may still be typing the password in the provider's app.
    if (document.hidden) deadline = performance.now() + MAX_RESULT_WAIT_MS
    if (performance.now() + CHECK_EVERY_MS >= deadline) return isPaidNow === false ? 'unpaid' : 'unclear'
    await pause(CHECK_EVERY_MS)
  }
}

/**
 * The same for a payment that no order shows. Its request is sent again under the same number, which takes no
 * money twice: the reply has a `payNo` as long as the third party's part is unpaid.
 */
export async function waitForResultByResending<Reply extends Partial<ThirdPartyPayment>>(
  firstReply: Reply,
  resend: () => Promise<Reply>,
) {
  let reply = firstReply
  let refusal: unknown
  const result = await waitForResult(async () => {
    try {
      reply = await resend()
    } catch (error) {
      if (!isFinalRefusal(error)) throw error
      refusal = error
      return true // Ends the waiting. The refusal is thrown below.
    }
    return !reply.payNo
  })
  if (refusal) throw refusal
  return { result, reply }
}

/** Results of a payment that member account and third party share; `memberCent` is the account's part. */
export const COMBINED_TEXTS: Record<'paid' | 'returned' | 'notReturned', (memberCent: Cents) => string> = {
  paid: (memberCent) => `组合支付成功（会员抵扣 ¥${yuanOf(memberCent)}）`,
  returned: (memberCent) =>
    memberCent ? '组合支付未完成，会员扣款已退回' : '支付未完成，会员账户没有扣款，请重试',
  notReturned: (memberCent) =>
    memberCent
      ? `组合支付未完成，会员扣款 ¥${yuanOf(memberCent)} 未能退回，请联系客服处理`
      : COMBINED_TEXTS.returned(0),
}

/**
 * Returns the member account's part of a sum whose rest was not paid. The result is
 *
 * - "returned": the account has its money back
 * - "paid": the third party's part arrived just before, so nothing is returned
 * - "notReturned": the service refused, and the visitor needs the hotline
 * - "unclear": the service didn't answer, or the session has ended
 */
export async function rollBackDeduction(
  rollBack: () => Promise<unknown>,
  /** Called after `rollBack` has failed. Without `isReturned`, a lost reply stays "unclear". */
  { isPaid, isReturned }: { isPaid: PaymentCheck; isReturned?: PaymentCheck },
): Promise<keyof typeof COMBINED_TEXTS | 'unclear'> {
  try {
    await rollBack().catch((error: unknown) => {
      if (isRefusal(error)) throw error
      // The reply was lost. The service returns a deduction only once, so the request may be sent again.
      return rollBack()
    })
    return 'returned'
  } catch (error) {
    if (await checkInTime(isPaid)) return 'paid'
    if (isReturned && (await checkInTime(isReturned))) return 'returned'
    console.error('会员扣款回退失败', error)
    return isFinalRefusal(error) ? 'notReturned' : 'unclear'
  }
}

/** Undefined if the service doesn't answer in time, or answers with an error. */
const checkInTime = (check: PaymentCheck): Promise<boolean | undefined> =>
  Promise.race([check().catch(() => undefined), pause(MAX_CHECK_MS)])

const pause = (ms: number) => new Promise<undefined>((resolve) => setTimeout(resolve, ms))
