/*
 * What holds for every account that somebody makes for somebody else, the operator's own and a park's staff.
 */
import { randomInt } from 'node:crypto'
import { PASSWORD_RULES, type PasswordRule } from '../../src/core/accounts/passwordRules'
import type { Call } from '../core/call'
import { flag, matching, mobile, optional, saying, text, type Reader } from '../core/input'
import { refuse } from '../core/refusal'
import type { Place, Scope } from '../core/world'
import { endSessionsOf } from './loginRecords'
import { codesHeld } from './permissions'
import { PLATFORM, rolesOf, type Role } from './roles'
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

/** Who so far only was a visitor; with a task in the park the same account goes on. */
export const visitorWithPhone = (scope: Scope, number: string): User | undefined =>
  users(scope).where(
    ({ phone, roleCode, tenantId }) =>
      phone === number && roleCode === 'VISITOR' && tenantId === scope.tenantId,
  )[0]

/** Sign-in knows no tenant yet: a name and a phone number lead to one account on the whole platform. */
export function checkFree(place: Place, wanted: Partial<User>, own?: User): void {
  for (const user of users(place).all()) {
    if (user === own) continue
    if (wanted.username === user.username) refuse(`「${user.username}」已被使用，请换一个`)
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
export function saveAccount(call: Call, rule: PasswordRule, belongs: Belongs, account?: User): User {
  const { scope, read } = call
  const typed = <T>(reader: Reader<T>) => (account ? optional(reader) : reader)
  const given = read({
    username: typed(userName),
    phone: typed(phoneNumber),
    password: typed(passwordBy(rule)),
    realName: optional(text(40), ''),
    status: flag,
  })
  checkFree(scope, given, account)
  const secret = given.password ? secretOf(scope, given.password) : {}
  if (!account) {
    const { username, phone, realName, status } = given
    return users(scope).add({
      ...belongs,
      username,
      phone,
      status,
      realName: realName || username,
      ...secret,
    })
  }
  setStatus(call, account, given.status)
  const { username = account.username, phone = account.phone, realName } = given
  return Object.assign(account, { ...belongs, username, phone, realName, ...secret })
}

/** Each level appoints the next: the operator a park's administrators, these their staff. */
export function rolesToGive({ scope, user }: Call): Role[] {
  if (user.tenantId === null) return rolesOf(scope, PLATFORM).filter(({ code }) => code === 'SCENIC_ADMIN')
  const staff = rolesOf(scope, user.tenantId).filter(({ code }) => code !== 'SCENIC_ADMIN')
  if (user.roleCode === 'SCENIC_ADMIN') return staff
  // Whoever else looks after accounts makes nobody his equal.
  return staff.filter(({ points }) => !codesHeld(points).includes('menu:system:user'))
}
