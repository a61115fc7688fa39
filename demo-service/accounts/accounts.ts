import { createHmac, randomBytes, randomInt, randomUUID } from 'node:crypto'
import type {
  LoginResult,
  PasswordLogin,
  PasswordRecovery,
  SessionUser,
  SmsLogin,
} from '../../src/core/records/accounts'
import { MOBILE_PATTERN } from '../../src/core/records/common'
import type { Area, Call, Caller } from '../core/call'
import { refuse } from '../core/refusal'
import { createTokens } from '../core/tokens'
import { records, remembered, type World } from '../core/world'
import { people } from './people'
import { rolePermissions } from './roles'
import { tenantOf } from '../tenants/tenants'

const ACCESS_LIVES_MS = 2 * 3600_000
const REFRESH_LIVES_MS = 7 * 24 * 3600_000
const SMS_LIVES_MS = 5 * 60_000

export interface User {
  userId: number
  username: string
  realName: string
  phone: string
  roleCode: string
  tenantId: number | null
  /** 1 in use, 0 disabled. */
  status: number
  /** Salted digest; a password is kept nowhere. */
  secret: string
}

/** All accounts of all tenants: a platform-wide table, because sign-in doesn't know the tenant yet. */
export const users = records<User>(
  'userId',
  () =>
    people.map(({ userId, username, realName, phone, roleCode }) => ({
      userId,
      username,
      realName,
      phone,
      roleCode,
      tenantId: roleCode === 'PLATFORM_ADMIN' ? null : 1,
      status: 1,
      secret: '',
    })),
  '账号不存在',
)

interface Session {
  sessionId: string
  userId: number
  terminal: string
  refreshToken: string
  since: number
  until: number
}

const sessions = records<Session>('sessionId')

const digestKey = remembered(() => randomBytes(32))
const smsCodes = remembered(() => new Map<string, { code: string; until: number }>())
const tokensOf = remembered((scope) => createTokens(() => scope.now()))

export const digest = (world: World, password: string): string =>
  createHmac('sha256', digestKey(world.platform)).update(password).digest('hex')

/** Makes a password for every account of the demonstration and hands them out once. */
export function givePasswords(
  world: World,
  passwordOf: (username: string) => string | undefined = () => undefined,
): Map<string, string> {
  return new Map(
    users(world.platform)
      .all()
      .map((user) => {
        const password = passwordOf(user.username) ?? randomBytes(6).toString('base64url')
        user.secret = digest(world, password)
        return [user.username, password]
      }),
  )
}

export function callerOf(world: World, token: string): Caller | null {
  const sessionId = tokensOf(world.platform).read(token)?.sid
  const session = sessionId && sessions(world.platform).find(sessionId)
  const user = session && users(world.platform).find(session.userId)
  if (!user || user.status !== 1) return null
  return { ...user, permissions: permissionsOf(world, user), sessionId: session.sessionId }
}

const permissionsOf = (world: World, user: User) => rolePermissions(world.platform).get(user.roleCode) ?? []

const accessToken = (world: World, session: Session) =>
  tokensOf(world.platform).sign({
    sid: session.sessionId,
    sub: session.userId,
    exp: Math.floor((world.clock.now() + ACCESS_LIVES_MS) / 1000),
  })

const profileOf = (world: World, user: User): SessionUser => ({
  userId: user.userId,
  username: user.username,
  realName: user.realName,
  roleCode: user.roleCode,
  permissions: permissionsOf(world, user),
  dataScope: user.tenantId === null ? 'ALL' : 'TENANT',
  phone: user.phone,
})

function signIn(world: World, user: User, terminal = 'pc'): LoginResult {
  if (user.status !== 1) refuse('账号已停用，请联系管理员')
  const tenant = user.tenantId === null ? null : tenantOf(world, user.tenantId)
  if (tenant?.locked) refuse('该景区账号已锁定，请联系平台运营')
  const now = world.clock.now()
  const session = sessions(world.platform).add({
    sessionId: randomUUID(),
    userId: user.userId,
    terminal,
    refreshToken: randomUUID(),
    since: now,
    until: now + REFRESH_LIVES_MS,
  })
  return {
    token: accessToken(world, session),
    refreshToken: session.refreshToken,
    user: profileOf(world, user),
    tenant: tenant && {
      tenantId: tenant.tenantId,
      tenantName: tenant.tenantName,
      expireDate: tenant.expireDate,
    },
    menus: [],
  }
}

