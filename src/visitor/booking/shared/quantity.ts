import { watch, type Ref } from 'vue'
import { isLastWord } from '@/core/use/idempotency'

/**
 * Others book at the same time, so a form's number falls with what is left. Not after a booking without an
 * answer: what is gone may have gone to that one, and it is looked for as it was sent. So the form sends
 * through what this gives:
 *
 *     const sending = useQuantity(form, () => most)
 *     send: () => sending(() => ecHanfuApi.createOrder(request))
 */
export function useQuantity(form: Ref<{ qty: number }>, most: () => number) {
  let mayBeBooked = false

  function lower(left: number): void {
    if (!mayBeBooked) form.value.qty = Math.min(form.value.qty, left)
  }
  watch(most, lower, { immediate: true })

  return async <T>(send: () => Promise<T>): Promise<T> => {
    mayBeBooked = true
    try {
      return await send()
    } catch (error) {
      if (isLastWord(error)) mayBeBooked = false
      throw error
    }
  }
}
