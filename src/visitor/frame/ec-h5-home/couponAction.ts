import type { Coupon } from '@/core/records/ec/coupons'

/** The text of a coupon's button: receive it, or why that isn't possible. */
export function couponAction({ canReceive, receivedByMe, remainQty }: Coupon): string {
  if (canReceive) return '领取'
  if (!(Number(remainQty) > 0)) return '已领完'
  return Number(receivedByMe) > 0 ? '已领取' : '已达上限'
}
