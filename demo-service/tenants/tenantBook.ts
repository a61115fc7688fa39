import type { ModuleCatalogEntry, TenantContact, TenantNotice } from '../../src/core/records/tenants'
import { holds } from '../core/access'
import type { Caller } from '../core/call'
import { refuse } from '../core/refusal'
import { platformWide, records, type Scope } from '../core/world'
import { moduleNames, moduleOfCall, productModules } from './productModules'
import { tenantSeeds } from './tenantSeeds'

/** Sign-in goes on, the calls of the stopped modules don't. */
export interface UseStop {
  scope: 'ALL' | 'MODULE'
  /** The codes of the modules that are closed; all that are subscribed to, when the scope says so. */
  modules: string[]
  reason: string
  at: string
}

/** The commerce side of a tenant, once it is opened. */
export interface CommerceSide {
  planCode: string
  expireDate: string
  openedAt: string
  remark?: string
}

/** What was agreed when the customer was opened. */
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
  /** Its name when it was opened: its databases keep it. */
  openedAs: string
  province: string
  city: string
  /** Region code and four digits: "33020001". */
  scenicIdNo: string
  address: string
  /** A code of the scenic types, or a type in the operator's own words. */
  scenicType: string
  industry: string
  businessLicense: string
  contacts: TenantContact[]
  createdOn: string
  /** The last day of its term. */
  expireDate: string
  /** Nobody of this tenant can sign in, and who is signed in is signed out. */
  locked: boolean
  lockedAt?: string
  lockReason?: string
  stop: UseStop | null
  /** The codes of the modules that it subscribes to. */
  modules: string[]
  commerce: CommerceSide | null
  terms: ContractTerms
  /** The account of its super-administrator, as soon as one was assigned; `adminOf` gives it. */
  adminId: number | null
}

/** One table behind the operator's lists, the commerce tenants and sign-in. */
export const tenants = platformWide(records<Tenant>('tenantId', tenantSeeds, '租户不存在'))

export const tenantOf = (scope: Scope, tenantId: number) => tenants(scope).find(tenantId)

/** What the operator has told a tenant, in the tenant's scope, and who of it has read it. */
export const tenantNotices = records<TenantNotice & { readBy: number[] }>('noticeId')

function tellTenant(scope: Scope, { tenantId }: Tenant, title: string, content: string): void {
  tenantNotices(scope.world.tenant(tenantId)).add({ title, content, readBy: [] })
}

/** Its accounts find out with their next call. */
export function lockTenant(scope: Scope, tenant: Tenant, lockReason: string): void {
  Object.assign(tenant, { locked: true, lockedAt: scope.time(), lockReason })
}

/** Closes the modules of the newest request, and only those. */
export function stopUse(scope: Scope, tenant: Tenant, given: Omit<UseStop, 'at'>): UseStop {
  const modules = given.scope === 'ALL' ? tenant.modules : given.modules
  const unknown = modules.filter((code) => !tenant.modules.includes(code))
  if (unknown.length) refuse('只能停用该景区已订阅的产品')
  const reason = given.reason || '欠费'
  tenant.stop = { ...given, modules: [...modules], reason, at: scope.time() }
  const what = given.scope === 'ALL' ? '所有功能' : `「${moduleNames(modules).join('、')}」`
  tellTenant(
    scope,
    tenant,
    '系统停止使用',
    `因${reason}，${what}停止使用。数据完整保留，如需恢复请联系平台运营。`,
  )
  return tenant.stop
}

export function resumeUse(scope: Scope, tenant: Tenant): void {
  if (!tenant.stop) return
  tenant.stop = null
  tellTenant(scope, tenant, '系统恢复使用', '全部产品已恢复使用，可继续正常营业。')
}

/** Who learns why it was stopped: that is no business of visitors and partners, or of whoever sees the wall. */
export const OFFICE = ['SCENIC_ADMIN', 'FINANCE'] as const

/** Why a call can't be made in a tenant's name; undefined where nothing stands against it. */
export function closedFor(scope: Scope, path: string, caller: Caller | null): string | undefined {
  const stop = tenantOf(scope, scope.tenantId)?.stop
  const called = stop && moduleOfCall(path)
  if (!called || !stop.modules.includes(called.code)) return undefined
  return caller && holds(caller, OFFICE) && called.code !== 'cockpit'
    ? `「${called.name}」已停止使用（${stop.reason}），数据完整保留，请联系平台运营恢复`
    : '暂停服务，请联系景区'
}

/** Every module of the catalogue, with whether a tenant has it. */
export const moduleCatalogOf = (tenant?: Tenant): ModuleCatalogEntry[] =>
  productModules.map(({ code, name, unitPriceCent }) => ({
    moduleCode: code,
    moduleName: name,
    unitPriceCent,
    subscribed: !!tenant?.modules.includes(code),
  }))
