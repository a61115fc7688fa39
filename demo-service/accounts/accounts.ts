import { ownPasswordProblem } from '../../src/core/accounts/passwordRules'
import { guests, signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import { asTyped, optional, saying, text, type Reader } from '../core/input'
import { refuse } from '../core/refusal'
import { memberWithPhone } from '../repairs/staffBook'
import { tenantOf } from '../tenants/tenantBook'
import { setPassword } from './accountRules'
import { endSession, recorded } from './loginRecords'
import { phone, sendSmsCode, smsCode, takeSmsCode } from './smsCodes'
import { accessToken, digest, profileOf, sessions, signIn, users, type User } from './users'

const newPassword: Reader<string> = (value) => {
  const typed = String(value ?? '')
  const problem = ownPasswordProblem(typed)
  return problem ? refuse(problem) : typed
}
const password = saying('用户名或密码错误', asTyped(1, 64))
const username = saying('用户名或密码错误', text(64))

/** A phone number without an account gets one at its first sign-in: a repairer's if the roster has it, else a visitor's. */
function userOfPhone({ scope }: Call, number: string): User {
  const table = users(scope)
  const member = memberWithPhone(scope, number)
  const repairer = member?.status ? member : undefined
  const known = table.all().find((user) => user.phone === number)
  // Hired since: who was a visitor before goes on with the same account.
  if (known?.roleCode === 'VISITOR' && repairer) known.roleCode = 'MAINTAINER'
  return (
    known ??
    table.add({
      username: `u${number}`,
      realName: repairer?.name ?? `游客${number.slice(-4)}`,
      phone: number,
      roleCode: repairer ? 'MAINTAINER' : 'VISITOR',
      tenantId: scope.tenantId,
      status: 1,
      secret: '',
    })
  )
}

function login(call: Call) {
  const { scope } = call
  const given = call.read({
    username,
    password,
    tenantCode: optional(text(40)),
    terminal: optional(text(20)),
  })
  const [user] = users(scope).where((one) => one.username === given.username)
  const ofTenant =
    !given.tenantCode || (user?.tenantId && tenantOf(scope, user.tenantId)?.tenantCode === given.tenantCode)
  return recorded(call, { user, terminal: given.terminal }, () => {
    if (!user?.secret || !ofTenant || user.secret !== digest(scope, given.password)) {
      return refuse('用户名或密码错误')
    }
    if (user.secretUntil && user.secretUntil < scope.day()) {
      refuse('密码已过期，请用手机验证码登录，或请管理员重置密码')
    }
    return signIn(scope, user)
  })
}

function loginBySms(call: Call) {
  const given = call.read({ phone, smsCode, terminal: optional(text(20)) })
  takeSmsCode(call.scope, given.phone, given.smsCode)
  const user = userOfPhone(call, given.phone)
  return recorded(call, { user, terminal: given.terminal }, () => signIn(call.scope, user))
}

function refresh({ scope, read }: Call) {
  const { refreshToken } = read({ refreshToken: optional(text(80)) })
  const [session] = sessions(scope).where(
    (one) => one.refreshToken === refreshToken && one.until > scope.now(),
  )
  if (!session) return refuse('登录已失效，请重新登录')
  return { token: accessToken(scope, session), refreshToken: session.refreshToken }
}

function recoverPassword(call: Call) {
  const { scope, read } = call
  const given = read({ phone, smsCode, newPassword })
  const [user] = users(scope).where((one) => one.phone === given.phone && one.roleCode === 'PLATFORM_ADMIN')
  if (!user) return refuse('该手机号未绑定平台运营账号，请联系景区管理员重置')
  takeSmsCode(scope, given.phone, given.smsCode)
  setPassword(call, user, given.newPassword)
  return { username: user.username }
}

function changePassword(call: Call): void {
  const { scope, user, read } = call
  const { oldPassword } = read({ oldPassword: saying('原密码不正确', asTyped(1, 64)) })
  const account = users(scope).get(user.userId)
  if (account.secret !== digest(scope, oldPassword)) refuse('原密码不正确')
  setPassword(call, account, read({ newPassword }).newPassword)
}

export const accountArea: Area = {
  ...guests({
    'GET /api/v1/health': () => ({ status: 'UP' }),
    'POST /api/v1/auth/login': login,
    'POST /api/v1/auth/loginBySms': loginBySms,
    'POST /api/v1/auth/smsCode': sendSmsCode,
    'POST /api/v1/auth/refresh': refresh,
    'POST /api/v1/auth/logout': ({ scope, caller }) => {
      if (caller) endSession(scope, caller.sessionId)
    },
    'POST /api/v1/auth/recover-password': recoverPassword,
  }),
  ...signedIn({
    'GET /api/v1/user/me': ({ scope, user }) => profileOf(scope, users(scope).get(user.userId)),
    'PUT /api/v1/user/password': changePassword,
  }),
}
