/*
 * Puts together the cockpit's answer: an entry for each module in the tenant's catalog, with sales
 * figures added to the one whose code is 'ticket'. The totals and the daily trend are summed
 * separately but over the same period, so they agree with each other.
 */
import { yuanOf } from '../../src/core/lib/money'
import type { CockpitModule, CockpitSummary, ReportPeriod } from '../../src/core/records/reports'
import { daysBetween } from '../core/days'
import type { Scope } from '../core/world'
import { moduleCatalogOf, tenantOf } from '../tenants/tenantBook'
import { byDay, daysFrom, emptySums, sumSales, totalSales } from './salesSums'

/** The cockpit's figures for each product module. Only the ticket module has any. */
export function cockpitFigures(scope: Scope, { from, to }: ReportPeriod): CockpitSummary {
  // For other modules the spread receives `false` and adds nothing, so their `summary` and `trend`
  // are absent, not zero.
  const modules = moduleCatalogOf(tenantOf(scope, scope.tenantId)).map(
    ({ moduleCode, moduleName, subscribed }): CockpitModule => ({
      module: moduleCode,
      name: moduleName,
      enabled: subscribed,
      ...(moduleCode === 'ticket' && ticketSales(scope, { from, to })),
    }),
  )
  return { modules, rangeFrom: from, rangeTo: to }
}

function ticketSales(scope: Scope, { from, to }: ReportPeriod): Pick<CockpitModule, 'summary' | 'trend'> {
  const period = daysFrom(from, to)
  const { qty, checkQty, amountCent, refundCent, netCent } = totalSales(scope, period)
  const days = sumSales(scope, period, byDay)
  return {
    summary: {
      qty,
      checkQty,
      netCent,
      amountYuan: yuanOf(amountCent),
      refundYuan: yuanOf(refundCent),
      netYuan: yuanOf(netCent),
    },
    trend: daysBetween(from, to).map((date) => {
      // A day without sales, refunds and entries has no group in the map. The zeros keep its point
      // in the trend.
      const { qty, amountCent, netCent, checkQty } = days.get(date) ?? emptySums()
      return { date, qty, amountCent, netCent, checkQty }
    }),
  }
}
