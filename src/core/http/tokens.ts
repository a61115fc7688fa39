import { forgetSession, storageGet, storageKeys, storageSet } from '@/core/lib/storage'

/** A token that ends within this time is renewed before the next request. */
const RENEW_AHEAD_MS = 600_000
const REFRESH_LIMIT_MS = 15_000

type Listener = () => void

let pendingRefresh: Promise<boolean> | null = null
let sessionExpired: Listener = () => {}
let resetSession: Listener = () => {}

export function decodeJwtPayload(token: string): Record<string, unknown> | null {
  try {
    const base64 = token.split('.')[1]!.replace(/-/g, '+').replace(/_/g, '/')
    const bytes = Uint8Array.from(atob(base64.padEnd(Math.ceil(base64.length / 4) * 4, '=')), (character) =>
      character.charCodeAt(0),
    )
    return JSON.parse(new TextDecoder().decode(bytes))
  } catch {
    return null
  }
}

/** -1 when there is no token, or none whose end can be read. */
export function accessTokenMsLeft(): number {
  const expiry = Number(decodeJwtPayload(storageGet(storageKeys.access))?.exp)
  return expiry ? expiry * 1000 - Date.now() : -1
}

/** Renews the tokens; every caller waits for the one request that is under way. */
export function refreshAccessToken(): Promise<boolean> {
  pendingRefresh ??= renew().finally(() => (pendingRefresh = null))
  return pendingRefresh
}

async function renew(): Promise<boolean> {
  const refreshToken = storageGet(storageKeys.refresh)
  if (!refreshToken) return false
  const stop = new AbortController()
  const timer = setTimeout(() => stop.abort(), REFRESH_LIMIT_MS)
  try {
    const reply = await fetch('/api/v1/auth/refresh', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ refreshToken }),
      signal: stop.signal,
    })
    const body = reply.ok ? await reply.json() : null
    if (body?.code !== 0 || typeof body.data?.token !== 'string' || !body.data.token) return false
    // Somebody signed out, or in as another user, while the request was under way.
    if (storageGet(storageKeys.refresh) !== refreshToken) return false
    storageSet(storageKeys.access, body.data.token)
    if (body.data.refreshToken) storageSet(storageKeys.refresh, body.data.refreshToken)
    return true
  } catch {
    return false
  } finally {
    clearTimeout(timer)
  }
}

export async function ensureFreshToken(): Promise<boolean> {
  const left = accessTokenMsLeft()
  if (left < 0 || left >= RENEW_AHEAD_MS || !storageGet(storageKeys.refresh)) return false
  return refreshAccessToken()
}

/** Start-up registers here what opens the login page. */
export function onSessionExpired(callback: unknown): void {
  sessionExpired = typeof callback === 'function' ? (callback as Listener) : () => {}
}

/** The session store registers here how it forgets its user. */
export function onSessionReset(callback: Listener): void {
  resetSession = callback
}

export function expireSession(): void {
  forgetSession()
  resetSession()
  try {
    sessionExpired()
  } catch {
    // The failed call still has to reach its screen.
  }
}

export interface SentRequest {
  resent?: boolean
}

/** Answers a relogin code: renews the session and sends the request once more, or ends the session. */
export async function retryAfterRefresh<Request extends SentRequest, Reply>(
  request: Request | undefined,
  resend: (request: Request) => Promise<Reply>,
  makeError: () => Error,
): Promise<Reply> {
  const renewable = request && !request.resent && storageGet(storageKeys.refresh)
  if (renewable && (await refreshAccessToken())) return resend({ ...request, resent: true })
  expireSession()
  throw makeError()
}
