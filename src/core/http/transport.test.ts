/*
 * Runs `http` and `ecHttp` against a stubbed global `fetch`, so that building requests, reading
 * replies, time limits and token renewal all go through the real code. A test puts its session
 * into `localStorage`, calls `mockService` with a handler that plays the service, and then checks
 * the outcome, the requests in `sent` and what storage holds. The handlers also change storage or
 * the store in the middle of a request, which is how the tests reproduce sign-ins and sign-outs
 * that happen while a call is under way.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { storageKeys } from '@/core/lib/storage'
import { useAuthStore } from '@/core/session/auth'
import { ApiError, EcApiError } from './errors'
import { formOf } from './form'
import { onSessionExpired } from './tokens'
import { ecHttp, http } from './transport'

type Handler = (path: string, init: RequestInit) => Response | Promise<Response>

let sent: Array<{ path: string; headers: Record<string, string>; body: unknown }>

/** Replaces the service by `handler`, and records each request in `sent`. */
function mockService(handler: Handler): void {
  sent = []
  vi.stubGlobal('fetch', async (path: string, init: RequestInit) => {
    // Recorded before the handler runs, so that requests which fail or get no reply count as well.
    sent.push({ path, headers: init.headers as Record<string, string>, body: init.body })
    return handler(path, init)
  })
}

const json = (body: unknown, status = 200) => Response.json(body, { status })
/**
 * Only the middle part carries data: `exp`, in seconds. `jwt(590)` expires in 590 seconds, and
 * `jwt(-5)` expired five seconds ago.
 */
const jwt = (secondsLeft: number) =>
  `x.${btoa(JSON.stringify({ exp: Math.floor(Date.now() / 1000) + secondsLeft }))}.x`

/**
 * Counts from the latest `mockService` call, which starts a new list.
 */
const refreshes = () => sent.filter(({ path }) => path.endsWith('/auth/refresh')).length

beforeEach(() => {
  setActivePinia(createPinia())
  // The callback is kept outside Pinia, so a new Pinia alone wouldn't remove the one of the
  // previous test.
  onSessionExpired(null)
})

describe('the transport', () => {
  // Replies are functions because the body of a `Response` can be read only once. An `ApiError` in
  // the last column means that the call must fail.
  const cases: Array<[string, () => Response, unknown]> = [
    ['data of a success', () => json({ code: 0, data: { a: 1 } }), { a: 1 }],
    ['null data as undefined', () => json({ code: 0, data: null }), undefined],
    ['null fields as undefined', () => json({ code: 0, data: { rows: null } }), { rows: undefined }],
    ['a body without an envelope', () => json([1, 2]), [1, 2]],
    ['a refusal', () => json({ code: 1001, msg: '不行' }), new ApiError({ code: 1001, msg: '不行' })],
    ['a refusal without a message', () => json({ code: 7 }), new ApiError({ code: 7, msg: '请求失败' })],
    [
      'code 0 with an error status as an error',
      () => json({ code: 0, msg: '坏' }, 500),
      new ApiError({ code: 0, msg: '坏' }),
    ],
    [
      'an error page',
      () => new Response('<html></html>', { status: 502 }),
      new ApiError({ code: 502, msg: '请求失败（HTTP 502）' }),
    ],
    [
      'a web page instead of data as an error',
      () => new Response('<!doctype html><p>欢迎</p>'),
      new ApiError({ code: 200, msg: '请求失败（HTTP 200）' }),
    ],
    [
      'a script that opens a login page as an error',
      () => new Response("<script>top.location.href='http://10.0.0.1/login'</script>"),
      new ApiError({ code: 200, msg: '请求失败（HTTP 200）' }),
    ],
    [
      'an empty response as an error',
      () => new Response(''),
      new ApiError({ code: 200, msg: '请求失败（HTTP 200）' }),
    ],
    [
      'a code that is a text as an error',
      () => json({ code: '0', msg: '文本' }),
      new ApiError({ code: '0' as never, msg: '文本' }),
    ],
  ]

  it.each(cases)('handles %s', async (_name, reply, expected) => {
    mockService(reply)
    // Turns a rejection into a value, so that one table covers successes and failures.
    const outcome = await http.get('/api/v1/x').catch((error: ApiError) => error)
    // Errors are compared by code and message only. `toStrictEqual` is needed for the rest,
    // because `toEqual` would accept `{}` for `{ rows: undefined }`.
    if (expected instanceof ApiError)
      expect(outcome).toMatchObject({ code: expected.code, msg: expected.msg })
    else expect(outcome).toStrictEqual(expected)
  })

  it('accepts code 200 and the field "message" from the commerce services', async () => {
    mockService(() => json({ code: 200, data: 5 }))
    expect(await ecHttp.get('/api/v1/ec/x')).toBe(5)
    // The HTTP status is still 200 here, so the code in the body alone makes this a failure.
    mockService(() => json({ code: 30001, message: '未开通', errCode: 'OPS' }))
    const error = await ecHttp.get('/api/v1/ec/x').catch((reason) => reason)
    expect(error).toBeInstanceOf(EcApiError)
    expect(error).toMatchObject({ code: 30001, msg: '未开通', errCode: 'OPS' })
  })

  it('has different messages for a timeout and a lost connection', async () => {
    mockService(
      (_path, { signal }) =>
        new Promise((resolve, reject) => {
          // The real `fetch` rejects when its signal aborts; the stub has to do that itself.
          signal!.addEventListener('abort', reject)
          setTimeout(resolve, 50, json({ code: 0, data: 'ok' }))
        }),
    )
    // A GET has no files to upload, so the limit stays at 5 ms and ends the call before the reply
    // at 50 ms.
    await expect(http.get('/api/v1/x', {}, { timeout: 5 })).rejects.toMatchObject({
      code: -1,
      msg: '请求超时，请稍后重试',
    })
    const file = new File([new Uint8Array(1_000_000)], '讲解.mp4') // 1 MB adds 10 s to the time limit.
    // The limit is 5 + 1,000,000 / 100 = 10,005 ms, so the reply at 50 ms arrives in time.
    expect(await http.post('/api/v1/x', formOf({ file }), { timeout: 5 })).toBe('ok')
    // Fails without an abort, which is how the transport tells a lost connection from a timeout.
    mockService(() => Promise.reject(new TypeError()))
    await expect(http.get('/api/v1/x')).rejects.toMatchObject({ msg: '无法连接到服务，请确认后端已启动' })
  })
})

