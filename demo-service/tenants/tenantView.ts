/*
 * Turns a stored tenant into the record that lists of tenants show. Stored fields are joined with
 * values worked out for each call, such as the days left, the numbers of users and devices and the
 * state of the shop. `suspensionOf` is separate so that other lists can describe a stop in the
 * same way.
 */
import {
  SCENIC_TYPES,
  SUSPEND_SCOPES,
  TENANT_STATUS,
  type TenantRecord,
} from '../../src/core/records/tenants'
import { users } from '../accounts/users'
import { daysUntil } from '../core/days'
import type { Scope } from '../core/world'
import { devices } from '../devices/deviceBook'
import { commerceOf, planByCode } from '../ec/platform/commerceTenant'
import { moduleNames } from './productModules'
import type { Tenant } from './tenantBook'

/** The types that the operator can select. A contract may also contain any other text. */
export const scenicTypeNames: Record<string, string> = { ...SCENIC_TYPES, theater: '剧院' }

/**
 * The lookup goes through a Map because the type can be free text: on a plain object, a text such
 * as "constructor" would find an inherited property. Unknown texts are returned unchanged.
 */
export const scenicTypeName = ({ scenicType }: Tenant): string =>
  new Map(Object.entries(scenicTypeNames)).get(scenicType) ?? scenicType

/** Whether and why modules are stopped, the same in all lists of tenants. */
export const suspensionOf = ({ modules, stop }: Tenant) => ({
  moduleCount: modules.length,
  suspended: !!stop,
  suspendScopeDesc: stop ? SUSPEND_SCOPES[stop.scope] : '',
  suspendAt: stop?.at ?? '',
  suspendReason: stop?.reason ?? '',
  suspendedModuleNames: stop?.scope === 'MODULE' ? moduleNames(stop.modules) : [],
})

export function tenantRecord(scope: Scope, tenant: Tenant): TenantRecord {
  const { tenantId, name, tenantCode, contacts, expireDate, modules, locked, commerce } = tenant
  // Without a commerce package `shop` is null, so `ecEnabled` is false and the other shop fields
  // are undefined.
  const shop = commerce && commerceOf(scope, tenant, commerce)
  // The status tells only whether the tenant is locked; a tenant with stopped modules keeps the
  // status 0.
  return {
    tenantId,
    name,
    tenantCode,
    contacts,
    contactName: contacts[0]?.name,
    contactPhone: contacts[0]?.phone,
    scenicTypeDesc: scenicTypeName(tenant),
    expireDate,
    daysLeft: daysUntil(scope, expireDate),
    userCount: users(scope).where((user) => user.tenantId === tenantId).length,
    deviceCount: devices(scope.world.tenant(tenantId)).all().length,
    moduleNames: moduleNames(modules),
    status: locked ? 1 : 0,
    statusDesc: TENANT_STATUS[locked ? 1 : 0],
    ...suspensionOf(tenant),
    ecEnabled: !!shop,
    ecPackageType: shop?.packageType,
    ecPackageName: commerce ? planByCode(scope, commerce.planCode)?.planName : undefined,
    ecStatus: shop?.status,
    ecStatusDesc: shop?.statusDesc,
    ecExpireTime: shop?.expireTime,
    ecLockedTime: shop?.lockedTime,
    ecAdminAccount: shop?.adminAccount,
  }
}
