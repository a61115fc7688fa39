/*
 * Answers the calls for signing in and out, refreshing a token, recovering or changing a password
 * and reading one's own profile. Both ways of signing in find the account first and then enter
 * through `recordLogin`, which keeps a record of the outcome. New passwords go through
 * `setPassword`, which also ends the account's other sessions. The area at the end separates calls
 * open to guests from those that need a session.
 */
import { ownPasswordProblem } from '../../src/core/accounts/passwordRules'
import { guests, signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import { untrimmedText, optional, withMessage, text, type Reader } from '../core/input'
import { refuse } from '../core/refusal'
import { memberWithPhone } from '../repairs/staffBook'
import { tenantOf } from '../tenants/tenantBook'
import { setPassword } from './accountRules'
import { endSession, recordLogin } from './loginRecords'
import { phone, sendSmsCode, smsCode, takeSmsCode } from './smsCodes'
import { createAccessToken, hashPassword, profileOf, sessions, signIn, users, type User } from './users'

/**
 * A missing value is treated as an empty password and left to the rules. What was typed is kept as
 * it is, without trimming.
 */
const newPassword: Reader<string> = (value) => {
  const typed = String(value ?? '')
  const problem = ownPasswordProblem(typed)
  return problem ? refuse(problem) : typed
}
/**
 * Malformed input gets the same message as a failed sign-in, so the reply doesn't tell the two
 * apart.
 */
const password = withMessage('用户名或密码错误', untrimmedText(1, 64))
const username = withMessage('用户名或密码错误', text(64))

/** Finds the account of a phone number. A new number gets one: a repairer's if the staff list has it, else a visitor's. */
function userOfPhone({ scope }: Call, number: string): User {
  const table = users(scope)
  const member = memberWithPhone(scope, number)
  // A repairer with status 0 is treated like a number that isn't on the staff list.
  const repairer = member?.status ? member : undefined
  const account = table.all().find((user) => user.phone === number)
  // A visitor who was hired as a repairer keeps the account.
  if (account?.roleCode === 'VISITOR' && repairer) account.roleCode = 'MAINTAINER'
  // For example, 13712340001 becomes user `u13712340001` with a real name ending in 0001. The
  // empty hash means that `login` refuses the account until a password is set; SMS codes work at
  // once.
  return (
    account ??
    table.add({
      username: `u${number}`,
      realName: repairer?.name ?? `游客${number.slice(-4)}`,
      phone: number,
      roleCode: repairer ? 'MAINTAINER' : 'VISITOR',
      tenantId: scope.tenantId,
      status: 1,
      passwordHash: '',
    })
  )
}

function login(call: Call) {
  const { scope } = call
  const form = call.read({
    username,
    password,
    tenantCode: optional(text(40)),
    terminal: optional(text(20)),
  })
  const [user] = users(scope).where((one) => one.username === form.username)
  // The tenant code is optional. When it is given, it must match the user's tenant, so an
  // operator, who has no tenant, is refused with any code.
  const isTenantRight =
    !form.tenantCode || (user?.tenantId && tenantOf(scope, user.tenantId)?.tenantCode === form.tenantCode)
  // The checks run inside the callback, so that a refusal is recorded for a known user too.
  return recordLogin(call, { user, terminal: form.terminal }, () => {
    if (!user?.passwordHash || !isTenantRight || user.passwordHash !== hashPassword(scope, form.password)) {
      return refuse('用户名或密码错误')
    }
    // Comes after the password check, so only someone who knows the password learns that it has
    // expired. The last valid day itself still counts.
    if (user.passwordValidUntil && user.passwordValidUntil < scope.day()) {
      refuse('密码已过期，请用手机验证码登录，或请管理员重置密码')
    }
    return signIn(scope, user)
  })
}

function loginBySms(call: Call) {
  const form = call.read({ phone, smsCode, terminal: optional(text(20)) })
  // Has to come before `userOfPhone`, which may create an account or change its role. A wrong code
  // thus leaves no trace in the user table.
  takeSmsCode(call.scope, form.phone, form.smsCode)
  const user = userOfPhone(call, form.phone)
  return recordLogin(call, { user, terminal: form.terminal }, () => signIn(call.scope, user))
}

function refresh({ scope, read }: Call) {
  const { refreshToken } = read({ refreshToken: optional(text(80)) })
  const [session] = sessions(scope).where(
    (one) => one.refreshToken === refreshToken && one.expiresAt > scope.now(),
  )
  if (!session) return refuse('登录已失效，请重新登录')
  // Only the access token is new. The session keeps its refresh token, and its expiry isn't
  // extended here.
  return { token: createAccessToken(scope, session), refreshToken: session.refreshToken }
}

function recoverPassword(call: Call) {
  const { scope, read } = call
  const form = read({ phone, smsCode, newPassword })
  // Checks the SMS code first. Otherwise, anybody could find out which numbers belong to operators.
  takeSmsCode(scope, form.phone, form.smsCode)
  const [user] = users(scope).where((one) => one.phone === form.phone && one.roleCode === 'PLATFORM_ADMIN')
  if (!user) return refuse('该手机号未绑定平台运营账号，请联系景区管理员重置')
  setPassword(call, user, form.newPassword)
  return { username: user.username }
}

function changePassword(call: Call): void {
  const { scope, user, read } = call
  // The two passwords are read separately, so a wrong old password is reported before any problem
  // with the new one.
  const { oldPassword } = read({ oldPassword: withMessage('原密码不正确', untrimmedText(1, 64)) })
  const account = users(scope).get(user.userId)
  if (account.passwordHash !== hashPassword(scope, oldPassword)) refuse('原密码不正确')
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
      // Guests may call this too, so signing out without a session succeeds and does nothing.
      if (caller) endSession(scope, caller.sessionId)
    },
    'POST /api/v1/auth/recover-password': recoverPassword,
  }),
  ...signedIn({
    'GET /api/v1/user/me': ({ scope, user }) => profileOf(scope, users(scope).get(user.userId)),
    'PUT /api/v1/user/password': changePassword,
  }),
}
