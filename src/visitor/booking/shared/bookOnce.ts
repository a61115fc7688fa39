import { useAuthStore } from '@/core/session/auth'
import { isTheNewOne, useOnce } from '@/core/use/once'
import {
  findLastStartedPayment,
  removeStartedPayment,
  storeAndSend,
} from '@/visitor/shared/payments/startedPayments'

/**
 * `useOnce` for bookings, also across a reload of the client: if the reply to a booking was lost before the reload,
 * and the visitor has an equal booking, a question comes before a second one is sent. The phone stores only what was
 * booked, not the form. Guests have no list of bookings, so they are not asked.
 */
export function useBookOnce() {
  const { create, isResultUnknown } = useOnce()
  const { userId } = useAuthStore()

  const book: typeof create = async (booking) => {
    const { about, findSimilar, send } = booking
    if (!userId || !about) return create(booking)
    const sentBeforeReload = findLastStartedPayment(
      userId,
      ({ bizNo, time = 0 }) => bizNo === about && time < performance.timeOrigin,
    )
    if (sentBeforeReload) {
      const similar = await findSimilar().catch(() => [])
      removeStartedPayment(about)
      // After "no", nothing is sent either: Escape also means "no". The next click books.
      if (similar.length) return (await isTheNewOne(similar.length)) ? { found: similar[0] } : undefined
    }
    const done = await create({
      ...booking,
      send: (key) => storeAndSend({ wish: { userId }, bizNo: about }, () => send(key)),
    })
    if (done) removeStartedPayment(about)
    return done
  }

  return { create: book, isResultUnknown }
}
