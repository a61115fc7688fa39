import { apiPath, http } from '@/core/http'
import { formOf } from '@/core/http/form'
import type { AccountWrite } from '@/core/records/accounts'
import type {
  CentreAccountList,
  CloudDicts,
  EdgeNode,
  LoginRecord,
  PlatformDashboard,
  PlatformParam,
  PlatformVersionInfo,
  UpgradeIssueResult,
  UpgradeRecord,
  UpgradeRequest,
  UpgradeTenantRow,
  VersionLogEntry,
} from '@/core/records/cloud'
import type { Id } from '@/core/records/common'
import type {
  ContractRecord,
  ContractSummary,
  ContractUploadReply,
  ContractWrite,
} from '@/core/records/contracts'
import type { GlobalComfortSummary, GlobalComfortTrendDay } from '@/core/records/ec/comfort'
import type { TripGlobalSummary, TripTrendDay } from '@/core/records/ec/trips'
import type {
  AdminAssignRequest,
  AdminAssignResult,
  OnboardedTenant,
  OnboardRequest,
  OnboardResult,
  TenantDbArchive,
} from '@/core/records/tenants'

export const cloudAdminApi = {
  list: () => http.get<CentreAccountList | null>('/api/v1/cloud/admin/list'),
  create: (body: AccountWrite) => http.post<unknown>('/api/v1/cloud/admin/create', body),
  update: (body: AccountWrite) => http.put<unknown>('/api/v1/cloud/admin/update', body),
  setStatus: (userId: Id, status: number) =>
    http.put<unknown>('/api/v1/cloud/admin/status', { userId, status }),
}

export const cloudCenterApi = {
  dicts: () => http.get<CloudDicts | null>('/api/v1/cloud/dicts'),
  dashboard: (months: number) =>
    http.get<PlatformDashboard | null>('/api/v1/cloud/center/dashboard', { months }),
  onboardList: (keyword?: string) =>
    http.list<OnboardedTenant>('/api/v1/cloud/tenant/onboard-list', { keyword }),
  onboard: (body: OnboardRequest) => http.post<OnboardResult | null>('/api/v1/cloud/tenant/onboard', body),
  updateOnboard: (tenantId: Id, body: OnboardRequest) =>
    http.put<unknown>(apiPath`/api/v1/cloud/tenant/onboard/${tenantId}`, body),
  assignAdmin: (tenantId: Id, body: AdminAssignRequest = {}) =>
    http.post<AdminAssignResult | null>(apiPath`/api/v1/cloud/tenant/${tenantId}/admin-account`, body),
  tenantDb: (tenantId: Id) => http.get<TenantDbArchive | null>(apiPath`/api/v1/cloud/tenant/${tenantId}/db`),
  tenantDbExport: (tenantId: Id) =>
    http.get<{ csv?: string } | null>(apiPath`/api/v1/cloud/tenant/${tenantId}/db/export`),
  upgradeList: (keyword?: string, system?: string) =>
    http.list<UpgradeTenantRow>('/api/v1/cloud/upgrade/list', { keyword, system: system || undefined }),
  issueUpgrade: (body: UpgradeRequest) =>
    http.post<UpgradeIssueResult | null>('/api/v1/cloud/upgrade/issue', body),
  upgradeHistory: () => http.list<UpgradeRecord>('/api/v1/cloud/upgrade/history'),
  versionCurrent: () => http.get<Partial<PlatformVersionInfo> | null>('/api/v1/cloud/version/current'),
  versionLogs: (keyword?: string, target?: string) =>
    http.list<VersionLogEntry>('/api/v1/cloud/version/logs', { keyword, target: target || undefined }),
  publishVersion: (body: object) => http.post<unknown>('/api/v1/cloud/version/publish', body),
  contractSummary: () => http.get<ContractSummary | null>('/api/v1/cloud/contract/summary'),
  contractList: (keyword?: string, tenantId?: Id) =>
    http.list<ContractRecord>('/api/v1/cloud/contract/list', { keyword, tenantId: tenantId || undefined }),
  contractDetail: (contractId: Id) => http.get<unknown>(apiPath`/api/v1/cloud/contract/${contractId}`),
  contractUpload: (file: File, tenantId?: Id) =>
    http.post<ContractUploadReply | null>('/api/v1/cloud/contract/upload', formOf({ file, tenantId }), {
      timeout: 60_000,
    }),
  contractCreate: (body: ContractWrite) => http.post<unknown>('/api/v1/cloud/contract/create', body),
  contractUpdate: (body: ContractWrite) => http.put<unknown>('/api/v1/cloud/contract/update', body),
  contractRemove: (contractId: Id) => http.del<unknown>(apiPath`/api/v1/cloud/contract/${contractId}`),
  loginSessions: (keyword: string, limit: number) =>
    http.list<LoginRecord>('/api/v1/cloud/admin/login-sessions', { keyword, limit }),
  platformConfigList: (group?: string) =>
    http.list<PlatformParam>('/api/v1/cloud/config/list', { group: group || undefined }),
  platformConfigUpdate: (body: { configKey: string; configValue: string }) =>
    http.put<unknown>('/api/v1/cloud/config/update', body),
  platformConfigReset: (configKey: string) =>
    http.post<unknown>(apiPath`/api/v1/cloud/config/${configKey}/reset`, {}),
}

export const cloudInsightApi = {
  comfortGlobal: (days = 30) =>
    http.get<GlobalComfortSummary | null>('/api/v1/cloud/comfort/global', { days }),
  comfortTrend: (days = 30) => http.list<GlobalComfortTrendDay>('/api/v1/cloud/comfort/trend', { days }),
  comfortTenants: () => http.get<unknown>('/api/v1/cloud/comfort/tenants'),
  tripGlobal: () => http.get<TripGlobalSummary | null>('/api/v1/cloud/trip/global'),
  tripTrend: (days = 15) => http.list<TripTrendDay>('/api/v1/cloud/trip/trend', { days }),
  tripTenants: () => http.get<unknown>('/api/v1/cloud/trip/tenants'),
}

export const edgeNodeApi = {
  nodes: () => http.list<EdgeNode>('/api/v1/cloud/edge/nodes'),
}
