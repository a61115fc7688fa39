/*
 * Runs the client's API functions against an in-process demo service to check sign-ins, SMS codes
 * and what a password change does to sessions. `startService` creates a service with its own clock
 * and message list and signs one user in through `callAs`; the API calls that follow then go to
 * that service. Tests read codes out of the sent messages and move time by changing the clock.
 * Those that need a second session open it with `signInTo` and probe it with raw requests, so the
 * client's own session stays out of the result.
 */
import { describe, expect, it } from 'vitest'
import { callAs, passwordOf, signInTo } from '#testing'
import { authApi } from '@/core/api/accounts'
import { userManageApi } from '@/core/api/staff'
import { cloudAdminApi } from '@/core/api/cloud'
import { createDemoService, type DemoOptions } from '../index'
import { repairStaff } from '../repairs/staffBook'

const PASSWORD = 'Welle60718'
/**
 * The phone of `admin`, who comes first in `people` and so gets the base number plus index 0.
 */
const OPERATOR = '13900010001'

/** Starts a service whose clock and SMS codes the test controls. */
async function startService(username: string) {
  // Time stands still unless a test changes `now`, so limits can be hit to the millisecond.
  const clock = { now: Date.parse('2027-03-01T09:00:00+08:00') }
  const sent: string[] = []
  const service = createDemoService({
    password: passwordOf,
    now: () => clock.now,
    sendSms: (line) => sent.push(line),
  })
  await callAs(username, service)
  const codeFor = async (phone: string) => {
    await authApi.smsCode(phone)
    // Takes the latest message, because a new code for a phone replaces the one before it.
    return /验证码 (\d{6})/.exec(sent.at(-1)!)![1]!
  }
  return { service, clock, codeFor }
}

describe('an SMS code', () => {
  // Both uses pass through `takeSmsCode`, so the same limit on tries has to hold for each.
  it.each([
    ['a sign-in', (smsCode: string) => authApi.loginBySms({ phone: OPERATOR, smsCode })],
    [
      'a new password',
      (smsCode: string) => authApi.recoverPassword({ phone: OPERATOR, smsCode, newPassword: PASSWORD }),
    ],
  ])(
    'expires after five wrong tries at %s, and a new one can be requested after a minute',
    async (_, use) => {
      const { clock, codeFor } = await startService('manager')
      const tryWrong = async (code: string, times: number) => {
        // The real code is random and could happen to be 123456, so the wrong one is chosen to
        // differ from it.
        const wrong = code === '123456' ? '654321' : '123456'
        for (let i = 0; i < times; i++) await expect(use(wrong)).rejects.toThrow('验证码错误或已过期')
      }
      const first = await codeFor(OPERATOR)
      // Five wrong tries bring `triesLeft` from 5 to 0. The right code is then refused too,
      // although its five minutes have hardly begun.
      await tryWrong(first, 5)
      await expect(use(first)).rejects.toThrow('验证码错误或已过期')
      await expect(codeFor(OPERATOR)).rejects.toThrow('请一分钟后再重新获取')

      // Exactly one minute is enough: a request is refused only while the time is less than
      // `sentAt` plus 60,000 ms.
      clock.now += 60_000
      const second = await codeFor(OPERATOR)
      // Four wrong tries leave one, which the right code then uses up. This shows that the limit
      // is five and not four.
      await tryWrong(second, 4)
      await use(second)
    },
  )
})

it.each([
  [1, 'MAINTAINER'],
  [0, 'VISITOR'],
] as const)(
  'signs a phone number in as a repairer only while the repairer is employed (status %i)',
  async (status, roleCode) => {
    const { service, codeFor } = await startService('manager')
    const repairer = repairStaff(service.world.tenant(1)).all()[1]!
    // Changes the stored staff entry itself. With status 0 `userOfPhone` ignores the entry, and
    // the number signs in like any visitor's.
    repairer.status = status
    const { phone } = repairer
    const { user } = await authApi.loginBySms({ phone, smsCode: await codeFor(phone) })
    expect(user.roleCode).toBe(roleCode)
  },
)

