import { forgetSession, storageGet, storageGetJson, storageKeys, storageSet } from '@/core/lib/storage'
import type { SessionUser } from '@/core/records/accounts'

/** A token that ends within this time is renewed before the next request. */
const RENEW_AHEAD_MS = 600_000
const REFRESH_LIMIT_MS = 15_000
/** How much later than the refusal here the new tokens of another tab may come. */
const OTHER_TAB_MS = 2000

/**
 * Learns that the session is over, and whether the call that met its end only wanted to read. Answers
 * whether the open page goes on for a guest.
 */
type SessionEnd = (reading: boolean) => boolean | Promise<boolean>

const noGuests: SessionEnd = () => false

let pendingRefresh: Promise<boolean> | null = null
let sessionExpired = noGuests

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
    // Meanwhile somebody signed out, or in as another user, or another tab was quicker.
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

/** One that has ended already is usually renewed once the service refuses it. */
export async function ensureFreshToken(alsoEnded = false): Promise<boolean> {
  const left = accessTokenMsLeft()
  if (left >= RENEW_AHEAD_MS || (left < 0 && !alsoEnded) || !storageGet(storageKeys.refresh)) return false
  return refreshAccessToken()
}

/** The session that a request is sent for. */
export const storedSession = () => ({
  token: storageGet(storageKeys.access),
  userId: storageGetJson<SessionUser>(storageKeys.user)?.userId,
})

export type StoredSession = ReturnType<typeof storedSession>

/** What a guest began goes on for whoever signed in since. */
function hasNewToken(before: StoredSession): boolean {
  const { token, userId } = storedSession()
  const isSameUser = before.userId === undefined || userId === before.userId
  return token !== '' && token !== before.token && isSameUser
}

/** Whether somebody else has signed in since. */
function isTakenOver({ userId }: StoredSession): boolean {
  const now = storedSession()
  return userId !== undefined && now.token !== '' && now.userId !== userId
}

/**
 * All tabs renew one stored session. Where each refresh token serves once, the service refuses the slower
 * tab, whose session is as good as ever: its new token is in the storage, or about to come there.
 */
async function renewedByOtherTab(before: StoredSession): Promise<boolean> {
  const lastLook = Date.now() + OTHER_TAB_MS
  while (storedSession().token === before.token && Date.now() < lastLook)
    await new Promise((resolve) => setTimeout(resolve, 50))
  return hasNewToken(before)
}

/** Start-up registers here what becomes of the open page. */
export function onSessionExpired(callback: SessionEnd | null): void {
  sessionExpired = callback ?? noGuests
}

export async function expireSession(reading = false): Promise<boolean> {
  forgetSession()
  try {
    return await sessionExpired(reading)
  } catch {
    return false // The failed call still has to reach its screen.
  }
}

export interface SentRequest {
  method: string
  resent?: boolean
  aside?: boolean
}

/**
 * Answers a relogin code: renews the session and sends the request once more, or ends the session. On a
 * page that is open to guests, what only reads is then sent once more for a guest; where a machine signed in
 * anew by itself, anything is.
 */
export async function retryAfterRefresh<Request extends SentRequest, Reply>(
  request: Request,
  before: StoredSession,
  resend: (request: Request) => Promise<Reply>,
  makeError: () => Error,
): Promise<Reply> {
  const reading = request.method === 'GET'
  const renewed =
    !request.resent &&
    (hasNewToken(before) ||
      (storageGet(storageKeys.refresh) !== '' &&
        ((await refreshAccessToken()) || (await renewedByOtherTab(before)))))
  // The call isn't sent in their name, and a late refusal doesn't end a session that began since.
  if (isTakenOver(before) || (!renewed && hasNewToken(before))) throw makeError()
  const goesOn =
    renewed ||
    (!request.aside && (await expireSession(reading)) && !request.resent && (reading || hasNewToken(before)))
  if (goesOn) return resend({ ...request, resent: true })
  throw makeError()
}
