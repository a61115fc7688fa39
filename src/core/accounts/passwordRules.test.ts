/*
 * Checks the password rules at their limits: 7, 8, 32 and 33 characters, and characters that are
 * easily misjudged.
 */
import { expect, it } from 'vitest'
import { PASSWORD_RULES } from './passwordRules'

// The underscore belongs to `\w` and the blank to `\s`, so neither counts as special, whereas '松'
// does.
it.each([
  ['Kvr6071', false, '长度需 8–32 位（当前 7 位）', 3, 1],
  ['Kvr60718', true, '满足要求，加个特殊符号会更安全', 3, 3],
  ['Kvr6071_', true, '满足要求，加个特殊符号会更安全', 3, 3],
  ['Kvr 6071', true, '满足要求，加个特殊符号会更安全', 3, 3],
  ['Kvr60718松', true, '强度很高', 4, 4],
  ['kvr!!!!!', false, '还缺少：大写字母、数字', 2, 2],
  [`Kv6${'a'.repeat(29)}`, true, '满足要求，加个特殊符号会更安全', 3, 3],
  [`Kv6${'a'.repeat(30)}`, false, '长度需 8–32 位（当前 33 位）', 3, 1],
])('the rule for staff judges %s', (password, accepted, tip, kinds, level) => {
  expect(PASSWORD_RULES.staff.check(password)).toEqual({ accepted, tip, kinds, maxKinds: 4, level })
})

// A refused password gets the level 1 + min(kinds, 2): 'Kvr6' has three kinds, hence 3. The
// full-width blank also matches `\s`.
it.each([
  ['Kvr60718', true, '强度达标', 3, 4],
  ['Kvr60718 ', false, '密码不能包含空格', 3, 3],
  ['Kvr60718　', false, '密码不能包含空格', 3, 3],
  ['Kvr6', false, '长度需 8–32 位（当前 4 位）', 3, 3],
  ['kvrkvrkvr', false, '还缺少：大写字母、数字', 1, 2],
  ['松松松松松松松松', false, '还缺少：小写字母、大写字母、数字', 0, 1],
])('the rules for the operator judge %s', (password, accepted, tip, kinds, level) => {
  expect(PASSWORD_RULES.centre.check(password)).toEqual({ accepted, tip, kinds, maxKinds: 3, level })
  // Only `accepted` is compared, because the tips for a wrong length differ.
  expect(PASSWORD_RULES.recovery.check(password).accepted).toBe(accepted)
})
