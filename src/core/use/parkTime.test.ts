import { expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { inScreen } from '#testing/inScreen'
import { lastWeek } from '@/core/lib/dates'
import { followToday } from './parkTime'

it('moves on with the day at local midnight, but leaves what was chosen', async () => {
  vi.useFakeTimers({ now: new Date(2027, 0, 31, 23, 58) })
  const shown = ref('2027-01-31')
  const chosen = ref('2027-02-05')
  const week = ref(lastWeek())
  const month = ref(['2027-01-01', '2027-01-31'])
  inScreen(() => {
    followToday(shown)
    followToday(chosen)
    followToday(week, lastWeek)
    followToday(month, lastWeek)
  })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(shown.value).toBe('2027-01-31')
  await vi.advanceTimersByTimeAsync(2 * 60_000)
  expect([shown.value, chosen.value]).toEqual(['2027-02-01', '2027-02-05'])
  expect([week.value, month.value]).toEqual([
    ['2027-01-26', '2027-02-01'],
    ['2027-01-01', '2027-01-31'],
  ])
  vi.useRealTimers()
})
