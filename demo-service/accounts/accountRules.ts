/*
 * Rules for accounts that are created by another user: the operator's own staff and the staff of a park.
 */
import { randomInt } from 'node:crypto'
import { PASSWORD_RULES, type PasswordRule } from '../../src/core/accounts/passwordRules'
import { ROLES } from '../../src/core/records/accounts'
import { fromTable } from '../../src/core/records/common'
import type { Call } from '../core/call'
import { flag, matching, mobile, optional, withMessage, text, type Reader } from '../core/input'
import { refuse } from '../core/refusal'
import type { ScopeOrCall, Scope } from '../core/world'
import { endSessionsOf } from './loginRecords'
import { permissionsOf, PLATFORM_TENANT_ID, rolesOf, type Role } from './roles'
import { passwordFieldsOf, users, type User } from './users'

export const userName = withMessage('3–32 位字母、数字、下划线、点或中划线', matching(/^[\w.-]{3,32}$/))
const phoneNumber = withMessage('手机号格式不正确', mobile)

/** A password that meets a rule. The client's forms check the same rules. */
export const passwordBy =
  ({ check, refusal }: PasswordRule): Reader<string> =>
  (value) => {
    const password = typeof value === 'string' ? value : ''
    const { accepted, tip } = check(password)
    return accepted ? password : refuse(refusal ?? tip)
  }

/** Without characters that look alike, such as 0 and O. */
const CHARACTERS = 'abcdefghijkmnpqrstuvwxyzABCDEFGHJKLMNPQRSTUVWXYZ23456789'
const PASSWORD_LENGTH = 12

/** The first password of an account that another user creates. It is shown once, to be passed on. */
export function randomPassword(): string {
  const drawn = Array.from({ length: PASSWORD_LENGTH }, () => CHARACTERS[randomInt(CHARACTERS.length)])
  const password = drawn.join('')
  return PASSWORD_RULES.staff.check(password).accepted ? password : randomPassword()
}

/** Ends all sessions of the account, except the one in which users change their own password. */
export function setPassword({ scope, caller }: Call, account: User, password: string): void {
  Object.assign(account, passwordFieldsOf(scope, password))
  endSessionsOf(scope, account, caller?.sessionId)
}

/** The visitor account with this phone number. It is reused when that person gets a role in the park. */
export const visitorWithPhone = (
  scope: Scope,
  number: string,
  tenant: number | null = scope.tenantId,
): User | undefined =>
  users(scope).where(
    ({ phone, roleCode, tenantId }) => phone === number && roleCode === 'VISITOR' && tenantId === tenant,
  )[0]

/** User names and phone numbers are unique on the whole platform, because the sign-in form doesn't ask for a tenant. */
export function checkUnique(scopeOrCall: ScopeOrCall, fields: Partial<User>, except?: User): void {
  for (const user of users(scopeOrCall).all()) {
    if (user === except) continue
    if (fields.username?.toLowerCase() === user.username.toLowerCase())
      refuse(`「${user.username}」已被使用，请换一个`)
    if (fields.phone && user.phone === fields.phone) refuse('该手机号已绑定其他账号，请换一个')
  }
}

/** Disabling an account ends its sessions. */
export function setStatus({ scope, user }: Call, account: User, status: 0 | 1): void {
  if (!status && account.userId === user.userId) refuse('不能停用自己的账号')
  account.status = status
  if (!status) endSessionsOf(scope, account)
}

type Assignment = Pick<User, 'tenantId' | 'roleCode'> & Partial<User>

/**
 * Creates an account from its form, or changes an existing one, which keeps its name, phone and password when the
 * form doesn't send them. All fields are checked before anything is saved.
 */
export function saveAccount(call: Call, rule: PasswordRule, assignment: Assignment, existing?: User): void {
  const { scope, read } = call
  const requiredIfNew = <T>(reader: Reader<T>) => (existing ? optional(reader) : reader)
  const fields = read({
    username: requiredIfNew(userName),
    phone: requiredIfNew(phoneNumber),
    password: requiredIfNew(passwordBy(rule)),
    realName: optional(text(40)),
    status: flag,
  })
  const current = existing ?? visitorWithPhone(scope, fields.phone!, assignment.tenantId)
  checkUnique(scope, fields, current)
  if (current) setStatus(call, current, fields.status)
  const {
    username = existing?.username,
    phone = existing?.phone,
    realName = username,
    status,
    password,
  } = fields
  const written = { ...assignment, username, phone, realName, status }
  const account = current
    ? Object.assign(current, written)
    : users(scope).add({ ...written, passwordHash: '' })
  if (password) setPassword(call, account, password)
}

/** The operator appoints a park's administrators, and these appoint their staff. */
export function assignableRoles({ scope, user }: Call): Role[] {
  const { tenantId, roleCode, permissions } = user
  if (tenantId === null)
    return rolesOf(scope, PLATFORM_TENANT_ID).filter(({ code }) => code === 'SCENIC_ADMIN')
  const staff = rolesOf(scope, tenantId).filter(({ code }) => code !== 'SCENIC_ADMIN')
  if (roleCode === 'SCENIC_ADMIN') return staff
  // All others may assign their own role, or a role without rights that they lack themselves. The built-in roles
  // have rights beyond their permission points, so they are left out.
  const hasNoOtherRights = (code: string) =>
    !fromTable(ROLES, code) &&
    permissionsOf(scope, { tenantId, roleCode: code }).every((right) => permissions.includes(right))
  return staff.filter(({ code }) => code === roleCode || hasNoOtherRights(code))
}
