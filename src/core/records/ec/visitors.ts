import type { Id } from '../common'

/** What a favourite or a footprint points at. */
export const TARGET_TYPES = { PRODUCT: '商品', POI: '点位', ROUTE: '路线' } as const
export type TargetType = keyof typeof TARGET_TYPES

/** Something that a visitor looked at, as its screen reports it. */
export interface FootprintRecord {
  targetType: TargetType
  targetId: Id
  title: string
  coverImage: string | null
}

export interface FootprintItem extends FootprintRecord {
  footprintId: Id
  browseTime: string
}

/** Where a parcel goes, as the visitor writes it down. */
export interface AddressWrite {
  receiverName: string
  receiverPhone: string
  province: string
  city: string
  district: string
  detailAddress: string
  isDefault: 0 | 1
}

export interface DeliveryAddress extends AddressWrite {
  addressId: Id
  fullAddress: string
}
