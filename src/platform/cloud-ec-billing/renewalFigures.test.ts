/*
 * Checks the two derived figures: 3 orders with 1 paid leave 2 pending at 33.3%, and missing
 * counts are read as 0.
 */
import { expect, test } from 'vitest'
import { renewalFigures } from './renewalFigures'

test.each([
  [{ orderCount: 3, paidCount: 1, pendingAmount: 20 }, '2 笔', '33.3%'],
  [{ orderCount: 0 }, '0 笔', '0.0%'],
  [{}, '0 笔', '0.0%'],
])('shows for %j %s as pending and a payment rate of %s', (summary, open, rate) => {
  const [, , pending, share] = renewalFigures('2027-03', summary)
  expect([pending?.hint, share?.value]).toEqual([open, rate])
})
