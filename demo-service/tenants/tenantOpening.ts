/* A new customer may be opened from the registry or with its contract: what the platform issues is the same. */
import { scopeOf, type Place, type Scope } from '../core/world'
import { firstCommerceSide } from '../ec/platform/commerceTenant'
import { tenants, type Tenant } from './tenantBook'
import { initialsOf, regionCodeOf } from './tenantCodes'

const numbered = (start: string, digits: number, at: number) => `${start}${String(at).padStart(digits, '0')}`

/** "ZJCWYX001": province, name, and the first number that is still free. */
export function nextTenantCode(place: Place, province: string, name: string): string {
  const start = initialsOf(province) + initialsOf(name, 4)
  const taken = tenants(place)
    .all()
    .map(({ tenantCode }) => tenantCode)
  let at = 1
  while (taken.includes(numbered(start, 3, at))) at++
  return numbered(start, 3, at)
}

/** Numbered through the whole platform, so that it stays the only one when a region's customers move. */
function nextScenicIdNo(place: Place, province: string, city: string): string {
  const last = tenants(place)
    .all()
    .map(({ scenicIdNo }) => Number(scenicIdNo.slice(-4)))
  return numbered(regionCodeOf(province, city), 4, Math.max(0, ...last) + 1)
}

type Given = Partial<Tenant> & Pick<Tenant, 'name' | 'province' | 'city'>

/** Its modules are opened afterwards, and its administrator is assigned. */
export function openTenant(place: Place, given: Given): Tenant {
  const scope = scopeOf(place)
  const { name, province, city } = given
  return tenants(place).add({
    tenantCode: nextTenantCode(place, province, name),
    openedAs: name,
    scenicIdNo: nextScenicIdNo(place, province, city),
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
    ...given,
  })
}

/** Adds to what the tenant has; the shop comes with its module. */
export function openModules(scope: Scope, tenant: Tenant, codes: readonly string[]): void {
  tenant.modules = [...new Set([...tenant.modules, ...codes])]
  if (tenant.modules.includes('ecommerce')) tenant.commerce ??= firstCommerceSide(scope, tenant)
}
