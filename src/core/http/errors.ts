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
  refused?: boolean
  traceId?: string
  data?: unknown
  errCode?: unknown
}

/** What every failed call raises. `msg` is fit to be shown. */
export class ApiError extends Error {
  override name = 'ApiError'
  readonly code: number
  readonly msg: string
  /**
   * The service itself said no, and nothing was done. After any other failure nobody knows: the call may
   * have gone through all the same, and is sent again under its old key, or looked up first.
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

/** Tells "refused" from "unknown" for whatever a call raised. */
export const isRefusal = (error: unknown): error is ApiError => error instanceof ApiError && error.refused
