import type { Yuan } from '@/core/lib/money'
import type { Id } from '../common'

export const HANFU_CATEGORIES = { FEMALE: '女装', MALE: '男装', KID: '童装', ACCESSORY: '配饰' } as const

/** The texts themselves travel. */
export const HANFU_HOT_LEVELS = ['火爆', '热门', '新品'] as const

export interface HanfuStyleWrite {
  name: string
  /** A code of `HANFU_CATEGORIES`, or another one. */
  category: string
  /** Yuan for each piece and day. */
  price: number
  /** Yuan for each piece. */
  deposit: number
  /** How many pieces can be rented. */
  stock: number
  status: number
  coverImage?: string
  intro?: string
  hotLevel?: string
}

/** A style as the office and visitors read one. */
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
  /** The day on which the costume is fetched, "2027-01-31". */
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

/** A visitor's own rental. */
export interface HanfuOrder extends HanfuOrderWrite {
  orderNo: string
  hanfuName: string
  amountYuan: Yuan
  createTime: string
}
