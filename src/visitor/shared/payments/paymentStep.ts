import { safeLink } from '@/core/lib/link'

/** The payment side's word can take a while to reach the service. */
const RESULT_WITHIN_MS = 10_000
const READ_EVERY_MS = 1000
const READING_LIMIT_MS = 4000

/** Shows the payment side's page until the visitor is done there: `PaymentStep` in a dialog. */
export type ShowPage = (page: string) => Promise<unknown> | undefined

/** Asks whether the service knows of the money. */
export type ReadPaid = () => Promise<boolean>

export async function visit(payUrl: string | undefined, showPage: ShowPage): Promise<void> {
  const page = safeLink(payUrl)
  if (page) await showPage(page)
}

/** What became of a payment: only the service can tell, and "unclear" means that it didn't. */
export async function resultOf(isPaid: ReadPaid): Promise<'paid' | 'unpaid' | 'unclear'> {
  const latest = performance.now() + RESULT_WITHIN_MS
  for (;;) {
    const answer = await answerOf(isPaid)
    if (answer) return 'paid'
    if (performance.now() + READ_EVERY_MS >= latest) return answer === false ? 'unpaid' : 'unclear'
    await pause(READ_EVERY_MS)
  }
}

/** Undefined when nobody answers. */
export const answerOf = (isPaid: ReadPaid): Promise<boolean | undefined> =>
  Promise.race([isPaid().catch(() => undefined), pause(READING_LIMIT_MS)])

const pause = (ms: number) => new Promise<undefined>((resolve) => setTimeout(resolve, ms))
