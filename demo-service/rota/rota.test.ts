/*
 * Checks the phases of a shift at their exact limits, and the shift of today that demo accounts
 * get through the service. The service tests fix the clock, so their results don't depend on when
 * they run.
 */
import { expect, it } from 'vitest'
import { signInTo, passwordOf } from '#testing'
import type { ScheduleToday } from '@/core/records/rota'
import { createDemoService } from '../index'
import { phaseAt } from './rotaBook'

/**
 * Builds a new service for each call, with its clock fixed at `time`, so no state passes between
 * accounts. Without a zone, `time` is read as local time.
 */
async function todayOf(username: string, time: string): Promise<ScheduleToday> {
  const service = createDemoService({ password: passwordOf, now: () => new Date(time).getTime() })
  const { token } = await signInTo(service, username)
  const headers = { Authorization: `Bearer ${token}` }
  const reply = await service.fetch(new Request('http://localhost/api/v1/schedule/my-today', { headers }))
  return (await reply.json()).data
}

// The shift runs from minute 480 to 1080. Two hours' margin gives 360 and 1200, both still inside;
// the minutes next to them, 359 and 1201, are OFF.
it.each([
  [359, 'OFF'],
  [360, 'PREPARE'],
  [480, 'ONDUTY'],
  [1050, 'ENDING'],
  [1080, 'ENDING'],
  [1081, 'GRACE'],
  [1200, 'GRACE'],
  [1201, 'OFF'],
])('gives minute %i of the day the phase %s in a shift from 8:00 to 18:00', (minute, phase) => {
  expect(phaseAt(minute, 480, 1080)).toBe(phase)
})

it.each(['00:00', '07:30', '12:59', '23:30', '23:59'])(
  'gives the demo gate account its end-of-shift reminder at %s, and other demo accounts no warning',
  async (clock) => {
    const time = `2026-01-11T${clock}`
    expect(await todayOf('gate01', time)).toMatchObject({
      date: '2026-01-11',
      phase: 'ENDING',
      allowLogin: true,
    })
    // Also passes when `allowLogin` is absent, as it is in an answer without a shift, for example
    // at 00:00.
    expect((await todayOf('seller01', time)).allowLogin).not.toBe(false)
    expect(await todayOf('merchant01', time)).toEqual({ date: '2026-01-11', hasSchedule: false })
  },
)
