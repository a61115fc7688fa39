import { expect, test } from 'vitest'
import { renewalFigures } from './renewalFigures'

test.each([
  [{ orderCount: 3, paidCount: 1, pendingAmount: 20 }, '2 笔', '33.3%'],
  [{ orderCount: 0 }, '0 笔', '0.0%'],
  [{}, '0 笔', '0.0%'],
])('of %j, %s are open and the rate is %s', (summary, open, rate) => {
  const [, , pending, share] = renewalFigures('2027-03', summary)
  expect([pending?.hint, share?.value]).toEqual([open, rate])
})
