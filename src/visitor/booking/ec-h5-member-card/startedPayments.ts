import { isLastWord } from '@/core/use/idempotency'
import { storageGetRecords, storageSetJson } from '@/core/lib/storage'

/** A payment whose end this phone doesn't know. It outlives its dialog, and a reload. */
interface Started {
  wish: { userId: number }
  bizNo: string
}

const KEY = 'ec_member_payments'

const read = () => storageGetRecords<Started>(KEY)

export const forgetStarted = (bizNo: string) =>
  storageSetJson(
    KEY,
    read().filter((one) => one.bizNo !== bizNo),
  )

/** The number of a payment that asks for the same. */
export const startedNumber = (wish: Started['wish']): string | undefined =>
  read().find((one) => JSON.stringify(one.wish) === JSON.stringify(wish))?.bizNo

/** The payments out of a member's account. */
export const startedBy = <Wish extends Started['wish']>(
  userId: number,
  isOf: (wish: object) => wish is Wish,
) => read().flatMap(({ wish, bizNo }) => (wish?.userId === userId && isOf(wish) ? [{ wish, bizNo }] : []))

/** Remembers a payment from before it is sent, until the service refuses it or `forgetStarted` is told its end. */
export async function started<Reply>(payment: Started, send: () => Promise<Reply>): Promise<Reply> {
  forgetStarted(payment.bizNo)
  storageSetJson(KEY, [...read(), payment])
  try {
    return await send()
  } catch (error) {
    if (isLastWord(error)) forgetStarted(payment.bizNo)
    throw error
  }
}
