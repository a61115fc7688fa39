/*
 * Turns a merchant's paid orders and reviews into three percentages, compares each with a fixed
 * limit and gives a reason for each one that fails. Nothing is stored, so the result depends on
 * the moment of the call: a parcel not yet sent can become late without any change to the order.
 */
import type { MerchantAssessment } from '../../../src/core/records/ec/merchants'
import type { Scope } from '../../core/world'
import { linesFor, stateOf } from '../orders/orderState'
import { needsShipping, EC_ORDER_STATUS_CODES, shopOrders, type ShopOrder } from '../orders/shopOrders'
import type { Merchant } from './merchantBook'
import { reviewsOf } from './merchantReviews'

const MAX_REFUND_PERCENT = 10
const MAX_COMPLAINT_PERCENT = 5
const MIN_ON_TIME_PERCENT = 95

const SHIPPING_LIMIT_MS = 48 * 3600_000
const COMPLAINT_STARS = 2

/** A percentage with one decimal; undefined for an empty list. */
function percentOf<T>(all: T[], test: (one: T) => boolean): number | undefined {
  return all.length ? Math.round((all.filter(test).length / all.length) * 1000) / 10 : undefined
}

/** Rates a merchant by its refunds, bad reviews and late parcels. */
export function assess(scope: Scope, { merchantId }: Merchant): MerchantAssessment {
  const paid = shopOrders(scope).where(
    ({ payTime, lines }) => !!payTime && lines.some((line) => line.merchantId === merchantId),
  )
  // Looks only at this merchant's lines, so a refund at another shop in the same order doesn't
  // count here.
  const isRefunded = (order: ShopOrder) =>
    stateOf(scope, order, linesFor(order, 'read', [merchantId])).status === EC_ORDER_STATUS_CODES.refunded
  const delays = paid
    .filter((order) => !isRefunded(order))
    .flatMap(({ lines, payTime }) =>
      lines
        .filter((line) => line.merchantId === merchantId && needsShipping(line))
        .map(({ parcel }) => ({ sent: !!parcel, delay: (parcel?.time ?? scope.now()) - payTime! })),
    )
  const isLate = ({ delay }: { delay: number }) => delay > SHIPPING_LIMIT_MS
  // An unsent parcel counts only once it is late. Counting it as on time before that would hide
  // real delays: with 18 parcels sent in time and 1 late the rate is 94.7, below the limit, but 5
  // fresh orders would lift it to 95.8.
  const due = delays.filter((one) => one.sent || isLate(one))
  const refundRate = percentOf(paid, isRefunded)
  const complainRate = percentOf(reviewsOf(scope, merchantId), ({ score = 5 }) => score <= COMPLAINT_STARS)
  const deliverRate = percentOf(due, (one) => !isLate(one))

  // Without data the defaults 0 and 100 give no reason, so a new shop passes. A value exactly on
  // its limit passes too: 1 refund in 10 orders is 10, while 1 in 9 is 11.1 and gets a reason.
  const reasons = [
    (refundRate ?? 0) > MAX_REFUND_PERCENT && '退款偏多，请核对商品描述与质量',
    (complainRate ?? 0) > MAX_COMPLAINT_PERCENT && '差评偏多，请及时回复并改进服务',
    (deliverRate ?? 100) < MIN_ON_TIME_PERCENT && '有订单超过 48 小时未发货',
  ].filter((reason) => reason !== false)
  return {
    belowThreshold: reasons.length > 0,
    refundRate,
    refundRateThreshold: MAX_REFUND_PERCENT,
    complainRate,
    complainRateThreshold: MAX_COMPLAINT_PERCENT,
    deliverRate,
    deliverRateThreshold: MIN_ON_TIME_PERCENT,
    reasons,
  }
}
