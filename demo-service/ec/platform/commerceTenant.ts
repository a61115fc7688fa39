import type { EcTenantDetail } from '../../../src/core/records/ec/platform'
import { daysUntil } from '../../core/days'
import type { Scope } from '../../core/world'
import { adminOf } from '../../tenants/tenantAdmin'
import type { CommerceSide, Tenant } from '../../tenants/tenantBook'
import { plans } from './packageBook'

/** How long a tenant's data is kept after its package has ended. */
const GRACE_DAYS = 90

const STATES = { locked: [0, '已锁定'], ended: [2, '已到期'], open: [1, '正常'] } as const

export const planByCode = (scope: Scope, planCode: string) =>
  plans(scope).where((plan) => plan.planCode === planCode)[0]

/** A new module starts with the first plan, the basic one, and ends with the tenant's own contract. */
export const firstCommerceSide = (scope: Scope, { expireDate }: Tenant): CommerceSide => ({
  planCode: plans(scope).all()[0]!.planCode,
  expireDate,
  openedAt: scope.day(),
})

/** The commerce module of a tenant, as the operator sees it. */
export function commerceOf(scope: Scope, tenant: Tenant, side: CommerceSide): EcTenantDetail {
  const left = daysUntil(scope, side.expireDate)
  const packageState = left < 0 ? 'ended' : 'open'
  const [status, statusDesc] = STATES[tenant.locked ? 'locked' : packageState]
  return {
    packageType: side.planCode,
    status,
    statusDesc,
    expireTime: `${side.expireDate} 00:00:00`,
    lockedTime: tenant.locked ? tenant.lockedAt : undefined,
    adminAccount: adminOf(scope, tenant)?.username,
    graceEndDate: scope.day(left + GRACE_DAYS),
  }
}