/** Uses a code up; a wrong one is refused and stays wrong. */
function takeSmsCode(world: World, phone: string, code: string): void {
  const codes = smsCodes(world.platform)
  const sent = codes.get(phone)
  if (!sent || sent.until < world.clock.now() || sent.code !== code) refuse('验证码错误或已过期')
  codes.delete(phone)
}

/** A phone number without an account becomes a visitor with its first sign-in. */
function userOfPhone(call: Call, phone: string): User {
  const table = users(call.world.platform)
  return (
    table.all().find((user) => user.phone === phone) ??
    table.add({
      username: `u${phone}`,
      realName: `游客${phone.slice(-4)}`,
      phone,
      roleCode: 'VISITOR',
      tenantId: call.scope.tenantId,
      status: 1,
      secret: '',
    })
  )
}

export const accountArea: Area = {
  'GET /api/v1/health': () => ({ status: 'UP' }),

  'POST /api/v1/auth/login': ({ world, body }) => {
    const { username, password, tenantCode, terminal } = body<PasswordLogin>()
    const user = users(world.platform)
      .all()
      .find((one) => one.username === username)
    const ofTenant =
      !tenantCode || (user?.tenantId && tenantOf(world, user.tenantId)?.tenantCode === tenantCode)
    if (!user?.secret || !ofTenant || user.secret !== digest(world, password ?? '')) {
      return refuse('用户名或密码错误')
    }
    return signIn(world, user, terminal)
  },

  'POST /api/v1/auth/loginBySms': (call) => {
    const { phone, smsCode, terminal } = call.body<SmsLogin>()
    takeSmsCode(call.world, phone, smsCode)
    return signIn(call.world, userOfPhone(call, phone), terminal)
  },

  'POST /api/v1/auth/smsCode': ({ world, query }) => {
    const phone = query.phone ?? ''
    if (!MOBILE_PATTERN.test(phone)) refuse('手机号格式不正确')
    const code = String(randomInt(100_000, 1_000_000))
    smsCodes(world.platform).set(phone, { code, until: world.clock.now() + SMS_LIVES_MS })
    world.tell(`短信 → ${phone}：验证码 ${code}，5 分钟内有效`)
    return { tip: '验证码已发送，请查收短信' }
  },

  'POST /api/v1/auth/refresh': ({ world, body }) => {
    const { refreshToken } = body<{ refreshToken?: string }>()
    const session = sessions(world.platform)
      .all()
      .find((one) => one.refreshToken === refreshToken && one.until > world.clock.now())
    if (!session) return refuse('登录已失效，请重新登录')
    return { token: accessToken(world, session), refreshToken: session.refreshToken }
  },

  'POST /api/v1/auth/logout': ({ world, caller }) => {
    if (caller) sessions(world.platform).remove(caller.sessionId)
  },

  'POST /api/v1/auth/recover-password': ({ world, body }) => {
    const { phone, smsCode, newPassword } = body<PasswordRecovery>()
    if (!newPassword || newPassword.length < 6) refuse('新密码至少 6 位')
    const user = users(world.platform)
      .all()
      .find((one) => one.phone === phone && one.roleCode === 'PLATFORM_ADMIN')
    if (!user) return refuse('该手机号未绑定平台运营账号，请联系景区管理员重置')
    takeSmsCode(world, phone, smsCode)
    user.secret = digest(world, newPassword)
  },

  'GET /api/v1/user/me': ({ world, user }) => profileOf(world, users(world.platform).get(user.userId)),

  'PUT /api/v1/user/password': ({ world, user, body }) => {
    const { oldPassword = '', newPassword = '' } = body<{ oldPassword?: string; newPassword?: string }>()
    const account = users(world.platform).get(user.userId)
    if (account.secret !== digest(world, oldPassword)) refuse('原密码不正确')
    if (newPassword.length < 6) refuse('新密码至少 6 位')
    account.secret = digest(world, newPassword)
  },
}
