import { isRefusal } from '@/core/http'
import { isLastWord } from '@/core/use/idempotency'
import { safeLink } from '@/core/lib/link'
import { type Cents, yuanOf } from '@/core/lib/money'
import type { ThirdPartyPayment } from '@/core/records/ec/orders'
import { loadSettings } from '@/core/settings'
import { overlaysSettled } from '@/core/use/overlays'
import { toast } from '@/visitor/ui'
import { noteStarted, type Started } from './startedPayments'

/** The payment side's word can take a while to reach the service. */
const RESULT_WITHIN_MS = 10_000
const READ_EVERY_MS = 1000
const READING_LIMIT_MS = 4000

/** Asks whether the service knows of the money. */
export type ReadPaid = () => Promise<boolean>

/**
 * Opens the payment side's page in place of the client, and goes on when the visitor is back. Where the browser
 * has dropped the client meanwhile, `payment` tells the next start what to end. False when there is no such page,
 * which the visitor is told: then nothing can have been paid.
 */
export async function visit(
  toPay: Partial<ThirdPartyPayment>,
  method: string,
  payment: Started,
): Promise<boolean> {
  const page = await pageOf(toPay, method)
  if (!page) {
    toast('景区尚未开通在线支付', 'warning')
    return false
  }
  noteStarted(payment)
  await overlaysSettled() // A step back that a closed dialog still takes would call the new page off.
  const back = comeBack()
  location.assign(page)
  await back
  return true
}

async function pageOf({ payNo, payUrl }: Partial<ThirdPartyPayment>, method: string) {
  if (payUrl || !payNo) return safeLink(payUrl)
  const { paymentPage } = await loadSettings()
  return safeLink(paymentPage.replace('{payNo}', encodeURIComponent(payNo)).replace('{method}', method))
}

/** The client may have been kept as it was, or have stayed there while another app took the payment. */
const comeBack = () =>
  new Promise<void>((resolve) => {
    const watch = new AbortController()
    const look = (event: Event) => {
      if ('persisted' in event ? !event.persisted : document.hidden) return
      watch.abort()
      resolve()
    }
    for (const name of ['pageshow', 'visibilitychange']) {
      window.addEventListener(name, look, { signal: watch.signal })
    }
  })

/** What became of a payment: only the service can tell, and "unclear" means that it didn't. */
export async function resultOf(isPaid: ReadPaid): Promise<'paid' | 'unpaid' | 'unclear'> {
  let latest = performance.now() + RESULT_WITHIN_MS
  for (;;) {
    const answer = await answerOf(isPaid)
    if (answer) return 'paid'
    // The payment side may lead back here while its own app still asks for the password.
    if (document.hidden) latest = performance.now() + RESULT_WITHIN_MS
    if (performance.now() + READ_EVERY_MS >= latest) return answer === false ? 'unpaid' : 'unclear'
    await pause(READ_EVERY_MS)
  }
}

/**
 * What became of a sum that the visitor was to pay elsewhere. The request that began it is sent again under its own
 * number, and tells whether it was: then nothing is left to be paid.
 */
export async function restOf<Reply extends Partial<ThirdPartyPayment>>(
  begun: Reply,
  again: () => Promise<Reply>,
) {
  let reply = begun
  let refusal: unknown
  const result = await resultOf(async () => {
    try {
      reply = await again()
    } catch (error) {
      if (!isLastWord(error)) throw error
      refusal = error
      return true
    }
    return !reply.payNo
  })
  if (refusal) throw refusal
  return { result, reply }
}

/** How a payment ends that a member account and a third party make together. */
export const COMBINED: Record<'paid' | 'returned' | 'kept', (memberCent: Cents) => string> = {
  paid: (memberCent) => `组合支付成功（会员抵扣 ¥${yuanOf(memberCent)}）`,
  returned: (memberCent) =>
    memberCent ? '组合支付未完成，会员扣款已退回' : '支付未完成，会员账户没有扣款，请重试',
  kept: (memberCent) =>
    memberCent
      ? `组合支付未完成，会员扣款 ¥${yuanOf(memberCent)} 未能退回，请联系客服处理`
      : COMBINED.returned(0),
}

/** Gives back what a member account has paid of a sum whose rest is not paid. */
export async function takeBack(
  giveBack: () => Promise<unknown>,
  /** `isReturned` reads where the money went, when no answer tells. */
  { isPaid, isReturned }: { isPaid: ReadPaid; isReturned?: ReadPaid },
): Promise<keyof typeof COMBINED | 'unclear'> {
  try {
    // Only what is still taken comes back, so a lost reply may be asked for once more.
    await giveBack().catch((error: unknown) => (isRefusal(error) ? Promise.reject(error) : giveBack()))
    return 'returned'
  } catch (error) {
    // The payment side's word may have come in between; then there is nothing to return.
    if (await answerOf(isPaid)) return 'paid'
    if (isReturned && (await answerOf(isReturned))) return 'returned'
    console.error('会员扣款回退失败', error)
    return isRefusal(error) ? 'kept' : 'unclear'
  }
}

/** Undefined when nobody answers. */
const answerOf = (isPaid: ReadPaid): Promise<boolean | undefined> =>
  Promise.race([isPaid().catch(() => undefined), pause(READING_LIMIT_MS)])

const pause = (ms: number) => new Promise<undefined>((resolve) => setTimeout(resolve, ms))
