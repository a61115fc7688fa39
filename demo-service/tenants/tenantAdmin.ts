import { MOBILE_PATTERN } from '../../src/core/records/common'
import { checkUnique, randomPassword } from '../accounts/accountRules'
import { endSessionsOf } from '../accounts/loginRecords'
import { passwordFieldsOf, users, type User } from '../accounts/users'
import type { Scope } from '../core/world'
import type { Tenant } from './tenantBook'
import { initialsOf } from './tenantCodes'

export const adminOf = (scope: Scope, { adminId }: Tenant): User | undefined =>
  users(scope).find(adminId ?? undefined)

/** The user name that is suggested for a tenant's super-administrator, such as "CWYX202733020001". */
export const suggestedAccount = ({ name, createdOn, scenicIdNo }: Tenant): string =>
  initialsOf(name, 4) + createdOn.slice(0, 4) + scenicIdNo

/**
 * The contact's phone number, for signing in by SMS. Empty when another account has that number, or when the account
 * has been used before: its previous user may be that contact.
 */
function phoneFor(scope: Scope, { contacts }: Tenant, current?: User): string {
  const phone = contacts[0]?.phone ?? ''
  const isTaken = users(scope).where((user) => user !== current && user.phone === phone).length > 0
  const isUsable = MOBILE_PATTERN.test(phone) && !isTaken && !current?.lastLoginTime
  return isUsable ? phone : ''
}

/**
 * Creates the only super-administrator of a tenant, or reassigns the existing account. Its previous user is signed out
 * and can't sign in any more, neither with the password nor by SMS.
 */
export function assignAdmin(
  scope: Scope,
  tenant: Tenant,
  {
    username = suggestedAccount(tenant),
    password = randomPassword(),
  }: Partial<Record<'username' | 'password', string>>,
) {
  const current = adminOf(scope, tenant)
  checkUnique(scope, { username }, current)
  const account = {
    username,
    realName: tenant.contacts[0]?.name || username,
    phone: phoneFor(scope, tenant, current),
    roleCode: 'SCENIC_ADMIN',
    tenantId: tenant.tenantId,
    status: 1,
    ...passwordFieldsOf(scope, password),
  }
  if (current) {
    Object.assign(current, account)
    endSessionsOf(scope, current)
  } else {
    tenant.adminId = users(scope).add(account).userId
  }
  return { username, password }
}
