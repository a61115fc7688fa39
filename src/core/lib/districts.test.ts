import { expect, test } from 'vitest'
import { splitDistrict } from './districts'

test.each([
  ['鄞州区东胜街道', '鄞州区', '东胜街道'],
  ['临海市古城街道', '临海市', '古城街道'],
  ['海南区', '海南区', ''],
  ['东升镇', '', '东升镇'],
  ['鄞州', '鄞州', ''],
  ['', '', ''],
])('%j is split into district and town', (text, district, town) =>
  expect(splitDistrict(text)).toEqual({ district, town }),
)
