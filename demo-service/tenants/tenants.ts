import type { PlatformBrand, TenantNotice } from '../../src/core/records/tenants'
import { allow, guests, type Area } from '../core/access'
import type { Call } from '../core/call'
import { keepFile } from '../core/files'
import { listOf, named } from '../core/kept'
import { platformWide, records, remembered, DEMO_TENANT_ID, type Scope } from '../core/world'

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

const platformBrand = platformWide(
  remembered((): PlatformBrand => ({
    name: '云端票务SaaS化平台',
    shortName: '云端票务',
    hasLogo: false,
    logoUrl: '',
  })),
)

async function uploadLogo(call: Call) {
  const { url } = await keepFile(call, ['picture'])
  return Object.assign(platformBrand(call), { hasLogo: true, logoUrl: url })
}

export const tenantArea: Area = {
  // The tenant's notices are its own staff's.
  ...allow(['SCENIC_ADMIN', 'FINANCE', 'LEADER', 'AGENCY'], {
    'GET /api/v1/tenant/notice/pending': listOf(tenantNotices, { only: ({ read }) => !read }),
    'GET /api/v1/tenant/notice/list': ({ scope, query }) =>
      tenantNotices(scope)
        .all()
        .reverse()
        .slice(0, Number(query.limit) || 10),
    'POST /api/v1/tenant/notice/{noticeId}/read': (call) => void (named(tenantNotices, call).read = true),
    'POST /api/v1/tenant/notice/read-all': ({ scope }) => {
      for (const notice of tenantNotices(scope).all()) notice.read = true
    },
  }),
  'GET /api/v1/platform/brand': guests(platformBrand),
  ...allow('PLATFORM_ADMIN', {
    'POST /api/v1/platform/logo': uploadLogo,
    'POST /api/v1/platform/logo/reset': (call) =>
      void Object.assign(platformBrand(call), { hasLogo: false, logoUrl: '' }),
  }),
}
