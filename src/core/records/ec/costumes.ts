import type { Yuan } from '@/core/lib/money'
import type { Id } from '../common'

export const HANFU_CATEGORIES = { FEMALE: '女装', MALE: '男装', KID: '童装', ACCESSORY: '配饰' } as const

/** Sent as these texts, not as codes. */
export const HANFU_HOT_LEVELS = ['火爆', '热门', '新品'] as const

export interface HanfuStyleWrite {
  name: string
  /** A code of `HANFU_CATEGORIES`, or another one. */
  category: string
  /** In yuan, per piece and day. */
  price: number
  /** In yuan, per piece. */
  deposit: number
  /** Number of pieces. */
  stock: number
  /** 1 enabled, 0 disabled. */
  status: number
  coverImage?: string
  intro?: string
  hotLevel?: string
}

/** A costume as office and visitors get it. */
export interface HanfuStyle extends Partial<HanfuStyleWrite> {
  hanfuId: Id
  categoryDesc?: string
}

export interface HanfuCategoryCount {
  category: string
  count: number
}

export interface HanfuOrderWrite {
  hanfuId: Id
  /** Day on which the visitor picks up the costume, like "2027-01-31". */
  startDate: string
  days: number
  qty: number
  contactName: string
  phone: string
}

export interface HanfuOrderReply {
  orderNo: string
  tip?: string
}

/** A visitor's rental. */
export interface HanfuOrder extends HanfuOrderWrite {
  orderNo: string
  hanfuName: string
  amountYuan: Yuan
  createTime: string
}
