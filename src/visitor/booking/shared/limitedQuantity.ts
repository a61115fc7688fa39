import { watch, type Ref } from 'vue'
import { isFinalRefusal } from '@/core/use/idempotency'

/**
 * Lowers the quantity in a form when others have booked at the same time, and fewer places are left.
 *
 * After a lost reply, the quantity stays: this booking itself may have taken the missing places, and it can
 * only be found by its quantity. For that, the form must send with the returned function:
 *
 *     const sendWithFixedQuantity = useLimitedQuantity(form, () => max)
 *     send: () => sendWithFixedQuantity(() => ecHanfuApi.createOrder(request))
 */
export function useLimitedQuantity(form: Ref<{ qty: number }>, max: () => number) {
  let mayBeBooked = false

  function lowerQuantity(newMax: number): void {
    if (!mayBeBooked) form.value.qty = Math.min(form.value.qty, newMax)
  }
  watch(max, lowerQuantity, { immediate: true })

  return async <T>(send: () => Promise<T>): Promise<T> => {
    mayBeBooked = true
    try {
      return await send()
    } catch (error) {
      if (isFinalRefusal(error)) mayBeBooked = false
      throw error
    }
  }
}
