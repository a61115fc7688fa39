/*
 * Tests the signup form's functions on plain data. `form` and `companion` build valid or nearly
 * valid input, and each table row changes what it is about. The tables cover the messages, the
 * choice of food tags and the request body.
 */
import { expect, it } from 'vitest'
import { emptyCompanion, emptyForm, signupProblem, toggleFood, writeOf, type SignupForm } from './signupForm'

const form = (more: Partial<SignupForm> = {}): SignupForm => ({
  ...emptyForm(),
  contactName: '叶初晴',
  contactPhone: '13900010009',
  ...more,
})
const companion = (name: string, phone: string) => ({ ...emptyCompanion(), name, phone })

// Compares the message alone, whichever field it belongs to. An ID number of 16 digits fails, and
// a lower-case x passes because it is converted first. A wrong phone number doesn't matter for a
// companion without a name, since that companion isn't sent.
it.each<[string | undefined, Partial<SignupForm>]>([
  [undefined, {}],
  ['请填写联系人姓名与正确的手机号', { contactName: '  ' }],
  ['请填写联系人姓名与正确的手机号', { contactPhone: '12900010009' }],
  [undefined, { idCard: ' 11010519491231002x ' }],
  ['身份证号应为 15 位或 18 位', { idCard: '1101051949123100' }],
  ['紧急联系人电话格式不正确', { emergencyPhone: '110' }],
  [undefined, { companions: [companion(' ', '110')] }],
  ['随行人员「小海」的电话格式不正确', { companions: [companion('阿岩', ''), companion('小海', '110')] }],
])('signupProblem is %s for %j', (sentence, more) =>
  expect(Object.values(signupProblem(form(more)) ?? {})[0]).toBe(sentence),
)

// Replays clicks from an empty selection: a second click on "不吃辣" removes it and leaves "素食",
// while a second click on "无特殊要求" keeps it.
it.each([
  [['不吃辣', '素食'], '不吃辣、素食'],
  [['不吃辣', '素食', '不吃辣'], '素食'],
  [['不吃辣', '无特殊要求', '无特殊要求'], '无特殊要求'],
  [['无特殊要求', '儿童餐'], '儿童餐'],
])('foodPref after a click on each of %j is %s', (clicked, expected) =>
  expect(writeOf(1, form({ food: clicked.reduce<string[]>(toggleFood, []) })).foodPref).toBe(expected),
)

it('writeOf leaves out empty fields and companions without a name', () => {
  const companions = [companion('', '110'), companion(' 小海 ', '')]
  // Going through JSON drops the undefined fields, so the comparison is with the body as it would
  // be sent.
  expect(JSON.parse(JSON.stringify(writeOf(3, form({ idCard: '11010519491231002x', companions }))))).toEqual({
    activityId: 3,
    contactName: '叶初晴',
    contactPhone: '13900010009',
    idCard: '11010519491231002X',
    peopleCount: 1,
    carCount: 1,
    needCarPool: 0,
    companions: [{ name: '小海', relation: '家人', phone: '' }],
  })
})
