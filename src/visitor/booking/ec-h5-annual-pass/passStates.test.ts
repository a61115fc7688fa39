/*
 * Checks the pure functions that turn a pass into progress steps, a percentage, a cost comparison
 * and an ended state.
 */
import { expect, it } from 'vitest'
import { compareCosts, hasEnded, stepsOf, usedPercent } from './passStates'

it.each([
  ['PENDING_PAY', 1, '待支付'],
  ['ACTIVE', 3, '已生效'],
  ['USED_UP', 5, '已用完'],
  ['EXPIRED', 5, undefined],
  ['MANUAL', 0, undefined],
  ['FROZEN', 0, undefined],
])('a pass with status %s has reached %s steps', (status, reached, current) => {
  const steps = stepsOf(status)
  // With `reached` 3, the first three of five steps are true. "EXPIRED" comes after the last step,
  // so all five are reached and none is current.
  expect(steps.map(({ isReached }) => isReached)).toEqual([0, 1, 2, 3, 4].map((at) => at < reached))
  expect(steps.find(({ isCurrent }) => isCurrent)?.label).toBe(current)
})

const pass = { id: 1, passNo: 'NK1', status: 'ACTIVE', statusText: '已生效' }

// 13 of 10 visits would be 130 per cent and is capped at 100. A missing or zero total gives 0
// instead of a division by zero.
it.each([
  [{ usedTimes: 3, totalTimes: 10 }, 30],
  [{ usedTimes: 13, totalTimes: 10 }, 100],
  [{ totalTimes: 10 }, 0],
  [{ usedTimes: 3, totalTimes: 0 }, 0],
])('usedPercent of %o is %i', (times, percent) => expect(usedPercent({ ...pass, ...times })).toBe(percent))

// Six visits cost 6 × 9800 = 58,800, which is 29,000 more than the pass. One visit would save
// −20,000, which becomes 0.
it.each([
  [1, 9800, 0],
  [6, 58_800, 29_000],
])('%i visits cost %i cents with tickets, and a pass saves %i', (visits, ticketsCent, savedCent) =>
  expect(compareCosts(visits, 29_800)).toEqual({ ticketsCent, savedCent }),
)

it('a pass has ended after its last day, even if its status is still active', () => {
  expect(hasEnded({ ...pass, validEnd: '2027-03-09' }, '2027-03-09')).toBe(false)
  expect(hasEnded({ ...pass, validEnd: '2027-03-08' }, '2027-03-09')).toBe(true)
})

it.each([
  ['已退', true],
  ['已生效', false],
])('hasEnded of a frozen pass that was "%s" before is %s', (prevStatusText, expected) =>
  expect(hasEnded({ ...pass, status: 'FROZEN', prevStatusText }, '2027-03-09')).toBe(expected),
)
