/*
 * Accounts and sessions. They are platform-wide tables, because the tenant isn't known yet when a user signs in.
 */
import { createHmac, randomBytes, randomUUID } from 'node:crypto'
import type { LoginResult, SessionUser } from '../../src/core/records/accounts'
import { agencySeeds, type Agency } from '../agencies/agencySeeds'
import type { Caller } from '../core/call'
import { refuse } from '../core/refusal'
import { readToken, signToken } from '../core/tokens'
import { platformWide, records, type Scope } from '../core/world'
import { OFFICE_ROLES, tenantOf } from '../tenants/tenantBook'
import { people } from './people'
import { permissionsOf, roleOf } from './roles'

const ACCESS_TOKEN_VALID_MS = 2 * 3600_000
const REFRESH_TOKEN_VALID_MS = 7 * 24 * 3600_000
const PASSWORD_VALID_DAYS = 180

export interface User {
  userId: number
  username: string
  realName: string
  phone: string
  roleCode: string
  tenantId: number | null
  /** The travel agency of an AGENCY account. */
  agencyId?: number
  /** 1 in use, 0 disabled. */
  status: number
  /** Salted hash of the password; empty when the account has none. */
  passwordHash: string
  /** The last day on which the password is valid. */
  passwordValidUntil?: string
  lastLoginTime?: string
}

export const users = platformWide(
  records<User>(
    'userId',
    () => [
      ...people.map(({ card: _, ...person }) => ({
        ...person,
        tenantId: person.roleCode === 'PLATFORM_ADMIN' ? null : 1,
        agencyId: agencySeeds.find(({ shortCode }) => shortCode === person.username)?.id,
        status: 1,
        passwordHash: '',
      })),
      ...agencySeeds
        .filter(({ shortCode }) => !people.some(({ username }) => username === shortCode))
        .map((agency) => agencyAccount(agency, 1)),
    ],
    '账号不存在',
  ),
)

/** The account of a new agency. It has no password, so its user signs in by SMS. */
export const agencyAccount = (agency: Agency, tenantId: number): Omit<User, 'userId'> => ({
  ...contactOf(agency),
  roleCode: 'AGENCY',
  tenantId,
  agencyId: agency.id,
  status: 1,
  passwordHash: '',
})

/** The account fields that follow the agency's record, also when it changes. */
export const contactOf = ({ shortCode, name, contact, phone = '' }: Agency) => ({
  username: shortCode,
  realName: contact ?? name,
  phone,
})

export interface Session {
  sessionId: string
  userId: number
  refreshToken: string
  /** When the refresh token expires. */
  expiresAt: number
}

export const sessions = platformWide(records<Session>('sessionId'))

export const hashPassword = (scope: Scope, password: string): string =>
  createHmac('sha256', scope.world.secretKey).update(password).digest('hex')

/** The account fields for a new password. */
export const passwordFieldsOf = (scope: Scope, password: string) => ({
  passwordHash: hashPassword(scope, password),
  passwordValidUntil: scope.day(PASSWORD_VALID_DAYS),
})

/** Sets a password for every seeded account and returns them by user name. Also sets their last login to yesterday. */
export function setDemoPasswords(
  scope: Scope,
  passwordOf: (username: string) => string | undefined = () => undefined,
): Map<string, string> {
  return new Map(
    users(scope)
      .all()
      .map((user) => {
        const password = passwordOf(user.username) ?? randomBytes(6).toString('base64url')
        const lastLoginTime = `${scope.day(-1)} 07:${10 + ((user.userId * 17) % 50)}:${10 + ((user.userId * 29) % 50)}`
        Object.assign(user, passwordFieldsOf(scope, password), { lastLoginTime })
        return [user.username, password]
      }),
  )
}

export function callerOf(scope: Scope, token: string): Caller | null {
  const sessionId = readToken(scope.world, token)?.sid
  const session = sessionId && sessions(scope).find(sessionId)
  const user = session && users(scope).find(session.userId)
  if (!user || user.status !== 1) return null
  if (user.tenantId && tenantOf(scope, user.tenantId)?.locked) return null
  return { ...user, permissions: permissionsOf(scope, user), sessionId: session.sessionId }
}

/** Makes a new access token and extends the session by a week. */
export function createAccessToken(scope: Scope, session: Session): string {
  session.expiresAt = scope.now() + REFRESH_TOKEN_VALID_MS
  return signToken(scope.world, {
    sid: session.sessionId,
    sub: session.userId,
    exp: Math.floor((scope.now() + ACCESS_TOKEN_VALID_MS) / 1000),
  })
}

export const profileOf = (scope: Scope, user: User): SessionUser => ({
  userId: user.userId,
  username: user.username,
  realName: user.realName,
  roleCode: user.roleCode,
  roleName: roleOf(scope, user)?.name,
  permissions: permissionsOf(scope, user),
  dataScope: roleOf(scope, user)?.dataScope,
  phone: user.phone,
})

export function signIn(scope: Scope, user: User): LoginResult {
  if (user.status !== 1) refuse('账号已停用，请联系管理员')
  const tenant = user.tenantId === null ? null : tenantOf(scope, user.tenantId)
  if (tenant?.locked) {
    const isOffice = OFFICE_ROLES.some((role) => role === user.roleCode)
    refuse(isOffice ? '该景区账号已锁定，请联系平台运营' : '暂停服务，请联系景区')
  }
  user.lastLoginTime = scope.time()
  const session = sessions(scope).add({
    sessionId: randomUUID(),
    userId: user.userId,
    refreshToken: randomUUID(),
  })
  return {
    token: createAccessToken(scope, session),
    refreshToken: session.refreshToken,
    user: profileOf(scope, user),
    tenant: tenant && {
      tenantId: tenant.tenantId,
      tenantName: tenant.name,
      tenantCode: tenant.tenantCode,
      expireDate: tenant.expireDate,
    },
    menus: [],
  }
}
