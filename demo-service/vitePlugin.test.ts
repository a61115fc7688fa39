import { expect, it, vi } from 'vitest'
import type { DashboardSummary } from '@/core/records/reports'
import { newestService } from './vitePlugin'

/** The demonstration as it runs for days, its clock and its code in the test's hand. */
async function run() {
  vi.spyOn(console, 'log').mockReturnValue()
  vi.useFakeTimers({ toFake: ['Date', 'setInterval'], now: Date.parse('2027-03-09T17:00:00+08:00') })
  let code = await import('./index')
  const current = newestService(async () => code)
  const call = async <Data>(path: string, token?: string, body?: object): Promise<Data> => {
    const request = new Request(`http://localhost/api/v1/${path}`, {
      method: body ? 'POST' : 'GET',
      headers: token ? { Authorization: `Bearer ${token}` } : {},
      body: JSON.stringify(body),
    })
    return (await (await (await current()).fetch(request)).json()).data
  }
  const change = async () => {
    vi.resetModules()
    code = await import('./index')
  }
  const { password } = (await current()).settings.demoAccounts.find(({ username }) => username === 'manager')!
  const signIn = () => call<Tokens>('auth/login', undefined, { username: 'manager', password })
  return { call, change, signIn }
}

interface Tokens {
  token: string
  refreshToken: string
}

it('tells of today on each day, also to whoever was signed in when it began', async () => {
  const { call, signIn } = await run()
  const { token, refreshToken } = await signIn()
  const board = (token: string) => call<DashboardSummary>('report/dashboard', token)
  const before = await board(token)
  let renewed = { token, refreshToken }
  for (let day = 10; day < 20; day++) {
    // A wall screen asks all night.
    vi.setSystemTime(Date.parse(`2027-03-${day}T00:00:01+08:00`))
    renewed = await call<Tokens>('auth/refresh', undefined, renewed)
    await board(renewed.token)
    vi.setSystemTime(Date.parse(`2027-03-${day}T17:00:00+08:00`))
    renewed = await call<Tokens>('auth/refresh', undefined, renewed)
    const { today } = await board(renewed.token)
    expect(today!.qty).toBeGreaterThan(before.today!.qty! / 2)
  }
  expect(await signIn()).toHaveProperty('token')
})

it('keeps its developer signed in when its code changes', async () => {
  const { call, change, signIn } = await run()
  const { token } = await signIn()
  await change()
  expect(await call('user/me', token)).toMatchObject({ username: 'manager' })
})
