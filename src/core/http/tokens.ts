import { clearSession, storageGet, storageGetJson, storageKeys, storageSet } from '@/core/lib/storage'
import type { SessionUser } from '@/core/records/accounts'

/** A token that expires within this time is renewed before the next request. */
const RENEW_AHEAD_MS = 600_000
const REFRESH_LIMIT_MS = 15_000
/** How long to wait for the new tokens of another tab when this tab's renewal was refused. */
const OTHER_TAB_MS = 2000

/**
 * Called when the session has ended; `isReading` is true when the refused call was a GET. Returns whether the
 * open page continues, for a guest or with a new session.
 */
type ExpiredHandler = (isReading: boolean) => boolean | Promise<boolean>

const defaultHandler: ExpiredHandler = () => false

let pendingRefresh: Promise<boolean> | null = null
let handleExpired = defaultHandler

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

/** Milliseconds until the access token expires, negative afterwards; -1 without a readable token. */
export function accessTokenMsLeft(): number {
  const expiry = Number(decodeJwtPayload(storageGet(storageKeys.access))?.exp)
  return expiry ? expiry * 1000 - Date.now() : -1
}

/** Renews the tokens and returns whether that worked. Simultaneous callers share one request. */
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
    // During the request the user signed out, another user signed in, or another tab renewed the tokens.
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

/**
 * Renews a token that expires soon. An expired one is renewed only with `alsoExpired`; otherwise it is
 * renewed once the service refuses it.
 */
export async function ensureFreshToken(alsoExpired = false): Promise<boolean> {
  const msLeft = accessTokenMsLeft()
  const isDue = msLeft < RENEW_AHEAD_MS && (msLeft >= 0 || alsoExpired)
  if (!isDue || !storageGet(storageKeys.refresh)) return false
  return refreshAccessToken()
}

/** Token and user of the stored session; `userId` is undefined for a guest. */
export const storedSession = () => ({
  token: storageGet(storageKeys.access),
  userId: storageGetJson<SessionUser>(storageKeys.user)?.userId,
})

export type StoredSession = ReturnType<typeof storedSession>

/** Whether the same user has a new token by now. After a guest's request, any user counts as the same. */
function hasNewToken(before: StoredSession): boolean {
  const { token, userId } = storedSession()
  const isSameUser = before.userId === undefined || userId === before.userId
  return token !== '' && token !== before.token && isSameUser
}

/** Whether another user has signed in since. */
function isTakenOver({ userId }: StoredSession): boolean {
  const now = storedSession()
  return userId !== undefined && now.token !== '' && now.userId !== userId
}

/**
 * All tabs share one stored session. When two of them renew it at once and each refresh token works only
 * once, the service refuses the slower tab. The new token is then in local storage, or arrives there soon.
 */
async function renewedByOtherTab(before: StoredSession): Promise<boolean> {
  const deadline = Date.now() + OTHER_TAB_MS
  while (storedSession().token === before.token && Date.now() < deadline)
    await new Promise((resolve) => setTimeout(resolve, 50))
  return hasNewToken(before)
}

/** Sets what happens to the open page when the session ends; called at start-up. */
export function onSessionExpired(callback: ExpiredHandler | null): void {
  handleExpired = callback ?? defaultHandler
}

/** Ends the session. Returns whether the open page continues. */
export async function expireSession(isReading = false): Promise<boolean> {
  clearSession()
  try {
    return await handleExpired(isReading)
  } catch {
    return false // The screen must get the error of its call, not the one thrown here.
  }
}

async function renewSession(before: StoredSession): Promise<boolean> {
  if (!storageGet(storageKeys.refresh)) return false
  return (await refreshAccessToken()) || renewedByOtherTab(before)
}

export interface SentRequest {
  method: string
  /** True for the second try, after which the call fails. */
  resent?: boolean
  /** A background call, which only fails and never ends the session. */
  isBackground?: boolean
}

/**
 * Handles a response that says the session has ended: renews the session and sends the request once more. If
 * the session can't be renewed, it ends. The request is then sent once more only if the open page continues
 * and the request is a GET, or a machine such as the kiosk has signed in again by itself.
 */
export async function retryAfterRefresh<Request extends SentRequest, Reply>(
  request: Request,
  before: StoredSession,
  resend: (request: Request) => Promise<Reply>,
  makeError: () => Error,
): Promise<Reply> {
  const isReading = request.method === 'GET'
  const isRenewed = !request.resent && (hasNewToken(before) || (await renewSession(before)))
  // Never send the request for another user, and never end a session that began after the request.
  if (isTakenOver(before) || (!isRenewed && hasNewToken(before))) throw makeError()
  if (!isRenewed) {
    const pageContinues = !request.isBackground && (await expireSession(isReading))
    const canResend = !request.resent && (isReading || hasNewToken(before))
    if (!pageContinues || !canResend) throw makeError()
  }
  return resend({ ...request, resent: true })
}
