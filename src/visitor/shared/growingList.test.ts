/*
 * Runs `useGrowingList` with faked animation frames, to see that it adds rows only on demand and
 * ends its work with the list.
 */
import { expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { mountComposable } from '#testing/mountComposable'
import { useGrowingList } from './growingList'

it('useGrowingList adds rows frame by frame while they are needed, continues after scrolling, and stops at the end', async () => {
  // Only the frame functions are faked, so `nextTick` still works as usual.
  vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame'] })
  const rows = ref<number[]>([])
  let neededRows = 20
  const needsMore = vi.fn(() => drawn.value.length < neededRows)
  const { used: drawn } = mountComposable(() => useGrowingList(() => rows.value, needsMore))
  const runFrames = async () => {
    for (let frame = 0; frame < 5; frame++) {
      vi.advanceTimersToNextFrame()
      await nextTick()
    }
    return drawn.value.length
  }

  rows.value = Array.from({ length: 40 }, (_, i) => i)
  await nextTick()
  expect(drawn.value).toHaveLength(12)
  expect(await runFrames()).toBe(24)
  neededRows = 100
  // A greater need alone changes nothing: growth has paused, and only a scroll asks again.
  expect(await runFrames()).toBe(24)
  window.dispatchEvent(new Event('scroll'))
  // The count goes from 24 to 36 and 48, but the list ends at 40.
  expect(await runFrames()).toBe(40)

  needsMore.mockClear()
  window.dispatchEvent(new Event('scroll'))
  await runFrames()
  expect(needsMore).not.toHaveBeenCalled()
  vi.useRealTimers()
})
