/*
 * Holds the platform operator's calls: creating tenants, locking or suspending them, recharging,
 * and subscribing them to modules. Two smaller groups handle the notices sent to tenants and the
 * platform's brand. Calls about one tenant or notice put its id in the path, where `apiPath`
 * rejects an empty one before a request is sent.
 */
import { apiPath, http } from '@/core/http'
import { formOf } from '@/core/http/form'
import type { Id } from '@/core/records/common'
import type {
  ModuleCatalogEntry,
  ModuleSubscribeRequest,
  NextTenantCode,
  PlatformBrand,
  SettlementStatements,
  SuspendReply,
  TenantCreateRequest,
  TenantNotice,
  TenantQuery,
  TenantRechargeRequest,
  TenantRecord,
  TenantSuspendRequest,
} from '@/core/records/tenants'

export const tenantApi = {
  tenants: http.listOf<TenantRecord, TenantQuery>('/api/v1/tenant/list'),
  createTenant: (body: TenantCreateRequest) => http.post<unknown>('/api/v1/tenant/create', body),
  lockTenant: (tenantId: Id, remark: string) =>
    http.post<unknown>(apiPath`/api/v1/tenant/${tenantId}/lock`, { remark }),
  unlockTenant: (tenantId: Id, remark: string) =>
    http.post<unknown>(apiPath`/api/v1/tenant/${tenantId}/unlock`, { remark }),
  // Suspending is separate from locking: it has its own path, takes a request object instead of a
  // remark, and is undone by `resumeTenant`, not `unlockTenant`.
  suspendTenant: (tenantId: Id, body: TenantSuspendRequest) =>
    http.post<SuspendReply | null>(apiPath`/api/v1/tenant/${tenantId}/suspend`, body),
  // Sent without a body. The reply can be null or have no `tip`, so a screen needs its own text
  // for success.
  resumeTenant: (tenantId: Id) =>
    http.post<{ tip?: string } | null>(apiPath`/api/v1/tenant/${tenantId}/resume`),
  recharge: (tenantId: Id, body: TenantRechargeRequest) =>
    http.post<unknown>(apiPath`/api/v1/tenant/${tenantId}/recharge`, body),
  moduleCatalog: (tenantId?: Id) => http.list<ModuleCatalogEntry>('/api/v1/module/catalog', { tenantId }),
  subscribe: (body: ModuleSubscribeRequest) => http.post<unknown>('/api/v1/module/subscribe', body),
  // Tenant and period are both optional, and so is the whole query.
  settleStatement: (query?: { tenantId?: Id; period?: string }) =>
    http.get<SettlementStatements | null>('/api/v1/billing/settleStatement', query),
  // The reply is typed `unknown`, so the caller must check its shape before reading fields. The
  // same holds for `tenantCodeExists`, whose result is not a plain boolean here.
  opsDashboard: () => http.get<unknown>('/api/v1/ops/dashboard'),
  // Both the province and the park's name are required to get a code.
  nextTenantCode: (query: { province: string; scenicName: string }) =>
    http.get<NextTenantCode>('/api/v1/tenant/next-code', query),
  tenantCodeExists: (tenantCode: string) => http.get<unknown>('/api/v1/tenant/code-exists', { tenantCode }),
  platformInfo: () => http.get<unknown>('/api/v1/cloud/platform/info'),
}

export const tenantNoticeApi = {
  pending: () => http.list<TenantNotice>('/api/v1/tenant/notice/pending'),
  // The default of 10 applies when `limit` is left out or undefined; 0 is passed on as it is.
  list: (limit = 10) => http.get<unknown>('/api/v1/tenant/notice/list', { limit }),
  markRead: (noticeId: Id) => http.post<unknown>(apiPath`/api/v1/tenant/notice/${noticeId}/read`),
  markAllRead: () => http.post<unknown>('/api/v1/tenant/notice/read-all'),
}

export const platformBrandApi = {
  // Can be null, so callers need a brand of their own to show.
  publicInfo: () => http.get<PlatformBrand | null>('/api/v1/platform/brand'),
  // `formOf` puts the picture in the form field named `file`. The reply has the same type as that
  // of `publicInfo`, so it can replace the brand on screen without another request.
  upload: (file: File) => http.post<PlatformBrand | null>('/api/v1/platform/logo', formOf({ file })),
  reset: () => http.post<unknown>('/api/v1/platform/logo/reset'),
}
