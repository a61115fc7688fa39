import type { MerchantAssessment } from '../../../src/core/records/ec/merchants'
import type { Scope } from '../../core/world'
import { linesFor, stateOf } from '../orders/orderState'
import { isSent, SHOP_STATUS, shopOrders, type ShopOrder } from '../orders/shopOrders'
import type { Merchant } from './merchantBook'
import { reviewsOf } from './merchantReviews'

const MOST_REFUNDS = 10
const MOST_COMPLAINTS = 5
const LEAST_IN_TIME = 95

const PROMISED_MS = 48 * 3600_000
const COMPLAINT_STARS = 2

/** How many per cent of them, to one decimal; nothing when there are none. */
function shareOf<T>(all: T[], test: (one: T) => boolean): number | undefined {
  return all.length ? Math.round((all.filter(test).length / all.length) * 1000) / 10 : undefined
}

/** Measures a merchant by what was bought from it and what was written about it. */
export function assess(scope: Scope, { merchantId }: Merchant): MerchantAssessment {
  const paid = shopOrders(scope).where(
    ({ payTime, lines }) => !!payTime && lines.some((line) => line.merchantId === merchantId),
  )
  const isRefunded = (order: ShopOrder) =>
    stateOf(scope, order, linesFor(order, 'read', [merchantId])).status === SHOP_STATUS.refunded
  const delays = paid
    .filter((order) => !isRefunded(order))
    .flatMap(({ lines, payTime }) =>
      lines
        .filter((line) => line.merchantId === merchantId && isSent(line))
        .map(({ parcel }) => ({ sent: !!parcel, delay: (parcel?.time ?? scope.now()) - payTime! })),
    )
  const isLate = ({ delay }: { delay: number }) => delay > PROMISED_MS
  const due = delays.filter((one) => one.sent || isLate(one))
  const refundRate = shareOf(paid, isRefunded)
  const complainRate = shareOf(reviewsOf(scope, merchantId), ({ score = 5 }) => score <= COMPLAINT_STARS)
  const deliverRate = shareOf(due, (one) => !isLate(one))

  const reasons = [
    (refundRate ?? 0) > MOST_REFUNDS && '退款偏多，请核对商品描述与质量',
    (complainRate ?? 0) > MOST_COMPLAINTS && '差评偏多，请及时回复并改进服务',
    (deliverRate ?? 100) < LEAST_IN_TIME && '有订单超过 48 小时未发货',
  ].filter((reason) => reason !== false)
  return {
    belowThreshold: reasons.length > 0,
    refundRate,
    refundRateThreshold: MOST_REFUNDS,
    complainRate,
    complainRateThreshold: MOST_COMPLAINTS,
    deliverRate,
    deliverRateThreshold: LEAST_IN_TIME,
    reasons,
  }
}
