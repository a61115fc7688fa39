/*
 * Runs the restarting service through several days under a faked clock, then swaps in freshly
 * imported code. One session is carried through all of it, which shows that restarts don't sign
 * users out. Requests go straight to the service's fetch, without a Vite server.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import type { LoginResult } from '@/core/records/accounts'
import type { DashboardSummary } from '@/core/records/reports'
import { newestService } from './vitePlugin'

it('restarts every day and after code changes, and keeps users signed in', async () => {
  const log = vi.spyOn(console, 'log').mockReturnValue()
  // Other timers and promises stay real, so awaited requests still finish.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval'] })
  onTestFinished(() => {
    vi.useRealTimers()
    log.mockRestore()
  })
  const setTime = (time: string) => vi.setSystemTime(`2027-03-${time}:00+08:00`)

  setTime('09T17:00')
  let code = await import('./index')
  // The arrow function reads the variable at each call, so assigning to code below is what the
  // service sees as a code change.
  const current = newestService(async () => code)
  const call = async <Data>(path: string, token: string, body?: object): Promise<Data> => {
    const headers = { Authorization: `Bearer ${token}` }
    const init = body ? { method: 'POST', body: JSON.stringify(body) } : { headers }
    const reply = await (await current()).fetch(new Request(`http://localhost/api/v1/${path}`, init))
    return (await reply.json()).data
  }
  const { username, password } = (await current()).settings.demoAccounts[1]!
  let session = await call<LoginResult>('auth/login', '', { username, password })
  const ticketsSold = async () => {
    // Each refresh replaces the session, so the next one starts from the newest tokens.
    session = await call<LoginResult>('auth/refresh', '', session)
    return (await call<DashboardSummary>('report/dashboard', session.token)).today!.qty!
  }
  const usual = await ticketsSold()
  for (let day = 10; day < 13; day++) {
    setTime(`${day}T00:00`) // A wall display sends requests all night.
    await ticketsSold()
    setTime(`${day}T17:00`)
    expect(await ticketsSold()).toBeGreaterThan(usual / 2)
  }

  // Without this, the import would return the same cached module object and nothing would restart.
  vi.resetModules()
  code = await import('./index')
  expect(await call('user/me', session.token)).toMatchObject({ username })
  expect(await call('auth/login', '', { username, password })).toHaveProperty('token')
})
