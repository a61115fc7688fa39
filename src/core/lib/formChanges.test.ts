/*
 * Checks that changed dates add nothing to the count, while a typed remark of more than 20
 * characters does.
 */
import { expect, it } from 'vitest'
import { losesLongText } from './formChanges'

it('losesLongText counts typed texts, but not chosen dates', () => {
  const opened = { days: ['2027-01-02', '2027-01-02'], remark: '' }
  const chosen = { ...opened, days: ['2027-03-01', '2027-03-05'] }
  expect(losesLongText(chosen, opened)).toBe(false)
  expect(
    losesLongText({ ...chosen, remark: '春假期间加投，周末两天都按旺季的数量放票，窗口留一半' }, opened),
  ).toBe(true)
})
