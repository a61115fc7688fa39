/*
 * Checks the rules for the lines of travellers without opening the page: which problem is reported
 * first and under which key, and how many tickets an order may have.
 */
import { expect, test } from 'vitest'
import { emptyLine, type TravellerLine } from '../shared/travellers'
import { maxTicketsOf, problemsOf } from './travellerLines'

/**
 * A complete adult by default, so each case names only what differs from a valid line.
 */
const line = (change: Partial<TravellerLine> = {}) => ({
  ...emptyLine(),
  name: '叶初晴',
  certNo: '110105199003070025',
  ...change,
})
const child = { name: '叶小满', certNo: '110105201901010040' }

// `undefined` stands for no problem. The duplicate is reported at the second position, although
// its spaces and small x differ from the first.
test.each<[string, TravellerLine[], object | undefined]>([
  ['two adults', [line(), line({ certNo: '33020319940512002X' })], undefined],
  ['a child with guardian', [line(), line({ ...child, guardian: '叶初晴' })], undefined],
  [
    'a child without guardian',
    [line(), line(child)],
    { 'guardian 2': '出行人 2 未满 14 周岁，须填写监护人姓名' },
  ],
  ['a child with a passport', [line({ ...child, certType: 'passport' })], undefined],
  ['a name of spaces', [line({ name: ' ' })], { 'name 1': '请填写出行人 1 的姓名' }],
  ['a missing number', [line(), line({ certNo: '' })], { 'certNo 2': '请填写出行人 2 的证件号' }],
  [
    'the same number twice, typed differently',
    [line({ certNo: '11010519900307002X' }), line({ certNo: '110105 19900307 002x' })],
    { 'certNo 2': '同一证件不能重复添加为多位出行人' },
  ],
])('problemsOf checks %s', (_, lines, problems) => {
  expect(problemsOf(lines)).toEqual(problems)
})

test.each([
  [undefined, 1],
  [0, 1],
  [3, 3],
  [25, 10],
])('with %s tickets left, an order has at most %i', (left, most) => {
  expect(maxTicketsOf(left)).toBe(most)
})
