/*
 * Overrides fields of a complete address and compares the problems found; undefined means that
 * there are none.
 */
import { expect, it } from 'vitest'
import type { AddressWrite } from '@/core/records/ec/visitors'
import { addressFormOf, addressProblems } from './addressForm'

const complete = {
  ...addressFormOf(),
  receiverName: '叶初晴',
  receiverPhone: '13900010009',
  province: '浙江',
  city: '宁波市',
}

// Of two faults only the first is reported: a missing name hides the short phone number, and a
// phone number of ten digits hides the missing city.
it.each<[Partial<AddressWrite>, object | undefined]>([
  [{}, undefined],
  [{ receiverName: '', receiverPhone: '12' }, { receiverName: '请填写收货人与手机号' }],
  [{ receiverPhone: '' }, { receiverPhone: '请填写收货人与手机号' }],
  [{ receiverPhone: '12900010009' }, { receiverPhone: '手机号格式不正确' }],
  [{ receiverPhone: '1390001000', city: '' }, { receiverPhone: '手机号格式不正确' }],
  [{ city: '' }, { region: '请选择所在的省 / 市' }],
])('addressProblems with %j are %j', (fields, problems) =>
  expect(addressProblems({ ...complete, ...fields })).toEqual(problems),
)
