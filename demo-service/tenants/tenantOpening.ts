/* Creates tenants, for the operator's tenant list as well as for new contracts. */
import { scopeOf, type ScopeOrCall, type Scope } from '../core/world'
import { firstCommerceSide } from '../ec/platform/commerceTenant'
import { tenants, type Tenant } from './tenantBook'
import { initialsOf, regionCodeOf } from './tenantCodes'

const numbered = (start: string, digits: number, at: number) => `${start}${String(at).padStart(digits, '0')}`

/** The next free tenant code, such as "ZJCWYX001": the initials of province and name, and a number. */
export function nextTenantCode(scopeOrCall: ScopeOrCall, province: string, name: string): string {
  const start = initialsOf(province) + initialsOf(name, 4)
  const taken = tenants(scopeOrCall)
    .all()
    .map(({ tenantCode }) => tenantCode)
  let at = 1
  while (taken.includes(numbered(start, 3, at))) at++
  return numbered(start, 3, at)
}

/**
 * The last four digits count through the whole platform, so they stay unique when a tenant's region changes.
 */
function nextScenicIdNo(scopeOrCall: ScopeOrCall, province: string, city: string): string {
  const last = tenants(scopeOrCall)
    .all()
    .map(({ scenicIdNo }) => Number(scenicIdNo.slice(-4)))
  return numbered(regionCodeOf(province, city), 4, Math.max(0, ...last) + 1)
}

type NewTenant = Partial<Tenant> & Pick<Tenant, 'name' | 'province' | 'city'>

/** Creates a tenant, with default values for missing fields. Its administrator is assigned afterwards. */
export function createTenant(scopeOrCall: ScopeOrCall, fields: NewTenant): Tenant {
  const scope = scopeOf(scopeOrCall)
  const { name, province, city } = fields
  return tenants(scopeOrCall).add({
    tenantCode: nextTenantCode(scopeOrCall, province, name),
    openedAs: name,
    scenicIdNo: nextScenicIdNo(scopeOrCall, province, city),
    address: province + city,
    scenicType: '',
    industry: 'scenic',
    businessLicense: '',
    contacts: [],
    createdOn: scope.day(),
    expireDate: scope.day(365),
    locked: false,
    stop: null,
    modules: [],
    commerce: null,
    terms: {
      serviceItems: [],
      contractStart: '',
      contractEnd: '',
      feeCent: 0,
      payMethod: 'offline',
      remark: '',
    },
    adminId: null,
    ...fields,
  })
}

/** Adds modules to a tenant. The module "ecommerce" also opens the shop. */
export function addModules(scope: Scope, tenant: Tenant, codes: readonly string[]): void {
  tenant.modules = [...new Set([...tenant.modules, ...codes])]
  if (tenant.modules.includes('ecommerce')) tenant.commerce ??= firstCommerceSide(scope, tenant)
}
