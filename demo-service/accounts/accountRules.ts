/*
 * What holds for every account that somebody makes for somebody else, the operator's own and a park's staff.
 */
import { randomInt } from 'node:crypto'
import { PASSWORD_RULES, type PasswordRule } from '../../src/core/accounts/passwordRules'
import { ROLES } from '../../src/core/records/accounts'
import { fromTable } from '../../src/core/records/common'
import type { Call } from '../core/call'
import { flag, matching, mobile, optional, saying, text, type Reader } from '../core/input'
import { refuse } from '../core/refusal'
import type { Place, Scope } from '../core/world'
import { endSessionsOf } from './loginRecords'
import { permissionsOf, PLATFORM, rolesOf, type Role } from './roles'
import { secretOf, users, type User } from './users'

export const userName = saying('3–32 位字母、数字、下划线、点或中划线', matching(/^[\w.-]{3,32}$/))
const phoneNumber = saying('手机号格式不正确', mobile)

/** A password as one of the rules wants it: the same ones as the forms have. */
export const passwordBy =
  ({ judge, refusal }: PasswordRule): Reader<string> =>
  (value) => {
    const password = typeof value === 'string' ? value : ''
    const { accepted, tip } = judge(password)
    return accepted ? password : refuse(refusal ?? tip)
  }

/** Without the characters that are mistaken for one another when somebody writes them down. */
const CHARACTERS = 'abcdefghijkmnpqrstuvwxyzABCDEFGHJKLMNPQRSTUVWXYZ23456789'
const PASSWORD_LENGTH = 12

/** For an account that somebody else opens: its user is told once, and changes it. */
export function randomPassword(): string {
  const drawn = Array.from({ length: PASSWORD_LENGTH }, () => CHARACTERS[randomInt(CHARACTERS.length)])
  const password = drawn.join('')
  return PASSWORD_RULES.staff.judge(password).accepted ? password : randomPassword()
}

/** Whoever knew the old one is signed out; only who changes their own goes on where they do it. */
export function setPassword({ scope, caller }: Call, account: User, password: string): void {
  Object.assign(account, secretOf(scope, password))
  endSessionsOf(scope, account, caller?.sessionId)
}

/** Who so far only was a visitor; with a task in the park the same account goes on. */
export const visitorWithPhone = (
  scope: Scope,
  number: string,
  park: number | null = scope.tenantId,
): User | undefined =>
  users(scope).where(
    ({ phone, roleCode, tenantId }) => phone === number && roleCode === 'VISITOR' && tenantId === park,
  )[0]

/** Sign-in knows no tenant yet: a name and a phone number lead to one account on the whole platform. */
export function checkFree(place: Place, wanted: Partial<User>, own?: User): void {
  for (const user of users(place).all()) {
    if (user === own) continue
    if (wanted.username?.toLowerCase() === user.username.toLowerCase())
      refuse(`「${user.username}」已被使用，请换一个`)
    if (wanted.phone && user.phone === wanted.phone) refuse('该手机号已绑定其他账号，请换一个')
  }
}

/** A disabled account is signed out at its next call. */
export function setStatus({ scope, user }: Call, account: User, status: 0 | 1): void {
  if (!status && account.userId === user.userId) refuse('不能停用自己的账号')
  account.status = status
  if (!status) endSessionsOf(scope, account)
}

type Belongs = Pick<User, 'tenantId' | 'roleCode'> & Partial<User>

/**
 * Makes an account from its form, or changes a known one, whose name, phone and password stay when they aren't
 * sent. Nothing is written before all of it is right.
 */
export function saveAccount(call: Call, rule: PasswordRule, belongs: Belongs, known?: User): void {
  const { scope, read } = call
  const typed = <T>(reader: Reader<T>) => (known ? optional(reader) : reader)
  const given = read({
    username: typed(userName),
    phone: typed(phoneNumber),
    password: typed(passwordBy(rule)),
    realName: optional(text(40)),
    status: flag,
  })
  const before = known ?? visitorWithPhone(scope, given.phone!, belongs.tenantId)
  checkFree(scope, given, before)
  if (before) setStatus(call, before, given.status)
  const { username = known?.username, phone = known?.phone, realName = username, status, password } = given
  const written = { ...belongs, username, phone, realName, status }
  const account = before ? Object.assign(before, written) : users(scope).add({ ...written, secret: '' })
  if (password) setPassword(call, account, password)
}

/** Each level appoints the next: the operator a park's administrators, these their staff. */
export function rolesToGive({ scope, user }: Call): Role[] {
  const { tenantId, roleCode, permissions } = user
  if (tenantId === null) return rolesOf(scope, PLATFORM).filter(({ code }) => code === 'SCENIC_ADMIN')
  const staff = rolesOf(scope, tenantId).filter(({ code }) => code !== 'SCENIC_ADMIN')
  if (roleCode === 'SCENIC_ADMIN') return staff
  // Anybody else gives his own role, or one that opens no more than he may do himself. What opens to the code
  // of a known role doesn't show in its points.
  const opensNoMore = (code: string) =>
    !fromTable(ROLES, code) &&
    permissionsOf(scope, { tenantId, roleCode: code }).every((right) => permissions.includes(right))
  return staff.filter(({ code }) => code === roleCode || opensNoMore(code))
}
