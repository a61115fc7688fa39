import type { Cents, Yuan } from '@/core/lib/money'
import type { Id } from '../common'

/** What both an offered and a held coupon say of their worth. */
export interface CouponFace {
  templateName: string
  /** "DISCOUNT" for a rate; any other code stands for an amount. */
  couponType: string
  discountRate?: number
  faceValueYuan?: Yuan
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
  receivedByMe?: number
  limitPerUser?: number
  remainQty?: number
}

/** What the home page offers a visitor on arrival. */
export interface CouponPopupReply {
  /** How many of the coupons the visitor can still have. */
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
  status: number
  statusText?: string
  couponCode?: string
  expireTime?: string
  orderNo?: string
  deductYuan?: Yuan
  reason?: string
}

export interface CouponSummary {
  unused: number
  used: number
  expired: number
  total: number
}

/** An order line as the coupon service sees it. */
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
