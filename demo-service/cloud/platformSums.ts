/*
 * Computes the operator's dashboard from scratch on each call. One pass over the tenants feeds
 * several name-to-amount sums: tenants by opening month and scenic type, ticket and shop money by
 * month and type, and shop money by product. Totals, trends and pies are then read from those
 * sums, so they must be filled before the result is put together. Device counts come from one flat
 * list of the machines of all tenants.
 */
import { monthOf, moveMonth } from '../../src/core/lib/calendar'
import { formatDate } from '../../src/core/lib/dates'
import type { MonthPoint, PlatformDashboard } from '../../src/core/records/cloud'
import { users } from '../accounts/users'
import type { Scope } from '../core/world'
import { DEVICE_KINDS } from '../devices/deviceKinds'
import { deviceViews } from '../devices/deviceView'
import { otherSales } from '../ec/orders/shopSales'
import { sumSales } from '../reports/salesSums'
import { statements } from '../tenants/statementBook'
import { tenants, type Tenant } from '../tenants/tenantBook'
import { scenicTypeName } from '../tenants/tenantView'

const MONTHS = 12

/** Adds up amounts by name. */
class Sums {
  private readonly amounts = new Map<string, number>()

  /**
   * Relies on `of` giving 0 for a new name, so the first amount needs no special case.
   */
  add(name: string, amount: number): void {
    this.amounts.set(name, this.of(name) + amount)
  }

  of = (name: string): number => this.amounts.get(name) ?? 0

  total = (): number => [...this.amounts.values()].reduce((sum, amount) => sum + amount, 0)

  /** The largest first. */
  list = () => [...this.amounts].map(([name, value]) => ({ name, value })).sort((a, b) => b.value - a.value)
}

const NAMED_PRODUCTS = 7

/** The best-selling products by name, and all others together. */
function productShares(sums: Sums): Array<{ name: string; value: number }> {
  const all = sums.list()
  // With nine products, the first seven keep their names and the last two are added up here. With
  // seven or fewer the slice is empty and the sum is 0.
  const others = all.slice(NAMED_PRODUCTS).reduce((sum, { value }) => sum + value, 0)
  // A rest of 0 adds no entry, so the chart gets no empty slice.
  return [...all.slice(0, NAMED_PRODUCTS), ...(others ? [{ name: '其他', value: others }] : [])]
}

const monthAt = (time: number) => monthOf(formatDate(time))

/** The operator's dashboard: sales, fees and devices of all tenants. */
export function platformSums(scope: Scope): PlatformDashboard {
  const customers = tenants(scope).all()
  const opened = new Sums()
  const types = new Sums()
  const products = new Sums()
  const tickets = { months: new Sums(), types: new Sums() }
  const shop = { months: new Sums(), types: new Sums() }

  // Adds one tenant to the shared sums, so it must run exactly once per tenant. The type is added
  // even without sales, which is why such a type still appears in the comparison, with 0 for both
  // amounts.
  function count(tenant: Tenant): void {
    const park = scope.world.tenant(tenant.tenantId)
    const type = scenicTypeName(tenant)
    opened.add(monthOf(tenant.createdOn), 1)
    types.add(type, 1)
    // No limit in time: the revenue totals cover all months, while the trends pick out only the
    // last twelve.
    const allTime = { start: 0, end: Infinity }
    for (const [month, { netCent }] of sumSales(park, allTime, (_order, time) => monthAt(time))) {
      tickets.months.add(month, netCent)
      tickets.types.add(type, netCent)
    }
    for (const { productName, time, cent } of otherSales(park)) {
      shop.months.add(monthAt(time), cent)
      shop.types.add(type, cent)
      products.add(productName, cent)
    }
  }
  customers.forEach(count)

  const thisMonth = monthOf(scope.day())
  // The offsets run from -11 to 0, so the current month comes last. Months without an amount
  // appear with 0 instead of leaving a gap.
  const trendOf = (sums: Sums): MonthPoint[] =>
    Array.from({ length: MONTHS }, (_, index) => moveMonth(thisMonth, index + 1 - MONTHS)).map((name) => ({
      name,
      value: sums.of(name),
    }))
  const machines = customers.flatMap(({ tenantId }) => deviceViews(scope.world.tenant(tenantId)))
  // Serves both the overall count and the count per device kind. A machine whose type belongs to
  // no kind is counted only in the overall one.
  const countsOf = (some: typeof machines) => ({
    online: some.filter(({ online }) => online).length,
    total: some.length,
  })
  const all = countsOf(machines)

  return {
    userCount: customers.length,
    userAccountCount: users(scope).all().length,
    ticketRevenueCent: tickets.months.total(),
    ecRevenueCent: shop.months.total(),
    serviceFeeCent: statements(scope)
      .where(({ status }) => status === 1)
      .reduce((sum, { amountCent = 0 }) => sum + amountCent, 0),
    deviceOnline: all.online,
    deviceTotal: all.total,
    newUserTrend: trendOf(opened),
    ticketRevenueTrend: trendOf(tickets.months),
    ecRevenueTrend: trendOf(shop.months),
    scenicTypePie: types.list(),
    scenicTypeCompare: types
      .list()
      .map(({ name }) => ({ name, ticketCent: tickets.types.of(name), ecCent: shop.types.of(name) })),
    ecProductPie: productShares(products),
    deviceTypePie: Object.values(DEVICE_KINDS).map(({ name, types: kinds }) => ({
      name,
      ...countsOf(machines.filter(({ type }) => kinds.includes(type))),
    })),
  }
}
