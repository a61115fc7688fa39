import { moveDay } from '../../../src/core/lib/calendar'
import type { RenewalCreateRequest, RenewalOrder } from '../../../src/core/records/ec/platform'
import { refuse } from '../../core/refusal'
import { platformWide, records, type Scope } from '../../core/world'
import { tenantOf, tenants } from '../../tenants/tenantBook'
import { planNamed } from './commerceTenant'

/** How long a customer takes to pay: short, so that the operator sees an order before and after. */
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
    planName: planNamed(scope, order.planCode)?.planName,
    payStatus: 0,
    createTime,
  }
}

/** Every shop was opened with an order; some have bought a season's month since. */
function seeds(scope: Scope): Renewal[] {
  const shops = tenants(scope)
    .all()
    .flatMap(({ tenantId, commerce }) => (commerce ? [{ tenantId, ...commerce }] : []))
    .filter(({ openedAt }) => openedAt < scope.day()) // One that was opened today came with its module.
  const season = (at: number) => ({ ...shops[at % shops.length]!, planCode: 'season' })
  return [
    ...shops.map((shop) => ({ ...shop, at: `${shop.openedAt.slice(0, 10)} 10:20:00`, payStatus: 1 })),
    ...[70, 52, 38, 24, 9, 3, 0].map((daysAgo, at) => ({
      ...season(at),
      at: scope.time(-daysAgo * 86_400_000),
      payStatus: daysAgo > 5 ? 1 : 0,
    })),
  ]
    .sort((a, b) => (a.at < b.at ? -1 : 1))
    .map(({ tenantId, planCode, at, payStatus }, number) => {
      const { price = 0, durationDays = 0 } = planNamed(scope, planCode) ?? {}
      const payChannel = (['wx', 'alipay', 'unionpay', 'offline'] as const)[number % 4]
      const order = { tenantId, planCode, amount: price, durationDays, payChannel }
      return { ...renewalOf(scope, order, at, number + 1), payStatus }
    })
}

/** A seeded order that is open stays so. */
export const renewals = platformWide(records<Renewal>('renewalNo', seeds, '续费单不存在'))

/**
 * A paid renewal makes the shop's term longer, from its end or from today. A month's pack takes no running
 * yearly package away.
 */
function takePayment(scope: Scope, renewal: Renewal): void {
  renewal.payStatus = 1
  const side = tenantOf(scope, renewal.tenantId)?.commerce
  if (!side) return
  const daysOf = (planCode: string) => planNamed(scope, planCode)?.durationDays ?? 0
  const isRunning = side.expireDate >= scope.day()
  if (!isRunning || daysOf(renewal.planCode) >= daysOf(side.planCode)) side.planCode = renewal.planCode
  side.expireDate = moveDay(isRunning ? side.expireDate : scope.day(), renewal.durationDays)
}

export function orderRenewal(scope: Scope, order: RenewalCreateRequest & { tenantId: number }): void {
  if (!tenantOf(scope, order.tenantId)?.commerce) refuse('该租户尚未开通电商业务')
  if (!planNamed(scope, order.planCode)) refuse('套餐不存在')
  const number = renewals(scope).all().length + 1
  const renewal = renewals(scope).add(renewalOf(scope, order, scope.time(), number))
  scope.world.at(scope.now() + PAYS_AFTER_MS, () => takePayment(scope, renewal))
}
