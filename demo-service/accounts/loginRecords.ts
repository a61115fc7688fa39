/*
 * Keeps a record of each sign-in by a known user, ends sessions and turns the records into rows
 * for display. `recordLogin` wraps the actual sign-in and links its record to the new session by
 * id. `endSession` later uses that id to note the time of signing out. `loginView` derives the
 * result, the location and the duration from the stored fields.
 */
import type { LoginResult } from '../../src/core/records/accounts'
import type { LoginRecord } from '../../src/core/records/cloud'
import { formatDateTime } from '../../src/core/lib/dates'
import type { Call } from '../core/call'
import { Refusal } from '../core/refusal'
import { platformWide, records, type Scope } from '../core/world'
import { sessions, users, type User } from './users'

interface StoredLogin {
  recordId: number
  userId: number
  terminal: string
  ip: string
  /** When the user signed in. */
  loginTime: number
  /** The session that was started; missing when the sign-in was refused. */
  sessionId?: string
  /**
   * Set by `endSession`. Without it, the view shows neither a sign-out time nor a duration.
   */
  logoutTime?: number
  failReason?: string
}

export const loginRecords = platformWide(records<StoredLogin>('recordId'))

/** Runs a sign-in and records it, also when it is refused. Unknown user names aren't recorded. */
export function recordLogin(
  { scope, headers }: Call,
  { user, terminal = 'pc' }: { user?: User; terminal?: string },
  enter: () => LoginResult,
): LoginResult {
  const note = (end: Partial<StoredLogin>) => {
    const ip = headers.get('x-real-ip') ?? '127.0.0.1'
    if (user) loginRecords(scope).add({ userId: user.userId, terminal, ip, loginTime: scope.now(), ...end })
  }
  try {
    const result = enter()
    // Relies on `enter` having just added its session as the last in the table. Nothing may add
    // another session between these two lines.
    note({ sessionId: sessions(scope).all().at(-1)?.sessionId })
    return result
  } catch (error) {
    // Only refusals are recorded as failed sign-ins. Other errors pass through without a record,
    // and both kinds are thrown again so that the caller still gets them.
    if (error instanceof Refusal) note({ failReason: error.message })
    throw error
  }
}

export function endSession(scope: Scope, sessionId: string): void {
  sessions(scope).remove(sessionId)
  // A session without a login record is simply removed.
  const [record] = loginRecords(scope).where((one) => one.sessionId === sessionId)
  if (record) record.logoutTime = scope.now()
}

/** Ends all sessions of a user, except the given one. */
export function endSessionsOf(scope: Scope, { userId }: User, exceptId?: string): void {
  for (const { sessionId } of sessions(scope).where((one) => one.userId === userId)) {
    // Without `exceptId`, no id matches it and all of the user's sessions end.
    if (sessionId !== exceptId) endSession(scope, sessionId)
  }
}

const THIS_MACHINE = /^(127\.|::1$)/
const LOCAL_NETWORK = /^(10\.|192\.168\.|172\.(1[6-9]|2\d|3[01])\.|169\.254\.|f[cd]|fe80:)/i

function locationOf(ip: string): string {
  if (THIS_MACHINE.test(ip)) return '本机'
  return LOCAL_NETWORK.test(ip) ? '局域网' : '公网'
}

/**
 * Shows at most two units and drops the rest: 3,725,000 ms gives 1 hour 2 minutes, 125,000 ms
 * gives 2 minutes 5 seconds.
 */
function durationOf(milliseconds: number): string {
  const seconds = Math.floor(milliseconds / 1000)
  const hours = Math.floor(seconds / 3600)
  const minutes = Math.floor(seconds / 60) % 60
  if (hours) return `${hours} 小时 ${minutes} 分`
  return minutes ? `${minutes} 分 ${seconds % 60} 秒` : `${seconds} 秒`
}

/**
 * Names are looked up when the record is shown, so a renamed account appears under its present
 * name. A record counts as successful exactly when it has a session id.
 */
export function loginView(scope: Scope, record: StoredLogin): LoginRecord {
  const { userId, terminal, ip, loginTime, logoutTime, sessionId, failReason } = record
  const { username, realName } = users(scope).get(userId)
  return {
    username,
    realName,
    terminal,
    ip,
    location: locationOf(ip),
    loginTime: formatDateTime(loginTime),
    logoutTime: logoutTime ? formatDateTime(logoutTime) : undefined,
    durationText: logoutTime ? durationOf(logoutTime - loginTime) : undefined,
    result: sessionId ? 1 : 0,
    resultDesc: sessionId ? '成功' : '失败',
    failReason,
  }
}
