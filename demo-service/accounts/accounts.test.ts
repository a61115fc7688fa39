import { describe, expect, it } from 'vitest'
import { callAs, passwordOf, signedIn } from '#testing'
import { authApi } from '@/core/api/accounts'
import { userManageApi } from '@/core/api/staff'
import { cloudAdminApi } from '@/core/api/cloud'
import { createDemoService } from '../index'
import { repairStaff } from '../repairs/staffBook'

const PASSWORD = 'Welle60718'
const OPERATOR = '13900010001'

/** A service whose clock and SMS codes are in the test's hand. */
async function open(username: string) {
  const clock = { now: Date.parse('2027-03-01T09:00:00+08:00') }
  const sent: string[] = []
  const service = createDemoService({
    password: passwordOf,
    now: () => clock.now,
    tell: (line) => sent.push(line),
  })
  await callAs(username, service)
  const codeFor = async (phone: string) => {
    await authApi.smsCode(phone)
    return /验证码 (\d{6})/.exec(sent.at(-1)!)![1]!
  }
  return { service, clock, codeFor }
}

describe('an SMS code', () => {
  it.each([
    ['sign-in', (smsCode: string) => authApi.loginBySms({ phone: OPERATOR, smsCode })],
    [
      'a new password',
      (smsCode: string) => authApi.recoverPassword({ phone: OPERATOR, smsCode, newPassword: PASSWORD }),
    ],
  ])('is spent after five wrong tries at %s, and the next one comes a minute later', async (_, use) => {
    const { clock, codeFor } = await open('manager')
    const tryWrong = async (code: string, times: number) => {
      const wrong = code === '123456' ? '654321' : '123456'
      for (let i = 0; i < times; i++) await expect(use(wrong)).rejects.toThrow('验证码错误或已过期')
    }
    const first = await codeFor(OPERATOR)
    await tryWrong(first, 5)
    await expect(use(first)).rejects.toThrow('验证码错误或已过期')
    await expect(codeFor(OPERATOR)).rejects.toThrow('请一分钟后再重新获取')

    clock.now += 60_000
    const second = await codeFor(OPERATOR)
    await tryWrong(second, 4)
    await use(second)
  })
})

it.each([
  [1, 'MAINTAINER'],
  [0, 'VISITOR'],
] as const)('opens a repairer’s account by SMS only while he works here (%i)', async (status, roleCode) => {
  const { service, codeFor } = await open('manager')
  const repairer = repairStaff(service.world.tenant(1)).all()[1]!
  repairer.status = status
  const { phone } = repairer
  const { user } = await authApi.loginBySms({ phone, smsCode: await codeFor(phone) })
  expect(user.roleCode).toBe(roleCode)
})

describe('a new password', () => {
  /** Somebody else who knew the old one. */
  async function enter(username: string) {
    const opened = await open(username)
    const { token, refreshToken } = await signedIn(opened.service, username)
    const isIn = async () => {
      const ask = (path: string, init: RequestInit) =>
        opened.service.fetch(new Request(`http://localhost/api/v1/${path}`, init))
      const replies = await Promise.all([
        ask('user/me', { headers: { Authorization: `Bearer ${token}` } }),
        ask('auth/refresh', { method: 'POST', body: JSON.stringify({ refreshToken }) }),
      ])
      const codes = await Promise.all(replies.map(async (reply) => (await reply.json()).code))
      return codes.some((code) => code === 0)
    }
    expect(await isIn()).toBe(true)
    return { ...opened, isIn }
  }

  it.each([
    ['a reset', () => userManageApi.resetPwd(3, PASSWORD)],
    [
      'the account’s form',
      () => userManageApi.update({ userId: 3, status: 1, roleCode: 'SELLER', password: PASSWORD }),
    ],
  ])('signs out who came in with the old one: %s', async (_, change) => {
    const { service, isIn } = await enter('seller01')
    await callAs('manager', service)
    await change()
    expect(await isIn()).toBe(false)
  })

  it('by SMS does the same', async () => {
    const { service, codeFor, isIn } = await enter('admin')
    await callAs('manager', service)
    await authApi.recoverPassword({
      phone: OPERATOR,
      smsCode: await codeFor(OPERATOR),
      newPassword: PASSWORD,
    })
    expect(await isIn()).toBe(false)
  })

  it.each([
    [
      'seller01',
      () => authApi.changePassword({ oldPassword: passwordOf('seller01'), newPassword: PASSWORD }),
    ],
    ['admin', () => cloudAdminApi.update({ userId: 1, status: 1, password: PASSWORD })],
  ])('leaves only the session that changed its own: %s', async (username, change) => {
    const { isIn } = await enter(username)
    await change()
    expect(await isIn()).toBe(false)
    expect((await authApi.me()).username).toBe(username)
  })
})
