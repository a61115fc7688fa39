import { shallowReactive } from 'vue'
import { isFinalRefusal } from '@/core/use/idempotency'
import { storageGetRecords, storageSetJson } from '@/core/lib/storage'

/*
 * Payments whose result is not known yet. They are stored on the phone, because the browser may close the client
 * while the visitor is on the payment page. A payment that may take money from a member account is stored even
 * before its request is sent, because the reply may be lost. The screen that ends a payment finds it here, and
 * removes it once the result is known.
 */

export interface StartedPayment<Wish extends object = object> {
  /** What the visitor wants to pay, such as the sum. The same wish again continues the same payment. */
  wish: Wish & { userId: number }
  /** The payment's own number, or that of the order or pass that it pays. */
  bizNo: string
  /**
   * Path of the page that waits for the result. After a restart of the client, `resumePayment` opens it. Missing
   * once that page is open and waits.
   */
  screen?: string
  /** The visitor has been on the payment page, so the service may have received the money. */
  wasLeft?: boolean
  /** When it was stored, in milliseconds since 1970. */
  time?: number
}

const KEY = 'ec_member_payments'
/** How long the visitor can pay on the payment page. */
const PAY_WITHIN_MS = 15 * 60_000

const read = () => storageGetRecords<StartedPayment>(KEY)

export const canStillBePaid = ({ time = 0 }: StartedPayment): boolean => Date.now() - time < PAY_WITHIN_MS

/** Whether the visitor may still be on the payment page, or is just coming back from it. */
export const isOnPaymentPage = (payment: StartedPayment): boolean =>
  !!payment.screen && canStillBePaid(payment)

export const removeStartedPayment = (bizNo: string) =>
  storageSetJson(
    KEY,
    read().filter((payment) => payment.bizNo !== bizNo),
  )

/** Stores a payment in place of the older entry with the same number. */
export function storeStartedPayment(payment: StartedPayment): void {
  const wasLeft = !!payment.screen || read().some((older) => older.bizNo === payment.bizNo && older.wasLeft)
  removeStartedPayment(payment.bizNo)
  storageSetJson(KEY, [...read(), { ...payment, wasLeft, time: Date.now() }])
}

/** The `bizNo` of a started payment with the same wish. */
export const startedPaymentNumberOf = (wish: StartedPayment['wish']): string | undefined =>
  read().find((payment) => JSON.stringify(payment.wish) === JSON.stringify(wish))?.bizNo

/** The visitor's latest started payment that `matches`. */
export const findLastStartedPayment = <Wish extends object>(
  userId: number | null,
  matches: (payment: StartedPayment<Partial<Wish>>) => unknown,
) =>
  read().findLast(
    (payment) => payment.wish?.userId === userId && matches(payment as StartedPayment<Partial<Wish>>),
  ) as StartedPayment<Wish> | undefined

/** Stores a payment, then sends it. After a refusal no money has moved, and the entry is removed again. */
export async function storeAndSend<Reply>(
  payment: StartedPayment,
  send: () => Promise<Reply>,
): Promise<Reply> {
  storeStartedPayment(payment)
  try {
    return await send()
  } catch (error) {
    if (isFinalRefusal(error)) removeStartedPayment(payment.bizNo)
    throw error
  }
}

const underWay = shallowReactive(new Set<string>())

/** For tests: clears what a reload would clear. */
export const clearUnderWay = () => underWay.clear()

/**
 * Whether the client is still working on a payment. This continues after the visitor has left the screen, so
 * a screen that opens again must not start a second payment.
 */
export const isUnderWay = (bizNo: string): boolean => underWay.has(bizNo)

/** Runs `pay`; until it ends, the payment `isUnderWay`. */
export async function markUnderWay<Result>(bizNo: string, pay: () => Promise<Result>): Promise<Result> {
  underWay.add(bizNo)
  try {
    return await pay()
  } finally {
    underWay.delete(bizNo)
  }
}
