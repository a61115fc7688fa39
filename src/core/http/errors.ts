/** Envelope codes that mean: this session is over. */
export const RELOGIN_CODES = [2000, 2001, 2002, 401] as const

/** Further codes that screens act on. */
export const ERROR_CODES = {
  SHIFT_ALREADY_OPEN: 3208,
  MERCHANT_OPS_CLOSED: [403, 30001],
} as const

/** `code` of an error that stands for "no reply at all". */
export const NO_REPLY = -1

export const isReloginCode = (code: unknown): boolean => (RELOGIN_CODES as readonly unknown[]).includes(code)

export interface ErrorDetails {
  code: number
  msg?: string
  traceId?: string
  data?: unknown
  errCode?: unknown
}

/** What every failed call raises. `msg` is fit to be shown. */
export class ApiError extends Error {
  override name = 'ApiError'
  readonly code: number
  readonly msg: string
  readonly traceId?: string
  readonly data?: unknown

  constructor(details: ErrorDetails) {
    const msg = details.msg || '请求失败'
    super(msg)
    this.code = details.code
    this.msg = msg
    this.traceId = details.traceId
    this.data = details.data
  }
}

/** The same for the commerce services, whose envelope has one field more. */
export class EcApiError extends ApiError {
  override name = 'EcApiError'
  readonly errCode?: unknown

  constructor(details: ErrorDetails) {
    super(details)
    this.errCode = details.errCode
  }
}

/** The sentence to show for a failure: the service's own, else the one for this action. */
export const messageOf = (error: unknown, fallback: string): string =>
  error instanceof ApiError ? error.msg : fallback

/** No reply, or a host in front of the service that got none. */
const UNANSWERED = [NO_REPLY, 502, 503, 504]

/** Whether the service itself said no. After any other failure the call may have gone through all the same. */
export const isRefusal = (error: unknown): error is ApiError =>
  error instanceof ApiError && !UNANSWERED.includes(error.code)
