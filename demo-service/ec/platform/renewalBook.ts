import { moveDay } from '../../../src/core/lib/calendar'
import type { RenewalCreateRequest, RenewalOrder } from '../../../src/core/records/ec/platform'
import { refuse } from '../../core/refusal'
import { platformWide, records, type Scope } from '../../core/world'
import { tenantOf, tenants } from '../../tenants/tenantBook'
import { planByCode } from './commerceTenant'

/** Simulated time until a tenant pays: short, so that the operator sees the order before and after. */
const PAYS_AFTER_MS = 20_000

interface Renewal extends RenewalOrder {
  renewalNo: string
  tenantId: number
  planCode: string
  amount: number
  durationDays: number
  createTime: string
}

function renewalOf(
  scope: Scope,
  order: Pick<Renewal, 'tenantId' | 'planCode' | 'amount' | 'durationDays' | 'payChannel'>,
  createTime: string,
  number: number,
): Renewal {
  return {
    ...order,
    renewalNo: `XF${createTime.slice(0, 10).replaceAll('-', '')}${String(number).padStart(4, '0')}`,
    tenantName: tenantOf(scope, order.tenantId)?.name,
    planName: planByCode(scope, order.planCode)?.planName,
    payStatus: 0,
    createTime,
  }
}

/** Every shop started with an order; some bought a monthly package later. */
function seeds(scope: Scope): Renewal[] {
  const shops = tenants(scope)
    .all()
    .flatMap(({ tenantId, commerce }) => (commerce ? [{ tenantId, ...commerce }] : []))
    .filter(({ openedAt }) => openedAt < scope.day()) // A shop opened today got its package with the module.
  const season = (at: number) => ({ ...shops[at % shops.length]!, planCode: 'season' })
  return [
    ...shops.map((shop) => ({ ...shop, at: `${shop.openedAt.slice(0, 10)} 10:20:00`, payStatus: 1 })),
    ...[70, 52, 38, 24, 9, 3, 0].map((daysAgo, index) => ({
      ...season(index),
      at: scope.time(-daysAgo * 86_400_000),
      payStatus: daysAgo > 5 ? 1 : 0,
    })),
  ]
    .sort((a, b) => (a.at < b.at ? -1 : 1))
    .map(({ tenantId, planCode, at, payStatus }, number) => {
      const { price = 0, durationDays = 0 } = planByCode(scope, planCode) ?? {}
      const payChannel = (['wx', 'alipay', 'unionpay', 'offline'] as const)[number % 4]
      const order = { tenantId, planCode, amount: price, durationDays, payChannel }
      return { ...renewalOf(scope, order, at, number + 1), payStatus }
    })
}

/** Seeded orders that are open stay unpaid. */
export const renewals = platformWide(records<Renewal>('renewalNo', seeds, '续费单不存在'))

/**
 * A paid renewal extends the shop's term from its end, or from today if it is over. A monthly package does not
 * replace a yearly one that is still running.
 */
function completeRenewal(scope: Scope, renewal: Renewal): void {
  renewal.payStatus = 1
  const side = tenantOf(scope, renewal.tenantId)?.commerce
  if (!side) return
  const daysOf = (planCode: string) => planByCode(scope, planCode)?.durationDays ?? 0
  const isRunning = side.expireDate >= scope.day()
  if (!isRunning || daysOf(renewal.planCode) >= daysOf(side.planCode)) side.planCode = renewal.planCode
  side.expireDate = moveDay(isRunning ? side.expireDate : scope.day(), renewal.durationDays)
}

export function orderRenewal(scope: Scope, order: RenewalCreateRequest & { tenantId: number }): void {
  if (!tenantOf(scope, order.tenantId)?.commerce) refuse('该租户尚未开通电商业务')
  if (!planByCode(scope, order.planCode)) refuse('套餐不存在')
  const number = renewals(scope).all().length + 1
  const renewal = renewals(scope).add(renewalOf(scope, order, scope.time(), number))
  scope.world.runAt(scope.now() + PAYS_AFTER_MS, () => completeRenewal(scope, renewal))
}
