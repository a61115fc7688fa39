import { useAuthStore } from '@/core/session/auth'
import { useOnce } from '@/core/use/once'
import { forgetStarted, started, startedNumber } from '@/visitor/shared/payments/startedPayments'

/** `useOnce` for a booking: one that got no answer is looked for also after a reload, before it is made again. */
export function useBookOnce() {
  const { create, unsure } = useOnce()
  const { userId } = useAuthStore()

  const book: typeof create = async (booking) => {
    const { request, about: bizNo = '', send } = booking
    const wish = { ...(request as object), userId: userId! }
    const done = await create({
      ...booking,
      send: (key) => started({ wish, bizNo }, () => send(key)),
      wasSent: !!startedNumber(wish),
    })
    if (done) forgetStarted(bizNo)
    return done
  }

  return { create: book, unsure }
}
