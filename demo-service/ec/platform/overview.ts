/* The commerce platform across all tenants. */
import { formatDate } from '../../../src/core/lib/dates'
import type {
  EcPlanShare,
  EcPlatformOverview,
  EcTenantRank,
  EcTrendDay,
} from '../../../src/core/records/ec/platform'
import type { DeviceKindCount } from '../../../src/core/records/devices'
import { users } from '../../accounts/users'
import { passSales } from '../../annualPasses/passBook'
import { allow, type Area } from '../../core/access'
import { groupBy } from '../../core/groups'
import { whole } from '../../core/input'
import type { Scope } from '../../core/world'
import { devices } from '../../devices/deviceBook'
import { deviceView } from '../../devices/deviceView'
import { tenants, type CommerceSide, type Tenant } from '../../tenants/tenantBook'
import { shopOrders } from '../orders/shopOrders'
import { isSold, keptCent } from '../orders/shopSales'
import { isOffered, products } from '../products/productBook'
import { commerceOf, planNamed } from './commerceTenant'

type Customer = Tenant & { commerce: CommerceSide }

interface Sale {
  day: string
  cent: number
}

const customers = (scope: Scope): Customer[] =>
  tenants(scope)
    .all()
    .filter((tenant): tenant is Customer => !!tenant.commerce)

const parksOf = (scope: Scope): Scope[] =>
  customers(scope).map(({ tenantId }) => scope.world.tenant(tenantId))

const salesOf = (park: Scope): Sale[] => [
  ...shopOrders(park)
    .where(isSold)
    .map((order) => ({ day: formatDate(order.payTime!), cent: keptCent(park, order) })),
  ...passSales(park).map(({ payTime, priceCent }) => ({ day: formatDate(payTime), cent: priceCent })),
]

const yuanOf = (sales: Sale[]): number => sales.reduce((sum, { cent }) => sum + cent, 0) / 100

function overview(scope: Scope): EcPlatformOverview {
  const parks = parksOf(scope)
  const sales = parks.flatMap(salesOf)
  const today = sales.filter(({ day }) => day === scope.day())
  const active = customers(scope).filter((one) => commerceOf(scope, one, one.commerce).status === 1)
  return {
    tenantCount: customers(scope).length,
    activeTenantCount: active.length,
    totalSalesAmount: yuanOf(sales),
    todaySalesAmount: yuanOf(today),
    orderCount: sales.length,
    todayOrderCount: today.length,
    productCount: parks.flatMap((park) => products(park).where((product) => isOffered(park, product))).length,
    userCount: users(scope).where(({ roleCode }) => roleCode === 'VISITOR').length,
  }
}

function trend(scope: Scope, days: number): EcTrendDay[] {
  const sales = groupBy(parksOf(scope).flatMap(salesOf), ({ day }) => day)
  return Array.from({ length: days }, (_, at) => {
    const date = scope.day(at + 1 - days)
    const ofDay = sales.get(date) ?? []
    return { date, salesAmount: yuanOf(ofDay), orderCount: ofDay.length }
  })
}

/** Without a sale there is no rank. */
const tenantRank = (scope: Scope, limit: number): EcTenantRank[] =>
  customers(scope)
    .map(({ tenantId, name }) => ({ tenantName: name, sales: salesOf(scope.world.tenant(tenantId)) }))
    .filter(({ sales }) => sales.length)
    .map(({ tenantName, sales }) => ({ tenantName, salesAmount: yuanOf(sales), orderCount: sales.length }))
    .sort((a, b) => b.salesAmount - a.salesAmount)
    .slice(0, limit)

function packageDistribution(scope: Scope): EcPlanShare[] {
  const byPlan = groupBy(customers(scope), ({ commerce }) => commerce.planCode)
  return [...byPlan].map(([code, all]) => ({
    planName: planNamed(scope, code)?.planName ?? code,
    count: all.length,
  }))
}

function deviceMonitor(scope: Scope): DeviceKindCount[] {
  const machines = parksOf(scope).flatMap((park) =>
    devices(park)
      .all()
      .map((device) => deviceView(device, park)),
  )
  return [...groupBy(machines, ({ typeDesc }) => typeDesc)].map(([label, all]) => ({
    label,
    total: all.length,
    online: all.filter(({ online }) => online).length,
  }))
}

export const platformOverviewArea: Area = allow('PLATFORM_ADMIN', {
  'GET /api/v1/ec/platform/overview': ({ scope }) => overview(scope),
  'GET /api/v1/ec/platform/trend': ({ scope, read }) => trend(scope, read({ days: whole(1, 366) }).days),
  'GET /api/v1/ec/platform/tenant-rank': ({ scope, read }) =>
    tenantRank(scope, read({ limit: whole(1, 100) }).limit),
  'GET /api/v1/ec/platform/package-distribution': ({ scope }) => packageDistribution(scope),
  'GET /api/v1/ec/platform/device-monitor': ({ scope }) => deviceMonitor(scope),
})
