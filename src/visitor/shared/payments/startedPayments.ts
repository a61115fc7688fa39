import { shallowReactive } from 'vue'
import { isLastWord } from '@/core/use/idempotency'
import { storageGetRecords, storageSetJson } from '@/core/lib/storage'

/** A payment or booking whose end this phone doesn't know. It outlives its screen, and a reload. */
export interface Started<Wish extends object = object> {
  wish: Wish & { userId: number }
  /** Its own number, or that of what is paid. */
  bizNo: string
  /** Where it ends, as long as its visitor is on the payment side's page. */
  screen?: string
  /** They have been there: the service knows of it, and may have been paid. */
  wasLeft?: boolean
  /** When it was noted. */
  time?: number
}

const KEY = 'ec_member_payments'
/** So long a visitor has to pay. */
const OPEN_MS = 15 * 60_000

const read = () => storageGetRecords<Started>(KEY)

/** Whether its visitor may still be about to pay. */
export const isRecent = ({ time = 0 }: Started): boolean => Date.now() - time < OPEN_MS

/** Whether its visitor may just be coming back from the payment side's page. */
export const isOpen = (payment: Started): boolean => !!payment.screen && isRecent(payment)

export const forgetStarted = (bizNo: string) =>
  storageSetJson(
    KEY,
    read().filter((one) => one.bizNo !== bizNo),
  )

export function noteStarted(payment: Started): void {
  const wasLeft = !!payment.screen || read().some((one) => one.bizNo === payment.bizNo && one.wasLeft)
  forgetStarted(payment.bizNo)
  storageSetJson(KEY, [...read(), { ...payment, wasLeft, time: Date.now() }])
}

/** The number of a payment that asks for the same. */
export const startedNumber = (wish: Started['wish']): string | undefined =>
  read().find((one) => JSON.stringify(one.wish) === JSON.stringify(wish))?.bizNo

/** A visitor's latest payment of a kind. */
export const lastStarted = <Wish extends object>(
  userId: number | null,
  isOf: (payment: Started<Partial<Wish>>) => unknown,
) =>
  read().findLast((one) => one.wish?.userId === userId && isOf(one as Started<Partial<Wish>>)) as
    Started<Wish> | undefined

/** Remembers a payment from before it is sent, until the service refuses it or `forgetStarted` is told its end. */
export async function started<Reply>(payment: Started, send: () => Promise<Reply>): Promise<Reply> {
  noteStarted(payment)
  try {
    return await send()
  } catch (error) {
    if (isLastWord(error)) forgetStarted(payment.bizNo)
    throw error
  }
}

const underWay = shallowReactive(new Set<string>())

/** As after a reload. */
export const forgetUnderWay = () => underWay.clear()

/** A payment goes on when its visitor leaves the screen, and is still the same one when they return. */
export const isUnderWay = (bizNo: string): boolean => underWay.has(bizNo)

export async function toTheEnd<End>(bizNo: string, pay: () => Promise<End>): Promise<End> {
  underWay.add(bizNo)
  try {
    return await pay()
  } finally {
    underWay.delete(bizNo)
  }
}
