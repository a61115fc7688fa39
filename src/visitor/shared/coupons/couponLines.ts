import { centsOf, type Yuan } from '@/core/lib/money'
import type { Id } from '@/core/records/common'
import type { CouponItemLine } from '@/core/records/ec/coupons'

/** The coupon of an order, with its deduction. */
export interface ChosenCoupon {
  id: Id
  deductYuan: Yuan
}

interface CouponProduct {
  productName?: string
  merchantId?: Id | null
  categoryCode?: string | null
}

/** An order line in the format that the coupon service checks. */
export const couponLineOf = (
  { productName, merchantId, categoryCode }: CouponProduct,
  priceYuan: Yuan,
  quantity: number,
): CouponItemLine => ({
  merchantId: merchantId ?? null,
  categoryCode: categoryCode ?? null,
  productName: productName ?? '',
  amountCent: centsOf(Number(priceYuan) || 0) * quantity,
})

/** The sum to pay in yuan; at least 0. */
export function payableYuan(lines: CouponItemLine[], coupon: ChosenCoupon | undefined): number {
  const cents = lines.reduce((sum, line) => sum + line.amountCent, 0)
  return Math.max(0, cents - centsOf(coupon?.deductYuan)) / 100
}
