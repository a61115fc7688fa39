import type { ModuleCatalogEntry, TenantContact, TenantNotice } from '../../src/core/records/tenants'
import { hasAnyRight } from '../core/access'
import type { Caller } from '../core/call'
import { refuse } from '../core/refusal'
import { platformWide, records, type Scope } from '../core/world'
import { moduleNames, moduleOfCall, productModules } from './productModules'
import { tenantSeeds } from './tenantSeeds'

/** A stop of modules. Users can still sign in, but the calls of the stopped modules are refused. */
export interface ModuleStop {
  scope: 'ALL' | 'MODULE'
  /** The codes of the stopped modules. With the scope "ALL", all modules of the tenant. */
  modules: string[]
  reason: string
  at: string
}

/** The commerce package of a tenant, which opens its shop. */
export interface CommerceSide {
  planCode: string
  expireDate: string
  openedAt: string
  remark?: string
}

/** The terms of the tenant's contract with the operator. */
export interface ContractTerms {
  serviceItems: string[]
  contractStart: string
  contractEnd: string
  feeCent: number
  payMethod: 'online' | 'offline'
  remark: string
}

export interface Tenant {
  tenantId: number
  tenantCode: string
  name: string
  /** Its original name, which stays a part of its database names. */
  openedAs: string
  province: string
  city: string
  /** Region code and four digits: "33020001". */
  scenicIdNo: string
  address: string
  /** A code of the scenic types, or a text that the operator has typed. */
  scenicType: string
  industry: string
  businessLicense: string
  contacts: TenantContact[]
  createdOn: string
  /** The last day of its term. */
  expireDate: string
  /** Whether its users are signed out and can't sign in. */
  locked: boolean
  lockedAt?: string
  lockReason?: string
  stop: ModuleStop | null
  /** The codes of the modules that it subscribes to. */
  modules: string[]
  commerce: CommerceSide | null
  terms: ContractTerms
  /** The user id of its super-administrator; null until one is assigned. */
  adminId: number | null
}

/** All tenants, in one table for the operator's lists, the commerce console and sign-in. */
export const tenants = platformWide(records<Tenant>('tenantId', tenantSeeds, '租户不存在'))

export const tenantOf = (scope: Scope, tenantId: number) => tenants(scope).find(tenantId)

/** Notices of the operator, stored in the tenant's scope, with the users who have read them. */
export const tenantNotices = records<TenantNotice & { readBy: number[] }>('noticeId')

function notifyTenant(scope: Scope, { tenantId }: Tenant, title: string, content: string): void {
  tenantNotices(scope.world.tenant(tenantId)).add({ title, content, readBy: [] })
}

/** Locks a tenant. Its users are signed out with their next request. */
export function lockTenant(scope: Scope, tenant: Tenant, lockReason: string): void {
  Object.assign(tenant, { locked: true, lockedAt: scope.time(), lockReason })
}

/** Stops modules of a tenant. A new stop replaces the previous one. */
export function stopModules(scope: Scope, tenant: Tenant, request: Omit<ModuleStop, 'at'>): ModuleStop {
  const modules = request.scope === 'ALL' ? tenant.modules : request.modules
  const unknown = modules.filter((code) => !tenant.modules.includes(code))
  if (unknown.length) refuse('只能停用该景区已订阅的产品')
  const reason = request.reason || '欠费'
  tenant.stop = { ...request, modules: [...modules], reason, at: scope.time() }
  const what = request.scope === 'ALL' ? '所有功能' : `「${moduleNames(modules).join('、')}」`
  notifyTenant(
    scope,
    tenant,
    '系统停止使用',
    `因${reason}，${what}停止使用。数据完整保留，如需恢复请联系平台运营。`,
  )
  return tenant.stop
}

export function resumeModules(scope: Scope, tenant: Tenant): void {
  if (!tenant.stop) return
  tenant.stop = null
  notifyTenant(scope, tenant, '系统恢复使用', '全部产品已恢复使用，可继续正常营业。')
}

/** Roles that see why modules were stopped. All others, and wall displays, only see that the service is paused. */
export const OFFICE_ROLES = ['SCENIC_ADMIN', 'FINANCE'] as const

/** Why a tenant can't use a call at the moment, worded for the caller. Undefined when it can. */
export function whyClosed(scope: Scope, path: string, caller: Caller | null): string | undefined {
  const stop = tenantOf(scope, scope.tenantId)?.stop
  const called = stop && moduleOfCall(path)
  if (!called || !stop.modules.includes(called.code)) return undefined
  const maySeeReason = caller && hasAnyRight(caller, OFFICE_ROLES) && called.code !== 'cockpit'
  return maySeeReason
    ? `「${called.name}」已停止使用（${stop.reason}），数据完整保留，请联系平台运营恢复`
    : '暂停服务，请联系景区'
}

/** All modules of the catalogue, and whether a tenant has them. */
export const moduleCatalogOf = (tenant?: Tenant): ModuleCatalogEntry[] =>
  productModules.map(({ code, name, unitPriceCent }) => ({
    moduleCode: code,
    moduleName: name,
    unitPriceCent,
    subscribed: !!tenant?.modules.includes(code),
  }))