describe('the session', () => {
  // The renewal returns no new refresh token, so the stored one has to stay in use.
  const renewing: Handler = (path) =>
    path.endsWith('/refresh') ? json({ code: 0, data: { token: 'new' } }) : json({ code: 0, data: 'ok' })

  it('renews a token that expires soon, once for all waiting requests', async () => {
    localStorage.setItem(storageKeys.access, jwt(590))
    localStorage.setItem(storageKeys.refresh, 'r1')
    mockService(renewing)
    // Five calls go through each transport, so the single renewal must be shared between `http`
    // and `ecHttp`.
    await Promise.all(Array.from({ length: 10 }, (_, i) => (i % 2 ? http : ecHttp).get('/api/v1/x')))
    expect(refreshes()).toBe(1)
    expect(sent.at(-1)!.headers.Authorization).toBe('Bearer new')
    expect(localStorage.getItem(storageKeys.refresh)).toBe('r1')
  })

  it('renews itself after a relogin code and resends the request once, then ends', async () => {
    localStorage.setItem(storageKeys.access, jwt(-5))
    localStorage.setItem(storageKeys.refresh, 'r1')
    const expired = vi.fn()
    onSessionExpired(expired)
    // Refuses the request even with the renewed token, so the second try fails too and the session
    // ends.
    mockService((path, init) =>
      path.endsWith('/refresh') ? renewing(path, init) : json({ code: 401, msg: '过期' }, 401),
    )
    await expect(http.get('/api/v1/x')).rejects.toMatchObject({ code: 2000, msg: '登录已失效，请重新登录' })
    // The expired token is sent once before it is renewed, and no second renewal or third try
    // follows.
    expect(sent.map(({ path }) => path)).toEqual(['/api/v1/x', '/api/v1/auth/refresh', '/api/v1/x'])
    expect(expired).toHaveBeenCalledOnce()
    expect(localStorage.getItem(storageKeys.access)).toBeNull()
  })

  it('continues in both tabs when they renew it at once and a refresh token works only once', async () => {
    localStorage.setItem(storageKeys.access, jwt(-5))
    localStorage.setItem(storageKeys.refresh, 'r1')
    // The service's view of the session. No stored token matches `access` at first, so both tabs
    // are refused and need a renewal.
    const valid = { access: 'none yet', refresh: 'r1' }
    mockService(async (path, { headers, body }) => {
      if (!path.endsWith('/refresh')) {
        const isKnown = (headers as Record<string, string>).Authorization === `Bearer ${valid.access}`
        return isKnown ? json({ code: 0, data: 'ok' }) : json({ code: 2001, msg: '过期' })
      }
      if (JSON.parse(String(body)).refreshToken !== valid.refresh) return json({ code: 2002, msg: '已用过' })
      // Must happen before the wait: the second tab then finds `r1` used up while the first still
      // waits for its new tokens.
      Object.assign(valid, { access: 'a2', refresh: 'r2' })
      await new Promise((resolve) => setTimeout(resolve, 300)) // The refused tab gets its response first.
      return json({ code: 0, data: { token: 'a2', refreshToken: 'r2' } })
    })
    const openTab = async () => {
      // Gives each tab its own copy of the modules and their state, while `localStorage` stays
      // shared, as between real tabs.
      vi.resetModules()
      return (await import('./transport')).http
    }
    const tabs = [await openTab(), await openTab()]
    expect(await Promise.all(tabs.map((tab) => tab.get('/api/v1/x')))).toEqual(['ok', 'ok'])
    // Both tabs tried to renew, and one was refused. That tab must go on with the tokens that the
    // other one stored.
    expect(refreshes()).toBe(2)
    expect(localStorage.getItem(storageKeys.refresh)).toBe('r2')
  })

  it('ends three seconds after signing out when the service does not respond, and is not renewed first', async () => {
    localStorage.setItem(storageKeys.access, jwt(100))
    localStorage.setItem(storageKeys.refresh, 'r1')
    const auth = useAuthStore()
    // `Date` stays real, so the token's remaining time isn't affected by advancing the timers.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    // Restores the timers even if an expectation fails, so that later tests don't hang.
    onTestFinished(() => {
      vi.useRealTimers()
    })
    // Never replies; the request ends only when the transport aborts it.
    mockService((_path, { signal }) => new Promise((_, fail) => signal!.addEventListener('abort', fail)))
    const signingOut = auth.logout()
    await vi.advanceTimersByTimeAsync(2900)
    expect(auth.isLogin).toBe(true)
    await vi.advanceTimersByTimeAsync(100)
    await signingOut
    // A token with 100 seconds left would normally be renewed before a call, but signing out skips
    // that.
    expect([auth.isLogin, refreshes()]).toEqual([false, 0])
  })

  it('stays ended when the user signs out while the token is being renewed', async () => {
    localStorage.setItem(storageKeys.access, jwt(100))
    localStorage.setItem(storageKeys.refresh, 'r1')
    const auth = useAuthStore()
    mockService((path, init) => {
      // The user signs out after the renewal was sent but before its reply arrives, so the new
      // token must not be stored.
      if (path.endsWith('/refresh')) auth.reset()
      return renewing(path, init)
    })
    await http.get('/api/v1/x')
    expect(localStorage.getItem(storageKeys.access)).toBeNull()
    expect(sent.at(-1)!.headers.Authorization).toBeUndefined()
  })

  it.each([
    ['with a refresh token', 'r2'],
    ['without a refresh token', ''],
  ])('of a new user continues %s when a call of the previous user is refused', async (_name, refresh) => {
    const signIn = (userId: number, token: string, refreshToken: string) => {
      localStorage.setItem(storageKeys.user, JSON.stringify({ userId }))
      localStorage.setItem(storageKeys.access, token)
      localStorage.setItem(storageKeys.refresh, refreshToken)
    }
    signIn(1, 'first', 'r1')
    mockService((path, init) => {
      if (path.endsWith('/refresh')) return renewing(path, init)
      // The new user signs in before the refusal arrives, so the stored session is no longer the
      // one that the request was sent with.
      signIn(2, 'second', refresh)
      return json({ code: 2001, msg: '过期' })
    })
    await expect(http.post('/api/v1/x')).rejects.toMatchObject({ code: 2000 })
    // Sending it again would carry out the previous user's request under the new user's token.
    expect(sent.filter(({ path }) => path === '/api/v1/x')).toHaveLength(1)
    // Accepts any token, because the new user's may have been renewed meanwhile.
    expect(localStorage.getItem(storageKeys.access)).toBeTruthy()
  })

  it('continues when it began before the resent call of the previous user was refused', async () => {
    localStorage.setItem(storageKeys.access, 'first')
    onSessionExpired(() => true)
    // One step for each request: the session disappears during the first try, and a new one begins
    // during the second.
    const meanwhile = [
      () => localStorage.removeItem(storageKeys.access),
      () => localStorage.setItem(storageKeys.access, 'second'),
    ]
    mockService(() => {
      meanwhile.shift()!()
      return json({ code: 2000, msg: '未登录' })
    })
    await expect(http.get('/api/v1/x')).rejects.toMatchObject({ code: 2000 })
    expect(localStorage.getItem(storageKeys.access)).toBe('second')
  })

  it('adds the tenant’s header, and lets the browser set the content type of form data', async () => {
    localStorage.setItem(storageKeys.tenant, '12')
    mockService(renewing)
    await http.post('/api/v1/x', new FormData())
    // Compares all headers: a `Content-Type` set here would lack the boundary that the browser
    // generates for the form.
    expect(sent[0]!.headers).toEqual({ 'X-Tenant-Id': '12' })
    // A tenant of "0" counts as none, so its header is left out.
    localStorage.setItem(storageKeys.tenant, '0')
    await http.post('/api/v1/x', {})
    expect(sent[1]!.headers).toEqual({ 'Content-Type': 'application/json' })
  })
})
