/*
 * Checks how `programmeOf` groups sessions by date and labels each group, with a date that returns
 * later in the list and sessions without any date.
 */
import { expect, it } from 'vitest'
import type { ShowSession } from '@/core/records/ec/bookings'
import { programmeOf } from './programme'

const on = (sessionDate: string | undefined, showName: string) => ({ sessionDate, showName }) as ShowSession

it('programmeOf groups the sessions by day, in the order of their first sessions', () => {
  const days = programmeOf([
    on('2027-03-09', '潮音'),
    on(undefined, '待定'),
    on('2027-03-09', '渔鼓'),
    on('2027-11-10', '海豹湾'),
    on(undefined, '加演'),
  ])
  // 加演 comes last in the input but joins 待定, whose group keeps second place.
  expect(
    days.map(({ day, month, sessions }) => [day, month, ...sessions.map(({ showName }) => showName)]),
  ).toEqual([
    ['09', '3 月 · 周二', '潮音', '渔鼓'],
    ['--', '-- 月', '待定', '加演'],
    ['10', '11 月 · 周三', '海豹湾'],
  ])
})
