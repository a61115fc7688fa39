/* Figures of the commerce platform, over all tenants. */
import { formatDate } from '../../../src/core/lib/dates'
import type {
  EcPlanShare,
  EcPlatformOverview,
  EcTenantRank,
  EcTrendDay,
} from '../../../src/core/records/ec/platform'
import type { DeviceKindCount } from '../../../src/core/records/devices'
import { users } from '../../accounts/users'
import { passSales } from '../../annualPasses/passSales'
import { allow, type Area } from '../../core/access'
import { groupBy } from '../../core/groups'
import { integer } from '../../core/input'
import type { Scope } from '../../core/world'
import { deviceViews } from '../../devices/deviceView'
import { orderBook, type Order } from '../../orders/orderBook'
import { tenants, type CommerceSide, type Tenant } from '../../tenants/tenantBook'
import { shopOrders, ticketNumbersOf } from '../orders/shopOrders'
import { isOffered, products } from '../products/productBook'
import { NO_TAKINGS, takingsByDay } from '../tickets/takings'
import { commerceOf, planByCode } from './commerceTenant'

/**
 * A tenant whose commerce module is known to be there, so code that takes a Customer can read
 * `commerce` without a check.
 */
type Customer = Tenant & { commerce: CommerceSide }

/**
 * What one park took on one day. `cent` holds whole cents and may be negative on a day with more
 * refunds than sales.
 */
interface DaySales {
  day: string
  cent: number
  orders: number
}

/**
 * The type predicate turns the filter into a narrowing to Customer. Tenants that are locked or
 * whose package has ended stay in the list, because only the presence of the module is tested.
 */
const customers = (scope: Scope): Customer[] =>
  tenants(scope)
    .all()
    .filter((tenant): tenant is Customer => !!tenant.commerce)

/**
 * Orders, products and devices are read in the scope of one tenant, so each figure below is
 * collected park by park and then merged.
 */
const parksOf = (scope: Scope): Scope[] =>
  customers(scope).map(({ tenantId }) => scope.world.tenant(tenantId))

/**
 * Tells whether a ticket order was sold by the shop. If the ticket window has exchanged it, the old and the new order
 * both count as sold by the shop.
 */
function isFromShop(park: Scope): (order: Order) => boolean {
  // Starts with the ticket orders that the lines of shop orders name. The loop below adds those
  // that were exchanged for one of them.
  const numbers = new Set(
    shopOrders(park)
      .all()
      .flatMap(({ lines }) => ticketNumbersOf(lines)),
  )
  // From the newest to the oldest, because a ticket may have been exchanged several times.
  for (const { orderNo, exchangedFor } of [...orderBook(park).orders].reverse()) {
    // Example: A was exchanged for B, and B for C, and the shop's line names C. Going backwards, B
    // is added because C is in the set, then A because B is. Going forwards, A would be tested
    // before B was in the set and would be missed.
    if (exchangedFor && numbers.has(exchangedFor)) numbers.add(orderNo)
  }
  // The set is built once for the park, so testing an order costs one lookup.
  return ({ orderNo, source }) => source === 'shop' || numbers.has(orderNo)
}

/** Sales of the visitor app by day. A refund lowers the amount of its own day, but not the number of orders. */
function salesOf(park: Scope): DaySales[] {
  // No limit in time: callers pick their days from the result.
  const always = { start: 0, end: Infinity }
  const takings = takingsByDay(park, always, isFromShop(park))
  const paid = [...shopOrders(park).all(), ...passSales(park).map(({ order }) => order)]
  // Only `payTime` is tested, so an order that was refunded later still counts on the day it was
  // paid.
  const orders = groupBy(
    paid.filter(({ payTime }) => payTime),
    ({ payTime }) => formatDate(payTime!),
  )
  // The union of both key sets is needed: a day with only a refund has takings but no paid order.
  // The days come in no particular order, and a day with neither is absent.
  return [...new Set([...takings.keys(), ...orders.keys()])].map((day) => {
    const { ticketCent, ecCent } = takings.get(day) ?? NO_TAKINGS
    return { day, cent: ticketCent + ecCent, orders: orders.get(day)?.length ?? 0 }
  })
}

