import { expect, it } from 'vitest'
import type { AddressWrite } from '@/core/records/ec/visitors'
import { addressForm, addressGap } from './addressForm'

const complete = {
  ...addressForm(),
  receiverName: '叶初晴',
  receiverPhone: '13900010009',
  province: '浙江',
  city: '宁波市',
}

it.each<[Partial<AddressWrite>, string | undefined]>([
  [{}, undefined],
  [{ receiverName: '', receiverPhone: '12' }, '请填写收货人与手机号'],
  [{ receiverPhone: '12900010009' }, '手机号格式不正确'],
  [{ receiverPhone: '1390001000', city: '' }, '手机号格式不正确'],
  [{ city: '' }, '请选择所在的省 / 市'],
])('%j: %s', (fields, gap) => expect(addressGap({ ...complete, ...fields })).toBe(gap))
