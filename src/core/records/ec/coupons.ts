import type { Cents, Yuan } from '@/core/lib/money'
import type { Id } from '../common'

/** Fields that offered coupons and a visitor's own coupons have in common. */
export interface CouponFace {
  templateName: string
  /** "DISCOUNT" for a rate; any other code for a fixed amount. */
  couponType: string
  /** The number before "折": 9 is 10 % off. */
  discountRate?: number
  faceValueYuan?: Yuan
  /** Minimum order amount; 0 for none. */
  thresholdCent?: Cents
  couponLabel?: string
  couponTypeText?: string
  categoryName?: string
  merchantName?: string
}

export interface Coupon extends CouponFace {
  id: Id
  validityText?: string
  validTo?: string
  canReceive?: boolean
  /** How many of them the visitor has already received. */
  receivedByMe?: number
  limitPerUser?: number
  remainQty?: number
}

/** Coupons that the home page offers in a dialog. */
export interface CouponPopupReply {
  /** How many of the coupons the visitor can still receive. */
  pendingCount: number
  popupVisible: boolean
  popupCoupons: Coupon[]
}

export interface CouponsReceived {
  received: number
  skipped: number
  summary: CouponPopupReply
}

export const COUPON_STATUS = { 0: '未使用', 1: '已使用', 2: '已过期' } as const

export interface UserCoupon extends CouponFace {
  id: Id
  /** A code of `COUPON_STATUS`. */
  status: number
  statusText?: string
  couponCode?: string
  expireTime?: string
  orderNo?: string
  /** What the coupon takes off an order. */
  deductYuan?: Yuan
  /** Why the coupon can't be used. */
  reason?: string
}

export interface CouponSummary {
  unused: number
  used: number
  expired: number
  total: number
}

/** An order line, sent to find out which coupons apply. */
export interface CouponItemLine {
  merchantId: Id | null
  categoryCode: string | null
  productName: string
  amountCent: Cents
}

export interface UsableCoupons {
  usable: UserCoupon[]
  unusable: UserCoupon[]
  orderAmountYuan: Yuan | string
}

export interface CouponPreview {
  usable: boolean
  deductYuan: Yuan
  reason?: string
}
