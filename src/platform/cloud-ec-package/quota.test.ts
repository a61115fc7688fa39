/*
 * Covers the three ways a quota is handled: as a line in the list, as text in the form, and as
 * typed input to be checked. Quotas come as objects, as JSON text or as plain text, and none of
 * these may break the list.
 */
import { expect, test } from 'vitest'
import { quotaLine, quotaProblem, quotaText } from './quota'

test.each([
  [{ account: 50, device: 20 }, 'account 50 · device 20'],
  ['{"account":50,"shops":{"own":1}}', 'account 50 · shops {"own":1}'],
  ['不限账号', '不限账号'],
  ['12', '12'],
  [{ account: undefined, device: 20 }, 'account — · device 20'],
  [{}, '—'],
  [null, '—'],
])('shows the quota %j as %s', (quota, line) => expect(quotaLine(quota)).toBe(line))

test('keeps limits without a value in the form', () =>
  expect(JSON.parse(quotaText({ account: undefined, device: 20 }))).toEqual({ account: null, device: 20 }))

// Only the empty text passes without a quota; blanks are parsed and refused.
test.each([
  ['', undefined],
  ['{"account": 50}', undefined],
  ['  ', '配额不是合法 JSON'],
  ['account: 50', '配额不是合法 JSON'],
  ['[50]', '配额必须是 JSON 对象'],
  ['null', '配额必须是 JSON 对象'],
])('checks the typed quota %j: %s', (text, problem) => expect(quotaProblem(text)).toBe(problem))
