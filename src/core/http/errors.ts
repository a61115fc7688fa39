/** Response codes that mean the session has ended. */
export const RELOGIN_CODES = [2000, 2001, 2002, 401] as const

/** Other response codes that screens handle. */
export const ERROR_CODES = {
  SHIFT_ALREADY_OPEN: 3208,
  MERCHANT_OPS_CLOSED: [403, 30001],
} as const

/** `code` of an `ApiError` when no response arrived: a timeout or a lost connection. */
export const NO_REPLY = -1

export const isReloginCode = (code: unknown): boolean => (RELOGIN_CODES as readonly unknown[]).includes(code)

export interface ErrorDetails {
  code: number
  msg?: string
  refused?: boolean
  traceId?: string
  data?: unknown
  errCode?: unknown
}

/** Thrown by every failed call. `msg` can be shown to the user. */
export class ApiError extends Error {
  override name = 'ApiError'
  readonly code: number
  readonly msg: string
  /**
   * True when the service rejected the call and changed nothing. After any other failure the change may have
   * been saved: send it again with the same key, or load the record first.
   */
  readonly refused: boolean
  readonly traceId?: string
  readonly data?: unknown

  constructor(details: ErrorDetails) {
    const msg = details.msg || '请求失败'
    super(msg)
    this.code = details.code
    this.msg = msg
    this.refused = details.refused ?? false
    this.traceId = details.traceId
    this.data = details.data
  }
}

/** Thrown by the commerce services, whose responses also have `errCode`. */
export class EcApiError extends ApiError {
  override name = 'EcApiError'
  readonly errCode?: unknown

  constructor(details: ErrorDetails) {
    super(details)
    this.errCode = details.errCode
  }
}

/** The text to show for an error: the service's message, or `fallback` for any other error. */
export const messageOf = (error: unknown, fallback: string): string =>
  error instanceof ApiError ? error.msg : fallback

/** Whether the service rejected the call. After any other error the change may have been saved. */
export const isRefusal = (error: unknown): error is ApiError => error instanceof ApiError && error.refused
