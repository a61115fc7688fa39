/*
 * Defines coupon templates and the coupons that users hold, and calculates what a coupon is worth
 * for a set of order lines. A held coupon stores no status: it follows from its order number and
 * expiry time whenever someone asks. Evaluation checks the status first, then the matching lines,
 * then the threshold, and returns a reason instead of throwing if the coupon doesn't fit. The
 * resulting amount can then be split over the same lines. All amounts are whole cents.
 */
import type { CouponItemLine } from '../../../src/core/records/ec/coupons'
import { ownRecords } from '../../core/ownRecords'
import { records, type Scope } from '../../core/world'

export const UNUSED = 0
export const USED = 1
export const EXPIRED = 2
export const DAY_MS = 24 * 3600_000

export interface CouponTemplate {
  id: number
  templateName: string
  /** "DISCOUNT" has a `discountRate`, "CASH" a `faceCent`. */
  couponType: string
  /**
   * In tenths of the price still to be paid: 9 means 90 %, so 10 % off.
   */
  discountRate?: number
  faceCent?: number
  thresholdCent: number
  categoryCode?: string
  merchantId?: number
  totalQty: number
  receivedQty: number
  limitPerUser: number
  /** Days from receiving a coupon until it expires. */
  validDays: number
  popup: boolean
  status: number
}

export interface HeldCoupon {
  id: number
  templateId: number
  userId: number
  code: string
  expiresAt: number
  /**
   * Its presence alone marks the coupon as used.
   */
  orderNo?: string
  deductCent?: number
}

const defaults = {
  thresholdCent: 0,
  totalQty: 500,
  receivedQty: 40,
  limitPerUser: 1,
  validDays: 30,
  popup: true,
  status: 1,
}

/**
 * The ids are fixed because the seeded held coupons refer to templates 1 and 3.
 */
export const couponTemplates = records<CouponTemplate>(
  'id',
  () => [
    { ...defaults, id: 1, templateName: '新客立减', couponType: 'CASH', faceCent: 1000, thresholdCent: 5000 },
    {
      ...defaults,
      id: 2,
      templateName: '门票九折',
      couponType: 'DISCOUNT',
      discountRate: 9,
      categoryCode: 'TICKET',
    },
    {
      ...defaults,
      id: 3,
      templateName: '海味满减',
      couponType: 'CASH',
      faceCent: 2000,
      thresholdCent: 10_000,
      merchantId: 1,
      limitPerUser: 2,
    },
    {
      ...defaults,
      id: 4,
      templateName: '文创小礼',
      couponType: 'CASH',
      faceCent: 500,
      categoryCode: 'SOUVENIR',
      popup: false,
    },
  ],
  '优惠券不存在',
)

export const heldCoupons = records<HeldCoupon>(
  'id',
  (scope) => [
    { templateId: 1, userId: 9, code: 'QK8823410', expiresAt: scope.now() + 12 * DAY_MS },
    { templateId: 3, userId: 9, code: 'QK8823977', expiresAt: scope.now() - 3 * DAY_MS },
  ],
  '优惠券不存在',
)

export const myCoupons = ownRecords(heldCoupons)

/**
 * The order is checked first, so a used coupon stays used after its expiry time.
 */
export function statusOf(scope: Scope, held: HeldCoupon) {
  if (held.orderNo) return USED
  return held.expiresAt < scope.now() ? EXPIRED : UNUSED
}

/** Whether a coupon is valid for the category and merchant of a line. */
const appliesTo = ({ categoryCode, merchantId }: CouponTemplate, item: CouponItemLine): boolean =>
  (!categoryCode || item.categoryCode === categoryCode) &&
  (!merchantId || Number(item.merchantId) === merchantId)

/** The amount that a coupon takes off these lines, or the reason why it can't be used. */
export function evaluateCoupon(
  scope: Scope,
  held: HeldCoupon,
  items: CouponItemLine[],
): { deductCent: number; reason?: string } {
  const template = couponTemplates(scope).get(held.templateId)
  const notUsable = (reason: string) => ({ deductCent: 0, reason })
  const status = statusOf(scope, held)
  if (status === USED) return notUsable('该券已使用')
  if (status === EXPIRED) return notUsable('该券已过期')
  const fitting = items.filter((item) => appliesTo(template, item))
  const amount = fitting.reduce((sum, item) => sum + item.amountCent, 0)
  // Needed besides the threshold: with a threshold of 0, an order without any matching line would
  // otherwise pass.
  if (!fitting.length) return notUsable('没有适用的商品')
  if (amount < template.thresholdCent) return notUsable(`未满 ${template.thresholdCent / 100} 元`)
  // A rate of 9 on 10000 cents gives 1000 off. A missing rate counts as 10, which takes nothing
  // off. A cash coupon never exceeds the matching amount, so the lines can't become negative.
  const deductCent =
    template.couponType === 'DISCOUNT'
      ? Math.round(amount * (1 - (template.discountRate ?? 10) / 10))
      : Math.min(amount, template.faceCent ?? 0)
  return { deductCent }
}

/** Splits a coupon's amount over the lines, exact to the cent. Lines to which it doesn't apply get 0. */
export function shareDeduction(
  scope: Scope,
  held: HeldCoupon | undefined,
  deductCent: number,
  items: CouponItemLine[],
): number[] {
  const template = couponTemplates(scope).find(held?.templateId)
  const parts = items.map((item) => (template && appliesTo(template, item) ? item.amountCent : 0))
  // The 1 avoids dividing zero by zero when no line matches.
  const whole = parts.reduce((sum, part) => sum + part, 0) || 1
  // Rounds running totals instead of single shares, so the differences add up to the full amount.
  // For 100 cents over three equal lines the totals are 33, 67 and 100, and the shares 33, 34 and
  // 33.
  const shareUpTo = (sum: number) => Math.round((deductCent * sum) / whole)
  let sum = 0
  return parts.map((part) => {
    sum += part
    return shareUpTo(sum) - shareUpTo(sum - part)
  })
}
