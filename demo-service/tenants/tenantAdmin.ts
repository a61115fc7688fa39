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
    phone: '',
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
