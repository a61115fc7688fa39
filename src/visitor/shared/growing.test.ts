/*
 * Steps through animation frames by hand to check when `useGrowing` adds rows, pauses and stops.
 */
import { expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { inScreen } from '#testing/inScreen'
import { useGrowing } from './growing'

it('draws a part a frame as far as it is wanted, goes on when somebody scrolls, and rests at the end', async () => {
  vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame'] })
  const rows = ref<number[]>([])
  let wanted = 20
  // May use `drawn` before its declaration, because it is first called in a later frame.
  const isWanted = vi.fn(() => drawn.value.length < wanted)
  const { used: drawn } = inScreen(() => useGrowing(() => rows.value, isWanted))
  const lookOn = async () => {
    for (let frame = 0; frame < 5; frame++) {
      vi.advanceTimersToNextFrame()
      await nextTick()
    }
    return drawn.value.length
  }

  rows.value = Array.from({ length: 40 }, (_, i) => i)
  await nextTick()
  expect(drawn.value).toHaveLength(12)
  // The first frame adds 12 to 12; in the second, 24 is no longer below 20, so no further frame is
  // requested.
  expect(await lookOn()).toBe(24)
  wanted = 100
  expect(await lookOn()).toBe(24)
  window.dispatchEvent(new Event('scroll'))
  expect(await lookOn()).toBe(40)

  isWanted.mockClear()
  window.dispatchEvent(new Event('scroll'))
  await lookOn()
  // All 40 rows are drawn, so the scroll listener is gone.
  expect(isWanted).not.toHaveBeenCalled()
  vi.useRealTimers()
})
