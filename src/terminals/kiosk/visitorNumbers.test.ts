/*
 * Checks how typed numbers are cleaned and how the first wrong one in a cart is reported, using
 * plain objects cast to cart lines.
 */
import { expect, it } from 'vitest'
import type { WindowCartLine } from '../shared/cart'
import { cleanIdNo, cleanPhone, findHolderFault } from './visitorNumbers'

const ID = '110105199003070025'
const VALID: [string, string] = [ID, '13800000001']

const lineOf = (...holders: Array<[idNo: string, phone: string]>) =>
  ({ certs: holders.map(([idNo, phone]) => ({ name: '', idNo, phone })) }) as WindowCartLine

it('cleanIdNo and cleanPhone remove invalid characters', () => {
  expect(cleanIdNo('１１0105-19900307002x9')).toBe('11010519900307002X')
  expect(cleanPhone('138 0000-0001 23')).toBe('13800000001')
})

// An ID number may end in X. A phone number starting with 128 fails, because its second digit must
// be 3 to 9.
it.each([
  [undefined, [lineOf(VALID, [`${ID.slice(0, 17)}X`, '19900000000'])]],
  ['第 3 位游客的手机号码不正确', [lineOf(VALID, VALID), lineOf([ID, '12800000001'])]],
  ['第 2 位游客的身份证号码不正确', [lineOf(VALID), lineOf(['110105900307002', ''])]],
])('findHolderFault returns “%s”', (sentence, lines) => {
  expect(findHolderFault(lines)?.sentence).toBe(sentence)
})
