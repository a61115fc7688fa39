/* Sales of travel agencies and external platforms. */
import { formatDate, formatDateTime } from '../../src/core/lib/dates'
import type { ReportRow } from '../../src/core/records/reports'
import { agencies, formerAgencies, remainingCreditOf, usedCreditOf } from '../agencies/agencyBook'
import type { Scope } from '../core/world'
import { orderBook, STATUS } from '../orders/orderBook'
import { channelName, isOta } from '../tickets/channels'
import { emptySums, sumSales, type Period } from './salesSums'

/**
 * A row for every agency. Those without sales are included, because the report also shows the credit; deleted ones
 * only if they had sales. Cancelled groups don't count as settled.
 */
export function agencyRows(scope: Scope, period: Period): ReportRow[] {
  const sums = sumSales(scope, period, ({ agencyId }) => agencyId)
  const lastSettled = new Map<number, number>()
  for (const { agencyId, payTime = 0, status } of orderBook(scope).orders) {
    if (!agencyId || status === STATUS.refunded) continue
    if (payTime > (lastSettled.get(agencyId) ?? 0)) lastSettled.set(agencyId, payTime)
  }
  return [...agencies(scope).all(), ...formerAgencies(scope).where(({ id }) => sums.has(id))]
    .map((agency) => {
      const { qty, refundedTickets, netCent } = sums.get(agency.id) ?? emptySums()
      const lastTime = lastSettled.get(agency.id)
      return {
        agencyName: agency.name,
        shortCode: agency.shortCode,
        qty: qty - refundedTickets,
        settleAmountCent: netCent,
        lastSettleTime: lastTime && formatDateTime(lastTime),
        creditLimitCent: agency.creditLimitCent,
        usedCreditCent: usedCreditOf(scope, agency.id),
        remainingCent: remainingCreditOf(scope, agency),
      }
    })
    .sort((a, b) => b.settleAmountCent - a.settleAmountCent)
}

/** A row for each platform and day, the latest first. */
export function otaRows(scope: Scope, period: Period): ReportRow[] {
  const sums = sumSales(scope, period, ({ channel }, time) =>
    isOta(channel) ? `${formatDate(time)} ${channel}` : '',
  )
  return [...sums]
    .filter(([key, { qty, refundQty }]) => key && qty + refundQty)
    .sort(([a], [b]) => (a < b ? 1 : -1))
    .map(([key, sum]) => {
      const [saleDate, channelCode = ''] = key.split(' ')
      const qty = sum.qty - sum.refundedTickets
      const amountCent = sum.netCent
      return { channelName: channelName(channelCode), channelCode, saleDate, qty, amountCent }
    })
}
