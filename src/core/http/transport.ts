import { pageRows, type PageReply } from '@/core/lib/paging'
import { storageGet, storageKeys } from '@/core/lib/storage'
import type { EcPageQuery, PageQuery } from '@/core/records/common'
import { ApiError, EcApiError, NO_REPLY, isReloginCode, type ErrorDetails } from './errors'
import { noteServiceTime } from './serviceClock'
import { ensureFreshToken, retryAfterRefresh, storedSession, type StoredSession } from './tokens'

const TIME_LIMIT_MS = 30_000
/** Of a slow line that still sends: a video needs minutes before the service can answer at all. */
const BYTES_PER_MS = 100

export interface RequestOptions {
  /** Sent in the query; a field without a value is left out, an empty text is sent. */
  params?: object
  headers?: Record<string, string>
  /** "blob" for a file: the body is handed over as it came. */
  responseType?: 'blob'
  /** For megabytes of records: read aside, so that the page goes on meanwhile. */
  isLarge?: boolean
  /** Milliseconds; replaces the usual 30 s. */
  timeout?: number
  /** False sends the call for the session as it stands, which is neither renewed nor ended by it. */
  renews?: boolean
  /** Guests may send it too: whose session has ended would be taken for one of them, so it is renewed first. */
  forGuests?: boolean
  /** Nobody asked for this call: it fails quietly where another would end the session and lead to sign-in. */
  aside?: boolean
  /** Hands the whole body over, envelope included. */
  raw?: boolean
  /** Ends the call early, as when its page is left. */
  signal?: AbortSignal
  /** Sends in place of the browser's own, for an upload that reports its progress. */
  fetch?: typeof fetch
}

interface HttpRequest extends RequestOptions {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE'
  path: string
  body?: unknown
  resent?: boolean
}

interface Envelope {
  code: number
  msg?: string
  message?: string
  data?: unknown
  traceId?: string
  errCode?: unknown
}

/** How the two families of services differ. */
interface Dialect {
  successCodes: readonly number[]
  message: 'msg' | 'message'
  makeError: (details: ErrorDetails) => ApiError
}

const isEnvelope = (body: unknown): body is Envelope =>
  typeof body === 'object' && body !== null && !Array.isArray(body) && 'code' in body

export function queryText(params: object = {}): string {
  const query = new URLSearchParams()
  for (const [key, value] of Object.entries(params)) {
    if (value !== undefined && value !== null) query.set(key, String(value))
  }
  const text = query.toString()
  return text && '?' + text
}

function sendingTime(body: unknown): number {
  let bytes = 0
  if (body instanceof FormData) body.forEach((part) => (bytes += part instanceof Blob ? part.size : 0))
  return bytes / BYTES_PER_MS
}

/** The headers of every call, read afresh so that a request carries the newest token. */
export function sessionHeaders(): Record<string, string> {
  const token = storageGet(storageKeys.access)
  const tenant = storageGet(storageKeys.tenant)
  return {
    ...(token && { Authorization: `Bearer ${token}` }),
    ...(tenant && tenant !== '0' && { 'X-Tenant-Id': tenant }),
  }
}

/** What is given holds these filters and no others, also where a screen spreads its own into them. */
type Only<Filter, Given> = Given & Record<Exclude<keyof Given, keyof Filter>, never>

