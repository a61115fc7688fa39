import { pageRows, type PageReply } from '@/core/lib/paging'
import { storageGet, storageKeys } from '@/core/lib/storage'
import type { EcPageQuery, PageQuery } from '@/core/records/common'
import { ApiError, EcApiError, NO_REPLY, isReloginCode, type ErrorDetails } from './errors'
import { noteServiceTime } from './serviceClock'
import { ensureFreshToken, retryAfterRefresh, storedSession, type StoredSession } from './tokens'

const TIME_LIMIT_MS = 30_000
/**
 * The slowest upload that still counts as working: 100 kB/s. Large files extend the time limit accordingly.
 */
const BYTES_PER_MS = 100

export interface RequestOptions {
  /** Query parameters. Undefined and null ones are left out; empty texts are sent. */
  params?: object
  headers?: Record<string, string>
  /** "blob" returns the response body as a file. */
  responseType?: 'blob'
  /** For responses of several megabytes: reads the body as a blob first, so that the page doesn't freeze. */
  isLarge?: boolean
  /** In milliseconds; 30,000 by default. */
  timeout?: number
  /** False: the call neither renews the session nor ends it. */
  affectsSession?: boolean
  /**
   * For calls that guests may send, too. An expired token is renewed first; otherwise the service would treat
   * the signed-in user as a guest.
   */
  forGuests?: boolean
  /** For background calls. If the session has ended, they only fail; other calls open the login page. */
  isBackground?: boolean
  /** Returns the whole response body instead of its `data`. */
  raw?: boolean
  /** Cancels the call, for example when the user leaves the page. */
  signal?: AbortSignal
  /** Replaces the browser's `fetch`, for uploads that report their progress. */
  fetch?: typeof fetch
}

interface HttpRequest extends RequestOptions {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE'
  path: string
  body?: unknown
  /** True for the second try, after which the call fails. */
  resent?: boolean
}

/** The usual body of a response. */
interface Envelope {
  code: number
  msg?: string
  message?: string
  data?: unknown
  traceId?: string
  errCode?: unknown
}

/** Differences between the main and the commerce services. */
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

/** Milliseconds that the files of a form may take to upload. */
function uploadTimeOf(body: unknown): number {
  let bytes = 0
  if (body instanceof FormData) {
    body.forEach((part) => {
      if (part instanceof Blob) bytes += part.size
    })
  }
  return bytes / BYTES_PER_MS
}

/** Headers of every call. They are read from storage each time, so that the newest token is sent. */
export function sessionHeaders(): Record<string, string> {
  const token = storageGet(storageKeys.access)
  const tenant = storageGet(storageKeys.tenant)
  return {
    ...(token && { Authorization: `Bearer ${token}` }),
    ...(tenant && tenant !== '0' && { 'X-Tenant-Id': tenant }),
  }
}

/** Lets the compiler refuse query fields that the list doesn't have, also in spread objects. */
type Only<Filter, Query> = Query & Record<Exclude<keyof Query, keyof Filter>, never>

/** `Paging` holds the query fields of a page; `Rows` is the response field with its rows. */
function createTransport<Paging, Rows extends string>({ successCodes, message, makeError }: Dialect) {
  // A 5xx status isn't a refusal: the service may have saved the change before it failed.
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
    const isJson = body !== undefined && !(body instanceof FormData) && !(body instanceof Blob)
    const stop = new AbortController()
    const timer = setTimeout(() => stop.abort(), (request.timeout ?? TIME_LIMIT_MS) + uploadTimeOf(body))
    request.signal?.addEventListener('abort', () => stop.abort())
    const sentAt = Date.now()
    try {
      const reply = await (request.fetch ?? fetch)(request.path + queryText(request.params), {
        method: request.method,
        headers: {
          ...(isJson && { 'Content-Type': 'application/json' }),
          ...request.headers,
          ...sessionHeaders(),
        },
        body: isJson ? JSON.stringify(body) : (body as BodyInit | undefined),
        signal: stop.signal,
      })
      noteServiceTime(reply, sentAt)
      const { status, ok } = reply
      if (ok && request.responseType === 'blob') return { status, ok, body: await reply.blob() }
      const text = await (request.isLarge ? readLargeText(reply) : reply.text())
      if (request.raw) return { status, ok, body: parseJson(text) ?? text }
      // Anything but JSON comes from a server in between, such as the login page of a public network. The
      // service may still have received the call.
      const json = parseJson(text)
      return { status, ok: ok && json !== undefined, body: json }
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
    const { affectsSession = true, forGuests } = request
    if (affectsSession) await ensureFreshToken(forGuests)
    const session = storedSession()
    const { status, ok, body } = await exchange(request)
    const hasEnvelope = request.responseType !== 'blob' && isEnvelope(body)
    if (ok && (request.raw || !hasEnvelope)) return body
    if (!hasEnvelope) throw makeError({ code: status, msg: `请求失败（HTTP ${status}）` })
    if (ok && successCodes.includes(body.code)) return body.data
    if (affectsSession && isReloginCode(body.code)) return relogin(request, session)
    throw errorFrom(body, status)
  }

  const get = <T>(path: string, query?: object, options?: RequestOptions) =>
    send({ method: 'GET', path, params: query, ...options }) as Promise<T>

  return {
    get,
    /** Loads a list and returns its rows, under any of the names that services use for them. */
    list: async <Row>(path: string, query?: object, options?: RequestOptions) =>
      pageRows(await get<PageReply<Row>>(path, query, options)),
    /** Creates the call for a list with filters. Misspelt filters don't compile. */
    listOf:
      <Row, Filter extends object>(path: string) =>
      async <Query extends Filter>(query?: Only<Filter, Query>) =>
        pageRows(await get<PageReply<Row>>(path, query)),
    /** Creates the call for one page of a list. */
    pageOf:
      <Row, Filter extends object = object>(path: string) =>
      <Query extends Filter & Partial<Paging>>(query: Only<Filter & Paging, Query>) =>
        get<Record<Rows, Row[]> & { total: number }>(path, query),
    post: <T>(path: string, body?: unknown, options?: RequestOptions) =>
      send({ method: 'POST', path, body, ...options }) as Promise<T>,
    put: <T>(path: string, body?: unknown, options?: RequestOptions) =>
      send({ method: 'PUT', path, body, ...options }) as Promise<T>,
    del: <T>(path: string, query?: object, options?: RequestOptions) =>
      send({ method: 'DELETE', path, params: query, ...options }) as Promise<T>,
  }
}

async function readLargeText(reply: Response): Promise<string> {
  const text = await (await reply.blob()).text()
  await new Promise((resolve) => setTimeout(resolve)) // Lets the page react before the text is parsed.
  return text
}

/** Undefined if the text isn't valid JSON. */
function parseJson(text: string): unknown {
  try {
    return withoutNulls(JSON.parse(text))
  } catch {
    return undefined
  }
}

/**
 * Turns every `null` of a response into `undefined`, so that types and defaults only need to handle one of them. The
 * field stays: in `{ ...before, ...reply }` it replaces an old value. A reviver of `JSON.parse` would take three
 * times as long for the tickets of a whole park.
 */
function withoutNulls(value: unknown): unknown {
  if (value === null) return undefined
  if (typeof value === 'object') {
    const fields = value as Record<string, unknown>
    for (const name in fields) fields[name] = withoutNulls(fields[name])
  }
  return value
}

/** Calls the main services: all paths under /api/v1/ except /api/v1/ec/. */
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
