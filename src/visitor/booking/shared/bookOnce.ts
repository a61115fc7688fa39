import { useAuthStore } from '@/core/session/auth'
import { useOnce } from '@/core/use/once'
import { forgetStarted, lastStarted, started } from '@/visitor/shared/payments/startedPayments'

/**
 * `useOnce` for a booking: one that got no answer is looked for also after a reload, before it is made again. The
 * phone notes what it is for, and nothing that was typed.
 */
export function useBookOnce() {
  const { create, unsure } = useOnce()
  const { userId } = useAuthStore()

  const book: typeof create = async (booking) => {
    const { about: bizNo = '', send } = booking
    const done = await create({
      ...booking,
      send: (key) => started({ wish: { userId: userId! }, bizNo }, () => send(key)),
      wasSent: !!lastStarted(userId, (one) => one.bizNo === bizNo),
    })
    if (done) forgetStarted(bizNo)
    return done
  }

  return { create: book, unsure }
}