/** `Paging` asks for a page, whose rows come as `Rows`. */
function createTransport<Paging, Rows extends string>({ successCodes, message, makeError }: Dialect) {
  // Hosts in front of the service answer without an envelope, and a service that broke down (5xx) may
  // have done its work before: neither is a refusal.
  const errorFrom = (envelope: Envelope, status: number) =>
    makeError({
      code: envelope.code,
      msg: envelope[message],
      refused: status < 500,
      traceId: envelope.traceId,
      data: envelope.data,
      errCode: envelope.errCode,
    })

  const relogin = (request: HttpRequest, session: StoredSession) =>
    retryAfterRefresh(request, session, send, () =>
      makeError({ code: 2000, msg: '登录已失效，请重新登录', refused: true }),
    )

  async function exchange(request: HttpRequest): Promise<{ status: number; ok: boolean; body: unknown }> {
    const { body } = request
    const json = body !== undefined && !(body instanceof FormData) && !(body instanceof Blob)
    const stop = new AbortController()
    const timer = setTimeout(() => stop.abort(), (request.timeout ?? TIME_LIMIT_MS) + sendingTime(body))
    request.signal?.addEventListener('abort', () => stop.abort())
    const sentAt = Date.now()
    try {
      const reply = await (request.fetch ?? fetch)(request.path + queryText(request.params), {
        method: request.method,
        headers: {
          ...(json && { 'Content-Type': 'application/json' }),
          ...request.headers,
          ...sessionHeaders(),
        },
        body: json ? JSON.stringify(body) : (body as BodyInit | undefined),
        signal: stop.signal,
      })
      noteServiceTime(reply, sentAt)
      const { status, ok } = reply
      if (ok && request.responseType === 'blob') return { status, ok, body: await reply.blob() }
      const text = await (request.isLarge ? readAside(reply) : reply.text())
      if (request.raw) return { status, ok, body: parsed(text) ?? text }
      // The service speaks JSON. A web page, a script or nothing at all comes from a host in front of it,
      // such as the sign-in page of a public network: nobody knows what became of the call.
      const answer = parsed(text)
      return { status, ok: ok && answer !== undefined, body: answer }
    } catch {
      throw makeError({
        code: NO_REPLY,
        msg: stop.signal.aborted ? '请求超时，请稍后重试' : '无法连接到服务，请确认后端已启动',
      })
    } finally {
      clearTimeout(timer)
    }
  }

  async function send(request: HttpRequest): Promise<unknown> {
    const { renews = true, forGuests } = request
    if (renews) await ensureFreshToken(forGuests)
    const session = storedSession()
    const { status, ok, body } = await exchange(request)
    if (ok && (request.raw || request.responseType === 'blob' || !isEnvelope(body))) return body
    if (!isEnvelope(body) || request.responseType === 'blob')
      throw makeError({ code: status, msg: `请求失败（HTTP ${status}）` })
    if (ok && successCodes.includes(body.code)) return body.data
    if (renews && isReloginCode(body.code)) return relogin(request, session)
    throw errorFrom(body, status)
  }

  const get = <T>(path: string, query?: object, options?: RequestOptions) =>
    send({ method: 'GET', path, params: query, ...options }) as Promise<T>

  return {
    get,
    /** The rows of a list, whatever the reply calls them; none for a reply without any. */
    list: async <Row>(path: string, query?: object, options?: RequestOptions) =>
      pageRows(await get<PageReply<Row>>(path, query, options)),
    /** The call for a list with filters: a misspelt one would filter nothing, and doesn't compile. */
    listOf:
      <Row, Filter extends object>(path: string) =>
      async <Given extends Filter>(query?: Only<Filter, Given>) =>
        pageRows(await get<PageReply<Row>>(path, query)),
    /** The same for a list that comes in pages. */
    pageOf:
      <Row, Filter extends object = object>(path: string) =>
      <Given extends Filter & Partial<Paging>>(query: Only<Filter & Paging, Given>) =>
        get<Record<Rows, Row[]> & { total: number }>(path, query),
    post: <T>(path: string, body?: unknown, options?: RequestOptions) =>
      send({ method: 'POST', path, body, ...options }) as Promise<T>,
    put: <T>(path: string, body?: unknown, options?: RequestOptions) =>
      send({ method: 'PUT', path, body, ...options }) as Promise<T>,
    del: <T>(path: string, query?: object, options?: RequestOptions) =>
      send({ method: 'DELETE', path, params: query, ...options }) as Promise<T>,
  }
}

async function readAside(reply: Response): Promise<string> {
  const text = await (await reply.blob()).text()
  await new Promise((resolve) => setTimeout(resolve)) // It still has to be parsed, which takes as long.
  return text
}

function parsed(text: string): unknown {
  try {
    return withoutNulls(JSON.parse(text))
  } catch {
    return undefined
  }
}

/**
 * A service may send `null` for what another one leaves out: here both are missing. `JSON.parse` could do it too,
 * but would hold the page three times as long for the tickets of a whole park.
 */
function withoutNulls(value: unknown): unknown {
  if (value === null) return undefined
  if (typeof value === 'object') {
    const parts = value as Record<string, unknown>
    for (const name in parts) if (withoutNulls(parts[name]) === undefined) delete parts[name]
  }
  return value
}

/** Calls the main services, everything under /api/v1/ but /api/v1/ec/. */
export const http = createTransport<PageQuery, 'rows'>({
  successCodes: [0],
  message: 'msg',
  makeError: (details) => new ApiError(details),
})

/** Calls the commerce services under /api/v1/ec/. */
export const ecHttp = createTransport<EcPageQuery, 'list'>({
  successCodes: [0, 200],
  message: 'message',
  makeError: (details) => new EcApiError(details),
})
