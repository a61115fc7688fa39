import { centsOf, type Yuan } from '@/core/lib/money'
import type { Id } from '@/core/records/common'
import type { CouponItemLine } from '@/core/records/ec/coupons'

/** An order's coupon and what it takes off. */
export interface ChosenCoupon {
  id: Id
  deductYuan: Yuan
}

interface Priced {
  productName?: string
  merchantId?: Id | null
  categoryCode?: string | null
}

/** An order line as the coupon service judges it. */
export const couponLine = (
  { productName, merchantId, categoryCode }: Priced,
  priceYuan: Yuan,
  quantity: number,
): CouponItemLine => ({
  merchantId: merchantId ?? null,
  categoryCode: categoryCode ?? null,
  productName: productName ?? '',
  amountCent: centsOf(Number(priceYuan) || 0) * quantity,
})

/** What is left to pay in yuan, never less than nothing. */
export function payableYuan(lines: CouponItemLine[], coupon: ChosenCoupon | undefined): number {
  const cents = lines.reduce((sum, line) => sum + line.amountCent, 0)
  return Math.max(0, cents - centsOf(coupon?.deductYuan)) / 100
}
