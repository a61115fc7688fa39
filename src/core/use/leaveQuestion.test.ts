/*
 * Checks that two `useUnloadQuestion` calls keep separate listeners, so that ending one leaves the
 * other asking.
 */
import { expect, it } from 'vitest'
import { effectScope, ref } from 'vue'
import { useUnloadQuestion } from './leaveQuestion'

it('the browser asks before a reload as long as any part of the page needs it', () => {
  // `dispatchEvent` returns false once a listener has called `preventDefault`.
  const asks = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  const [isCartFull, isPaying] = [ref(true), ref(true)]
  const scope = effectScope()
  scope.run(() => [isCartFull, isPaying].forEach((needed) => useUnloadQuestion(() => needed.value)))
  expect(asks()).toBe(true)
  isPaying.value = false
  expect(asks()).toBe(true)
  isCartFull.value = false
  expect(asks()).toBe(false)
  scope.stop()
})
