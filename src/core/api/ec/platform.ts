/*
 * Sends the requests for managing tenants, their package plans and renewals, and the figures of
 * the whole platform. `ecTenantApi` and `ecPackageApi` both read and write; `ecPlatformApi` has no
 * call that sends a body.
 */
import { apiPath, ecHttp } from '@/core/http'
import type { Id } from '@/core/records/common'
import type { DeviceCountsReply } from '@/core/records/devices'
import type {
  EcPlanShare,
  EcPlatformOverview,
  EcTenantDetail,
  EcTenantRank,
  EcTrendDay,
  EcTenantUpdate,
  EcTenant,
  PackagePlan,
  PackagePlanWrite,
  RenewalBillingSummary,
  RenewalCreateRequest,
  RenewalOrder,
  RenewalQuery,
  TenantLifecycleEvent,
} from '@/core/records/ec/platform'

export const ecTenantApi = {
  create: (body: object) => ecHttp.post<unknown>('/api/v1/ec/tenant/create', body),
  list: ecHttp.pageOf<EcTenant>('/api/v1/ec/tenant/list'),
  // The path names no tenant, so the body has to say which one is meant.
  update: (body: EcTenantUpdate) => ecHttp.put<unknown>('/api/v1/ec/tenant/update', body),
  // Both values travel in `params` and the body is `undefined`, unlike `update`, which sends a
  // body to a similar path.
  status: (tenantId: Id, status: number) =>
    ecHttp.put<unknown>('/api/v1/ec/tenant/status', undefined, { params: { tenantId, status } }),
  // Takes no `tenantId`, unlike `detail` and `lifecycle`, so the server has to work out whose
  // settings are meant.
  config: () => ecHttp.get<unknown>('/api/v1/ec/tenant/config'),
  updateConfig: (body: object) => ecHttp.put<unknown>('/api/v1/ec/tenant/config', body),
  lifecycle: (tenantId: Id) => ecHttp.list<TenantLifecycleEvent>('/api/v1/ec/tenant/lifecycle', { tenantId }),
  // Locking and unlocking are two paths, not one status value. The body is a plain `object` in
  // both, so the compiler does not check its fields.
  lock: (tenantId: Id, body: object) =>
    ecHttp.post<unknown>(apiPath`/api/v1/ec/tenant/${tenantId}/lock`, body),
  unlock: (tenantId: Id, body: object) =>
    ecHttp.post<unknown>(apiPath`/api/v1/ec/tenant/${tenantId}/unlock`, body),
  detail: (tenantId: Id) => ecHttp.get<EcTenantDetail | null>(apiPath`/api/v1/ec/tenant/${tenantId}`),
}

export const ecPackageApi = {
  plans: () => ecHttp.list<PackagePlan>('/api/v1/ec/package/plan/list'),
  createPlan: (body: PackagePlanWrite) => ecHttp.post<unknown>('/api/v1/ec/package/plan/create', body),
  updatePlan: (planId: Id, body: PackagePlanWrite) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/package/plan/${planId}`, body),
  createRenewalOrder: (body: RenewalCreateRequest) =>
    ecHttp.post<unknown>('/api/v1/ec/package/renewal/create-order', body),
  renewalCallback: (body: object) => ecHttp.post<unknown>('/api/v1/ec/package/renewal/callback', body),
  renewals: ecHttp.pageOf<RenewalOrder, RenewalQuery>('/api/v1/ec/package/renewal/list'),
  // `month` is a plain string and goes out as given, so the caller is responsible for its format.
  // The reply may be null.
  billingSummary: (month: string) =>
    ecHttp.get<RenewalBillingSummary | null>('/api/v1/ec/package/billing/summary', { month }),
}

export const ecPlatformApi = {
  overview: () => ecHttp.get<EcPlatformOverview | null>('/api/v1/ec/platform/overview'),
  // There is no default for `limit`, nor for `days` in `trend`; `trend(7)` sends `{ days: 7 }`.
  tenantRank: (limit: number) => ecHttp.list<EcTenantRank>('/api/v1/ec/platform/tenant-rank', { limit }),
  trend: (days: number) => ecHttp.list<EcTrendDay>('/api/v1/ec/platform/trend', { days }),
  packageDistribution: () => ecHttp.list<EcPlanShare>('/api/v1/ec/platform/package-distribution'),
  deviceMonitor: () => ecHttp.get<DeviceCountsReply>('/api/v1/ec/platform/device-monitor'),
}
