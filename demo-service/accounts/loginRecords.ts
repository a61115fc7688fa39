import type { LoginResult } from '../../src/core/records/accounts'
import type { LoginRecord } from '../../src/core/records/cloud'
import { formatDateTime } from '../../src/core/lib/dates'
import type { Call } from '../core/call'
import { Refusal } from '../core/refusal'
import { platformWide, records, type Scope } from '../core/world'
import { sessions, users, type User } from './users'

interface KeptLogin {
  recordId: number
  userId: number
  terminal: string
  ip: string
  since: number
  /** What began with it, unless it was refused. */
  sessionId?: string
  until?: number
  failReason?: string
}

export const loginRecords = platformWide(records<KeptLogin>('recordId'))

/** Writes a sign-in down, also one that is refused. Who has no account leaves no record. */
export function recorded(
  { scope, headers }: Call,
  { user, terminal = 'pc' }: { user?: User; terminal?: string },
  enter: () => LoginResult,
): LoginResult {
  const note = (end: Partial<KeptLogin>) => {
    const ip = headers.get('x-real-ip') ?? '127.0.0.1'
    if (user) loginRecords(scope).add({ userId: user.userId, terminal, ip, since: scope.now(), ...end })
  }
  try {
    const result = enter()
    note({ sessionId: sessions(scope).all().at(-1)?.sessionId })
    return result
  } catch (error) {
    if (error instanceof Refusal) note({ failReason: error.message })
    throw error
  }
}

export function endSession(scope: Scope, sessionId: string): void {
  sessions(scope).remove(sessionId)
  const [record] = loginRecords(scope).where((one) => one.sessionId === sessionId)
  if (record) record.until = scope.now()
}

/** Wherever somebody is signed in, but for one session that may go on. */
export function endSessionsOf(scope: Scope, { userId }: User, kept?: string): void {
  for (const { sessionId } of sessions(scope).where((one) => one.userId === userId)) {
    if (sessionId !== kept) endSession(scope, sessionId)
  }
}

const THIS_MACHINE = /^(127\.|::1$)/
const LOCAL_NETWORK = /^(10\.|192\.168\.|172\.(1[6-9]|2\d|3[01])\.|169\.254\.|f[cd]|fe80:)/i

const placeOf = (ip: string) => (THIS_MACHINE.test(ip) ? '本机' : LOCAL_NETWORK.test(ip) ? '局域网' : '公网')

function lengthOf(milliseconds: number): string {
  const seconds = Math.floor(milliseconds / 1000)
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60]
  if (hours) return `${hours} 小时 ${minutes} 分`
  return minutes ? `${minutes} 分 ${seconds % 60} 秒` : `${seconds} 秒`
}

export function showLogin(scope: Scope, record: KeptLogin): LoginRecord {
  const { userId, terminal, ip, since, until, sessionId, failReason } = record
  const { username, realName } = users(scope).get(userId)
  return {
    username,
    realName,
    terminal,
    ip,
    location: placeOf(ip),
    loginTime: formatDateTime(since),
    logoutTime: until ? formatDateTime(until) : undefined,
    durationText: until ? lengthOf(until - since) : undefined,
    result: sessionId ? 1 : 0,
    resultDesc: sessionId ? '成功' : '失败',
    failReason,
  }
}
