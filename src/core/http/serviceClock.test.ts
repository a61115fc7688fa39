import { beforeEach, expect, it, vi } from 'vitest'
import { formatDateTime } from '@/core/lib/dates'
import { noteServiceTime, serviceNow } from './serviceClock'

const set = (time: string) => vi.setSystemTime(new Date(time))

/** The machine's clock is a day ahead when the service says that it is ten. */
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  set('2027-03-10T10:00')
  noteServiceTime(new Response('', { headers: { date: new Date('2027-03-09T10:00').toUTCString() } }))
  return () => void vi.useRealTimers()
})

it.each([
  ['goes on', '2027-03-10T12:00', '12:00'],
  ['was set right', '2027-03-09T12:00', '12:00'],
  ['was set to last year', '2026-03-09T12:00', '10:00'],
])('knows the park’s time without a network when the clock %s', (_name, own, time) => {
  set(own)
  expect(formatDateTime(serviceNow())).toBe(`2027-03-09 ${time}:00`)
  vi.setSystemTime(Date.now() + 60_000)
  expect(formatDateTime(serviceNow())).toBe(`2027-03-09 ${time}:00`.replace('00:00', '01:00'))
})

it('takes no evening for the morning, whose reply waited while the machine slept', () => {
  const sentAt = Date.now()
  const reply = new Response('', { headers: { date: new Date('2027-03-09T10:00').toUTCString() } })
  set('2027-03-11T08:00')
  noteServiceTime(reply, sentAt)
  expect(formatDateTime(serviceNow())).toBe('2027-03-10 08:00:00')
})
