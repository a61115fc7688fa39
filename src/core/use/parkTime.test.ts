/*
 * Moves a fake clock over midnight and checks which dates `followToday` takes along to the new
 * day.
 */
import { expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { mountComposable } from '#testing/mountComposable'
import { lastWeek } from '@/core/lib/dates'
import { followToday } from './parkTime'

it('a date on the screen changes at midnight, but not one that the user has chosen', async () => {
  vi.useFakeTimers({ now: new Date(2027, 0, 31, 23, 58) })
  const shown = ref('2027-01-31')
  const chosen = ref('2027-02-05')
  const week = ref(lastWeek())
  const month = ref(['2027-01-01', '2027-01-31'])
  mountComposable(() => {
    followToday(shown)
    followToday(chosen)
    followToday(week, lastWeek)
    followToday(month, lastWeek)
  })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(shown.value).toBe('2027-01-31')
  // The clock now says 00:01, so the check that runs every 30 seconds has met the new day.
  await vi.advanceTimersByTimeAsync(2 * 60_000)
  expect([shown.value, chosen.value]).toEqual(['2027-02-01', '2027-02-05'])
  // `month` stays, because it isn't what `lastWeek` gave before midnight.
  expect([week.value, month.value]).toEqual([
    ['2027-01-26', '2027-02-01'],
    ['2027-01-01', '2027-01-31'],
  ])
  vi.useRealTimers()
})
