/*
 * Checks that the service's time is still right offline, whatever happens to the machine's clock
 * after the last response. Each test starts from a stored difference of one day.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { formatDateTime } from '@/core/lib/dates'
import { noteServiceTime, serviceNow } from './serviceClock'

const setClock = (time: string) => vi.setSystemTime(new Date(time))

/** At 10:00, the machine's clock is a day ahead of the service's. */
beforeEach(() => {
  // Fakes `Date` alone, so it stands still until a test moves it and the expected seconds are
  // exact.
  vi.useFakeTimers({ toFake: ['Date'] })
  setClock('2027-03-10T10:00')
  noteServiceTime(new Response('', { headers: { date: new Date('2027-03-09T10:00').toUTCString() } }))
  // Vitest runs the returned function after each test.
  return () => {
    vi.useRealTimers()
  }
})

it.each([
  ['is still a day ahead', '2027-03-10T12:00', '2027-03-09 12:00:00', '2027-03-09 12:01:00'],
  ['was corrected', '2027-03-09T12:00', '2027-03-09 12:00:00', '2027-03-09 12:01:00'],
  ['was set to last year', '2026-03-09T12:00', '2027-03-09 10:00:00', '2027-03-09 10:01:00'],
])(
  'serviceNow gives the park’s time offline when the machine’s clock %s',
  (_name, machineTime, now, oneMinuteLater) => {
    // In the last case the stored day gives a time before the last response, and so does the
    // machine's clock. The result stays at 10:00, and the newly stored difference lets it run on
    // to 10:01.
    setClock(machineTime)
    expect(formatDateTime(serviceNow())).toBe(now)
    vi.setSystemTime(Date.now() + 60_000)
    expect(formatDateTime(serviceNow())).toBe(oneMinuteLater)
  },
)

it('noteServiceTime ignores a response that was sent before the machine slept', () => {
  const sentAt = Date.now()
  const reply = new Response('', { headers: { date: new Date('2027-03-09T10:00').toUTCString() } })
  // The reply now seems to have taken 22 hours. If it were used, the difference would become 46
  // hours and the result 10:00 on 9 March.
  setClock('2027-03-11T08:00')
  noteServiceTime(reply, sentAt)
  expect(formatDateTime(serviceNow())).toBe('2027-03-10 08:00:00')
})
