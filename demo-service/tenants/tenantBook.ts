import type { TenantNotice } from '../../src/core/records/tenants'
import { DEMO_TENANT_ID, platformWide, records, type Scope } from '../core/world'

export interface Tenant {
  tenantId: number
  tenantCode: string
  tenantName: string
  expireDate: string
  locked: boolean
}

/** One table behind the operator's lists, the commerce tenants and sign-in. */
const tenants = platformWide(
  records<Tenant>(
    'tenantId',
    (scope) => [
      {
        tenantId: DEMO_TENANT_ID,
        tenantCode: 'CWYX',
        tenantName: '澄湾岩汐国家地质公园',
        expireDate: scope.day(400),
        locked: false,
      },
    ],
    '租户不存在',
  ),
)

export const tenantOf = (scope: Scope, tenantId: number) => tenants(scope).find(tenantId)

interface KeptNotice extends TenantNotice {
  time: string
  read: boolean
}

/** What the operator tells a tenant, in the tenant's scope: `tenantNotices(world.tenant(id)).add(...)`. */
export const tenantNotices = records<KeptNotice>('noticeId', () => [], '通知不存在')
