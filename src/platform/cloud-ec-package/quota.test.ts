import { expect, test } from 'vitest'
import { quotaLine, quotaProblem } from './quota'

test.each([
  [{ account: 50, device: 20 }, 'account 50 · device 20'],
  ['{"account":50,"shops":{"own":1}}', 'account 50 · shops {"own":1}'],
  ['不限账号', '不限账号'],
  ['12', '12'],
  [{}, '—'],
  [null, '—'],
])('the quota %j reads %s', (quota, line) => expect(quotaLine(quota)).toBe(line))

test.each([
  ['', undefined],
  ['{"account": 50}', undefined],
  ['  ', '配额不是合法 JSON'],
  ['account: 50', '配额不是合法 JSON'],
  ['[50]', '配额必须是 JSON 对象'],
  ['null', '配额必须是 JSON 对象'],
])('of a typed quota %j is said: %s', (text, problem) => expect(quotaProblem(text)).toBe(problem))
