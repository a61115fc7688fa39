import { useAuthStore } from '@/core/session/auth'
import { isTheNewOne, useOnce } from '@/core/use/once'
import {
  findLastStartedPayment,
  removeStartedPayment,
  storeAndSend,
} from '@/visitor/shared/payments/startedPayments'
import { ask, attempt } from '@/visitor/ui'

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
      const bookings = await attempt(findSimilar, '查询预约失败')
      if (!bookings) return undefined
      const [similar] = bookings.reply
      if (similar) {
        const isFound = await isTheNewOne(bookings.reply.length)
        // The first "no" may be a tap beside the dialog, which closes it.
        if (!isFound && !(await ask('确定再预约一份吗？', { yes: '再预约一份' }))) return undefined
        removeStartedPayment(about)
        if (isFound) return { found: similar }
      }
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
