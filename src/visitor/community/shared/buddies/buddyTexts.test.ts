/*
 * Checks the numbers and texts of a buddy post at their limits: 1 of 3 places is 33 %, 5 of 2
 * stays at 100 %, and a post without numbers is 0 % filled but full.
 */
import { expect, it } from 'vitest'
import { budgetText, filledPercent, placesText } from './buddyTexts'

it.each([
  [{ expectNum: 3, joinedNum: 1 }, 33, '还差 2 人'],
  [{ expectNum: 3, joinedNum: 3 }, 100, '已满员'],
  [{ expectNum: 2, joinedNum: 5 }, 100, '已满员'],
  [{ expectNum: 0, joinedNum: 0 }, 0, '已满员'],
  [{}, 0, '已满员'],
])('a post with %o is %d % full, with the text "%s"', (post, percent, text) => {
  expect([filledPercent(post), placesText(post)]).toEqual([percent, text])
})

it.each([
  [99.5, '¥100'],
  [0, ''],
  [undefined, ''],
])('budgetText shows %s as "%s"', (budgetYuan, text) => {
  expect(budgetText({ budgetYuan })).toBe(text)
})
