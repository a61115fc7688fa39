/*
 * Checks the announcement after sign-in and the repeated reminder of the shift's end, with stubs
 * for the network and the browser's speech. A test sets `today` as the service's reply, runs the
 * code, and then reads `spoken` and the notices in the page. The reminder runs in an effect scope,
 * because it needs one to register its clean-up; stopping the scope stands for leaving the screen.
 */
import { findByText, queryByText, waitFor } from '@testing-library/dom'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { ScheduleToday } from '@/core/records/rota'
import { announceToday, useShiftVoice } from './shiftVoice'

const ENDING: ScheduleToday = {
  date: '2026-01-31',
  hasSchedule: true,
  allowLogin: true,
  phase: 'ENDING',
  message: '还有 30 分钟下班',
  playVoice: true,
  shiftName: '白班',
  workStartTime: '08:30',
  workEndTime: '17:30',
}

let today: Partial<ScheduleToday> | null
let spoken: string[]

beforeEach(() => {
  spoken = []
  // Reads `today` at each call, so a test can change the reply between two checks.
  vi.stubGlobal('fetch', async () => Response.json({ code: 0, data: today }))
  vi.stubGlobal('speechSynthesis', {
    getVoices: () => [],
    cancel() {},
    speak: ({ text }: SpeechSynthesisUtterance) => spoken.push(text),
  })
  vi.stubGlobal(
    'SpeechSynthesisUtterance',
    class {
      constructor(readonly text: string) {}
    },
  )
})

afterEach(() => vi.unstubAllGlobals())

const notices = () => [...document.querySelectorAll('.el-notification')].map((notice) => notice.textContent)

test('after signing in, the shift is announced by voice and by a notice', async () => {
  // A missing phase is shown as "OFF", and a missing end time as a dash.
  today = { ...ENDING, phase: undefined, workEndTime: undefined }
  expect(await announceToday()).toMatchObject({ shiftName: '白班' })
  await findByText(document.body, '今日班次 · 白班（非在岗时段）')
  await findByText(document.body, '08:30 至 — · 还有 30 分钟下班')
  expect(spoken).toEqual(['还有 30 分钟下班'])
})

test('signing in outside the working hours shows a warning, without voice if the service says so', async () => {
  today = { ...ENDING, allowLogin: false, playVoice: false }
  await announceToday()
  await findByText(document.body, '排班时段提醒')
  await findByText(document.body, /^还有 30 分钟下班\s+当前不在可登录窗口/)
  expect(spoken).toEqual([])
})

// Each reply stops at another point: null ends the announcement at once, an empty message skips
// the notice, and without `allowLogin` it is unknown which of the two notices would fit.
test.each([
  ['no shift', null],
  ['no message', { ...ENDING, allowLogin: false, message: '' }],
  ['no `allowLogin`', { ...ENDING, allowLogin: undefined, playVoice: false }],
])('nothing is announced with %s in the reply', async (_, reply) => {
  today = reply
  await announceToday()
  expect(queryByText(document.body, /班次|排班/)).toBeNull()
  expect(spoken).toEqual([])
})

test('the end of the shift is announced once for each date that the service sends', async () => {
  const scope = effectScope()
  const { check, info } = scope.run(() => useShiftVoice())!
  // "ONDUTY" is too early for a reminder, "ENDING" gives it and stores the date, and "GRACE" finds
  // that date stored. That makes one reminder in three checks.
  for (const phase of ['ONDUTY', 'ENDING', 'GRACE'] as const) {
    today = { ...ENDING, phase }
    await check()
  }
  expect(info.value?.phase).toBe('GRACE')
  expect(spoken).toHaveLength(1)
  await waitFor(() => expect(notices()).toEqual(['下班提醒还有 30 分钟下班']))

  // A new date has a storage key of its own, so the reminder comes again, even though "ENDING" was
  // never seen on that day.
  today = { ...ENDING, date: '2026-02-01', phase: 'GRACE' }
  await check()
  expect(spoken).toHaveLength(2)
  scope.stop()
})

test('the end of the shift is not announced without `playVoice`, or if the browser can’t store it', async () => {
  const scope = effectScope()
  const { check } = scope.run(() => useShiftVoice())!
  today = { ...ENDING, playVoice: false }
  await check()
  today = ENDING
  const full = () => {
    throw new Error('full')
  }
  // `getItem` makes the date look new, so the check gets as far as storing it. That fails, and the
  // reminder must be dropped, or it would come back at every check.
  vi.stubGlobal('localStorage', { getItem: () => null, setItem: full })
  await check()
  vi.unstubAllGlobals()
  expect(spoken).toEqual([])
  scope.stop()
})

test('the reminder checks at once and after each period, until the screen is left', async () => {
  vi.useFakeTimers()
  const calls = vi.fn(async () => Response.json({ code: 0, data: ENDING }))
  vi.stubGlobal('fetch', calls)
  const scope = effectScope()
  const reminder = scope.run(() => useShiftVoice(1000))!
  reminder.start()
  // The second start must do nothing: one call is expected below, not two.
  reminder.start()
  // Advancing by 0 lets the pending promises settle without reaching the next period.
  await vi.advanceTimersByTimeAsync(0)
  expect(calls).toHaveBeenCalledTimes(1)
  // The screen is left before the reply to the last check.
  localStorage.clear()
  // With the storage cleared as well, the first reminder is forgotten. Silence at the end is then
  // due to the stopped scope, not to a date that was already reminded.
  spoken = []
  // Not awaited on purpose: the timer fires and sends the second request, but its reply can't be
  // handled before the scope stops.
  vi.advanceTimersByTime(1000)
  scope.stop()
  // Five more periods pass without a call, so the total stays at 2: one at the start and one after
  // 1000 ms.
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  expect(calls).toHaveBeenCalledTimes(2)
  expect(spoken).toEqual([])
})
