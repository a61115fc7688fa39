/*
 * Checks how start times are normalised and shown as an age, and which form fields reach the
 * request.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { formOf, normalizeOnlineTime, writeOf } from './deviceForm'
import { formatAgo } from './formatAgo'

// Sets the clock to 08:00 on 1 October 2026, as months count from 0. The expected ages are
// measured from then.
beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 9, 1, 8, 0) })
})
afterEach(() => {
  vi.useRealTimers()
})

it.each([
  ['2026/10/01', '2026-10-01T00:00:00'],
  ['2026-10-01 08:00', '2026-10-01T08:00:00'],
  [' 2026-10-01 08:00:00 ', '2026-10-01T08:00:00'],
  ['明天', '明天'],
  ['  ', undefined],
])('converts the start time %j to %s', (text, time) => {
  expect(normalizeOnlineTime(text)).toBe(time)
})

it.each([
  ['2026-10-01 07:59:01', '59 秒前'],
  ['2026-10-01T07:59:00', '1 分钟前'],
  ['2026-10-01 07:00:00', '1 小时前'],
  ['2026-09-30 08:00:00', '1 天前'],
  ['2026-10-01 08:03:00', '0 秒前'],
  ['soon', '—'],
  [undefined, '—'],
])('shows the time %s as %s', (time, ago) => {
  expect(formatAgo(time)).toBe(ago)
})

// The blank serial number is dropped, while the required type and location stay as empty strings.
it('leaves out empty fields, but not required ones', () => {
  const form = { ...formOf({ onlineTime: '2026-10-01 08:00:00' }), mac: ' A483E7110001 ', sn: ' ' }
  expect(writeOf(form)).toEqual({
    type: '',
    mac: 'A483E7110001',
    location: '',
    onlineTime: '2026-10-01T08:00:00',
  })
})