/** Totals, with the field names of the responses. */
const sumOf = (sales: DaySales[]) => ({
  salesAmount: sales.reduce((sum, { cent }) => sum + cent, 0) / 100,
  orderCount: sales.reduce((sum, { orders }) => sum + orders, 0),
})

/**
 * Flattens the day rows of all parks into one list, in which a day can occur once for each park.
 * The totals sum the whole list, and today's figures only the rows of the current day.
 */
function overview(scope: Scope): EcPlatformOverview {
  const parks = parksOf(scope)
  const sales = parks.flatMap(salesOf)
  const total = sumOf(sales)
  const today = sumOf(sales.filter(({ day }) => day === scope.day()))
  // Status 1 means neither locked nor ended. A package with 0 days left still counts as active,
  // since only a negative number ends it.
  const active = customers(scope).filter((one) => commerceOf(scope, one, one.commerce).status === 1)
  return {
    tenantCount: customers(scope).length,
    activeTenantCount: active.length,
    totalSalesAmount: total.salesAmount,
    todaySalesAmount: today.salesAmount,
    orderCount: total.orderCount,
    todayOrderCount: today.orderCount,
    productCount: parks.flatMap((park) => products(park).where((product) => isOffered(park, product))).length,
    userCount: users(scope).where(({ roleCode }) => roleCode === 'VISITOR').length,
  }
}

/**
 * Sums the parks by day, from the oldest day to today. With `days` 7, index 0 gives day -6 and
 * index 6 gives day 0, which is today. Days without sales appear with zeros, so the result has
 * exactly `days` entries.
 */
function trend(scope: Scope, days: number): EcTrendDay[] {
  const sales = groupBy(parksOf(scope).flatMap(salesOf), ({ day }) => day)
  return Array.from({ length: days }, (_, index) => {
    const date = scope.day(index + 1 - days)
    return { date, ...sumOf(sales.get(date) ?? []) }
  })
}

/** Tenants without a sale are left out. */
const tenantRank = (scope: Scope, limit: number): EcTenantRank[] =>
  customers(scope)
    .map(({ tenantId, name }) => ({ tenantName: name, sales: salesOf(scope.world.tenant(tenantId)) }))
    .filter(({ sales }) => sales.length)
    .map(({ tenantName, sales }) => ({ tenantName, ...sumOf(sales) }))
    .sort((a, b) => b.salesAmount - a.salesAmount)
    .slice(0, limit)

/**
 * Counts tenants by the plan code in their module, so a plan that no tenant has does not appear.
 * If no plan has the code, the code itself serves as the name.
 */
function packageDistribution(scope: Scope): EcPlanShare[] {
  const byPlan = groupBy(customers(scope), ({ commerce }) => commerce.planCode)
  return [...byPlan].map(([code, all]) => ({
    planName: planByCode(scope, code)?.planName ?? code,
    count: all.length,
  }))
}

/**
 * Groups by the displayed type, so devices of different parks with the same label share one row.
 */
function deviceMonitor(scope: Scope): DeviceKindCount[] {
  return [...groupBy(parksOf(scope).flatMap(deviceViews), ({ typeDesc }) => typeDesc)].map(
    ([label, all]) => ({
      label,
      total: all.length,
      online: all.filter(({ online }) => online).length,
    }),
  )
}

/**
 * The readers bound `days` and `limit` before any sales are collected, which also keeps the array
 * in `trend` small.
 */
export const platformOverviewArea: Area = allow('PLATFORM_ADMIN', {
  'GET /api/v1/ec/platform/overview': ({ scope }) => overview(scope),
  'GET /api/v1/ec/platform/trend': ({ scope, read }) => trend(scope, read({ days: integer(1, 366) }).days),
  'GET /api/v1/ec/platform/tenant-rank': ({ scope, read }) =>
    tenantRank(scope, read({ limit: integer(1, 100) }).limit),
  'GET /api/v1/ec/platform/package-distribution': ({ scope }) => packageDistribution(scope),
  'GET /api/v1/ec/platform/device-monitor': ({ scope }) => deviceMonitor(scope),
})
