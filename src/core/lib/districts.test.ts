/*
 * Checks where an address text is split into district and town, including short names that hold
 * two district endings and texts with only one part.
 */
import { expect, test } from 'vitest'
import { splitDistrict } from './districts'

test.each([
  ['鄞州区东胜街道', '鄞州区', '东胜街道'],
  ['临海市古城街道', '临海市', '古城街道'],
  ['土默特左旗察素齐镇', '土默特左旗', '察素齐镇'],
  ['红旗区文化街街道', '红旗区', '文化街街道'],
  ['丰镇市北城区街道', '丰镇市', '北城区街道'],
  ['昆山市昆山开发区', '昆山市', '昆山开发区'],
  ['海南区', '海南区', ''],
  ['东升镇', '', '东升镇'],
  ['鄞州', '鄞州', ''],
  ['', '', ''],
])('splitDistrict splits %j into district %j and town %j', (text, district, town) =>
  expect(splitDistrict(text)).toEqual({ district, town }),
)
