/*
 * Checks the limits of the profile form and its conversion from and to a profile, without
 * rendering a page.
 */
import { expect, it } from 'vitest'
import { profileBody, profileForm, profileProblems } from './profileForm'

// Each row changes an otherwise empty form, which is valid itself. " 晴 " fails because the outer
// spaces don't count, and ages are whole numbers from 1 to 120.
it.each([
  [{}, undefined],
  [{ nickname: ' 晴 ' }, '昵称需为 2~16 个字'],
  [{ nickname: ' 晴天 ' }, undefined],
  [{ phone: '12900010009' }, '请填写正确的 11 位手机号'],
  [{ age: '0' }, '年龄需在 1~120 之间'],
  [{ age: '120' }, undefined],
  [{ age: '121' }, '年龄需在 1~120 之间'],
  [{ age: '3.5' }, '年龄需在 1~120 之间'],
])('profileProblems of %j are %j', (typed, problem) =>
  expect(Object.values(profileProblems({ ...profileForm({}), ...typed }) ?? {})[0]).toBe(problem),
)

// Age 34 becomes text and a number again, and the district is split and rejoined without loss.
it('profileBody keeps the values of an empty and of a complete profile', () => {
  const empty = profileBody(profileForm({}))
  expect(empty).toMatchObject({ nickname: '', phone: '', gender: 0, age: null, district: '' })
  const full = { ...empty, nickname: ' 晴天 ', age: 34, province: '浙江', district: '鄞州区东胜街道' }
  expect(profileBody(profileForm(full))).toEqual(full)
})