it('never gives the session of a visitor to the next one who registers after a restart', async () => {
  const register = async (options: DemoOptions, phone: string) => {
    const sent: string[] = []
    const service = createDemoService({
      ...options,
      password: passwordOf,
      sendSms: (line) => sent.push(line),
    })
    await callAs('manager', service)
    await authApi.smsCode(phone)
    const { token, user } = await authApi.loginBySms({
      phone,
      smsCode: /验证码 (\d{6})/.exec(sent.at(-1)!)![1]!,
    })
    return { service, token, userId: user.userId }
  }
  const first = await register({}, '13712340001')
  const next = await register({ previousService: first.service }, '13712340002')
  // The test depends on this clash of ids. If the two visitors had different ids, refusing the old
  // token would prove nothing about mixing them up.
  expect(next.userId).toBe(first.userId)
  const headers = { Authorization: `Bearer ${first.token}` }
  const reply = await next.service.fetch(new Request('http://localhost/api/v1/user/me', { headers }))
  expect((await reply.json()).code).toBe(2000)
})

describe('a password change', () => {
  /** Signs in a second session, which a password change has to end. */
  async function signInTwice(username: string) {
    // The first session belongs to the client, through `callAs`. The one opened on the next line
    // is held only as a pair of tokens.
    const opened = await startService(username)
    const { token, refreshToken } = await signInTo(opened.service, username)
    const isSignedIn = async () => {
      const send = (path: string, init: RequestInit) =>
        opened.service.fetch(new Request(`http://localhost/api/v1/${path}`, init))
      const replies = await Promise.all([
        send('user/me', { headers: { Authorization: `Bearer ${token}` } }),
        send('auth/refresh', { method: 'POST', body: JSON.stringify({ refreshToken }) }),
      ])
      const codes = await Promise.all(replies.map(async (reply) => (await reply.json()).code))
      // One working token is enough to count as signed in, so `false` means that both the access
      // token and the refresh token are refused.
      return codes.some((code) => code === 0)
    }
    // Proves that the session works before the change. Otherwise, a later `false` could have
    // another cause.
    expect(await isSignedIn()).toBe(true)
    return { ...opened, isSignedIn }
  }

  it.each([
    ['a reset by an administrator', () => userManageApi.resetPwd(3, PASSWORD)],
    [
      'a change in the account’s form',
      () => userManageApi.update({ userId: 3, status: 1, roleCode: 'SELLER', password: PASSWORD }),
    ],
  ])('ends all sessions of the account after %s', async (_, change) => {
    // User 3 in the changes above is `seller01`, the third entry in `people`. The manager then
    // takes over the client, so the password is changed from someone else's session.
    const { service, isSignedIn } = await signInTwice('seller01')
    await callAs('manager', service)
    await change()
    expect(await isSignedIn()).toBe(false)
  })

  it('ends all sessions after a reset by SMS', async () => {
    const { service, codeFor, isSignedIn } = await signInTwice('admin')
    await callAs('manager', service)
    await authApi.recoverPassword({
      phone: OPERATOR,
      smsCode: await codeFor(OPERATOR),
      newPassword: PASSWORD,
    })
    expect(await isSignedIn()).toBe(false)
  })

  it.each([
    [
      'seller01',
      () => authApi.changePassword({ oldPassword: passwordOf('seller01'), newPassword: PASSWORD }),
    ],
    ['admin', () => cloudAdminApi.update({ userId: 1, status: 1, password: PASSWORD })],
  ])('keeps only the session in which users change their own password: %s', async (username, change) => {
    const { isSignedIn } = await signInTwice(username)
    await change()
    expect(await isSignedIn()).toBe(false)
    // The client's own session made the change and must still work, while the second one has
    // ended.
    expect((await authApi.me()).username).toBe(username)
  })
})
