/*
 * Runs `followToday` under a fake clock across the end of a month, for one date that equals today
 * and one that doesn't.
 */
import { expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { inScreen } from '#testing/inScreen'
import { followToday } from './followToday'

it('moves on with the day at local midnight, but leaves a chosen day', async () => {
  vi.useFakeTimers({ now: new Date(2027, 0, 31, 23, 58) })
  const shown = ref('2027-01-31')
  const chosen = ref('2027-02-05')
  inScreen(() => [shown, chosen].forEach(followToday))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(shown.value).toBe('2027-01-31')
  // From 23:59, two more minutes lead to 00:01 on 1 February.
  await vi.advanceTimersByTimeAsync(2 * 60_000)
  expect([shown.value, chosen.value]).toEqual(['2027-02-01', '2027-02-05'])
  vi.useRealTimers()
})
