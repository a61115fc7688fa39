import type { Coupon, CouponFace, UserCoupon } from '@/core/records/ec/coupons'

/** "8.5折". Undefined if the coupon deducts a fixed amount, or its rate is missing. */
export function rateText({ couponType, discountRate }: CouponFace): string | undefined {
  if (couponType !== 'DISCOUNT' || !Number(discountRate)) return undefined
  return `${Math.round(Number(discountRate) * 100) / 100}折`
}

export const thresholdText = ({ thresholdCent }: CouponFace): string =>
  Number(thresholdCent) > 0 ? `满${Math.round(Number(thresholdCent) / 100)}可用` : '无门槛'

export const scopeText = ({ couponLabel, couponTypeText, categoryName }: CouponFace): string =>
  `${couponLabel || couponTypeText || '优惠券'} · ${categoryName || '通用'}`

/** End of validity of a coupon that the visitor has, to the minute. */
export const expiryText = ({ expireTime }: UserCoupon): string =>
  expireTime ? expireTime.replace('T', ' ').slice(0, 16) : '长期有效'

/** How long a coupon is valid that the visitor can still receive. */
export const offerValidity = ({ validityText, validTo }: Coupon): string =>
  validityText || (validTo ? `有效期至 ${validTo.slice(0, 10)}` : '领取后有效')
