/*
 * Holds the delivery addresses, two seeded ones included. Handlers reach them through the
 * ownRecords wrapper with a call, other code through a lookup by user id that needs just a scope.
 */
import type { AddressWrite, DeliveryAddress } from '../../../src/core/records/ec/visitors'
import { ownRecords } from '../../core/ownRecords'
import { records, type Scope } from '../../core/world'

export interface OwnAddress extends AddressWrite {
  addressId: number
  userId: number
}

const addresses = records<OwnAddress>(
  'addressId',
  () => [
    {
      userId: 9,
      receiverName: '叶初晴',
      receiverPhone: '13900010009',
      province: '浙江',
      city: '宁波市',
      district: '鄞州区',
      detailAddress: '东胜街道百丈东路 28 弄 6 号 402 室',
      isDefault: 1,
    },
    {
      userId: 9,
      receiverName: '叶建国',
      receiverPhone: '13700010236',
      province: '浙江',
      city: '台州市',
      district: '临海市',
      detailAddress: '古城街道崇和路 115 号',
      isDefault: 0,
    },
  ],
  '地址不存在或已删除',
)

export const myAddresses = ownRecords(addresses)

/**
 * The full address is joined for each view and not stored, so it follows every edit. The second
 * seed gives 浙江台州市临海市古城街道崇和路 115 号.
 */
export const addressView = (one: OwnAddress): DeliveryAddress => ({
  ...one,
  fullAddress: [one.province, one.city, one.district, one.detailAddress].join(''),
})

/**
 * Gives undefined when none of the user's addresses is marked 1.
 */
export function defaultAddressOf(scope: Scope, userId: number): DeliveryAddress | undefined {
  const [chosen] = addresses(scope).where((one) => one.userId === userId && one.isDefault === 1)
  return chosen && addressView(chosen)
}
