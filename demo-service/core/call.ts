import type { Right } from '../accounts/roles'
import { hasAnyRight } from './access'
import { fieldsFrom, type Fields } from './input'
import { refuse, RELOGIN } from './refusal'
import type { Scope } from './world'

export interface Caller {
  userId: number
  username: string
  realName: string
  phone: string
  roleCode: string
  /** Null for the platform operator. */
  tenantId: number | null
  permissions: string[]
  sessionId: string
}

export const isCommerce = ({ url }: Request): boolean => new URL(url).pathname.startsWith('/api/v1/ec/')

/** One request, as passed to its handler. The caller comes from the token, never from a header or the body. */
export class Call {
  constructor(
    /** The records of the caller's tenant. Guests and the platform operator get the demo tenant. */
    readonly scope: Scope,
    readonly caller: Caller | null,
    readonly params: Record<string, string>,
    readonly query: Record<string, string>,
    private readonly content: unknown,
    private readonly request: Request,
  ) {}

  get headers(): Headers {
    return this.request.headers
  }

  /** Commerce calls (`/api/v1/ec/`) name the fields of their responses differently. */
  get isCommerce(): boolean {
    return isCommerce(this.request)
  }

  /** The signed-in user. Refuses a guest with the code on which the client shows the login page. */
  get user(): Caller {
    return this.caller ?? refuse('请先登录', RELOGIN)
  }

  get form(): FormData {
    return this.content instanceof FormData ? this.content : refuse('请选择要上传的文件')
  }

  /** The unchecked fields of query and body: the client sends the fields of some writes in the query. */
  get input(): Record<string, unknown> {
    const { content, query } = this
    if (content instanceof FormData) return { ...query, ...Object.fromEntries(content) }
    return { ...query, ...(content && typeof content === 'object' ? content : {}) }
  }

  /** The unchecked body, for the few calls that send a list instead of a record. */
  get body(): unknown {
    return this.content
  }

  /**
   * Reads and checks the described fields and drops all others: `read({ name: text(40), priceCent: cents })`.
   */
  readonly read = <T extends object>(fields: Fields<T>): T => fieldsFrom(this.input, fields, this)

  readonly hasRight = (right: Right): boolean => !!this.caller && hasAnyRight(this.caller, [right])
}

export interface Handler {
  (call: Call): unknown
  /** Set by `fileCall`. */
  isFileCall?: boolean
}

/** Sent as it is, without the JSON envelope of other responses. */
export class FileReply {
  constructor(
    readonly bytes: Uint8Array | string,
    readonly type: string,
    readonly headers: Record<string, string> = {},
  ) {}
}

/**
 * Marks a call that responds with a file. It fails with an HTTP status, because a browser would save the JSON
 * of a refusal as the file.
 */
export const fileCall = (handler: Handler): Handler => Object.assign(handler, { isFileCall: true })
