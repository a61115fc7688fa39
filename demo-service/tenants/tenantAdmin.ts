import { MOBILE_PATTERN } from '../../src/core/records/common'
import { checkFree, randomPassword } from '../accounts/accountRules'
import { endSessionsOf } from '../accounts/loginRecords'
import { secretOf, users, type User } from '../accounts/users'
import type { Scope } from '../core/world'
import type { Tenant } from './tenantBook'
import { initialsOf } from './tenantCodes'

export const adminOf = (scope: Scope, { adminId }: Tenant): User | undefined =>
  users(scope).find(adminId ?? undefined)

/** The account that a tenant gets unless the operator types another: "CWYX202733020001". */
export const suggestedAccount = ({ name, createdOn, scenicIdNo }: Tenant): string =>
  initialsOf(name, 4) + createdOn.slice(0, 4) + scenicIdNo

/**
 * The contact's number opens the account too, unless it leads to another one. Once somebody has used the account
 * it is handed over without a number: they may be that contact.
 */
function phoneFor(scope: Scope, { contacts }: Tenant, before?: User): string {
  const phone = contacts[0]?.phone ?? ''
  const others = users(scope).where((user) => user !== before && user.phone === phone)
  return MOBILE_PATTERN.test(phone) && !others.length && !before?.lastLoginTime ? phone : ''
}

/**
 * Gives a tenant its one super-administrator, or hands the account over anew: whoever had it before is signed
 * out, and gets in neither by name and password nor by phone.
 */
export function assignAdmin(
  scope: Scope,
  tenant: Tenant,
  {
    username = suggestedAccount(tenant),
    password = randomPassword(),
  }: Partial<Record<'username' | 'password', string>>,
) {
  const before = adminOf(scope, tenant)
  checkFree(scope, { username }, before)
  const account = {
    username,
    realName: tenant.contacts[0]?.name || username,
    phone: phoneFor(scope, tenant, before),
    roleCode: 'SCENIC_ADMIN',
    tenantId: tenant.tenantId,
    status: 1,
    ...secretOf(scope, password),
  }
  if (before) {
    Object.assign(before, account)
    endSessionsOf(scope, before)
  } else {
    tenant.adminId = users(scope).add(account).userId
  }
  return { username, password }
}
