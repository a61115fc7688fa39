import type { Right } from '../accounts/roles'
import { holds } from './access'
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

/** One request as its handler sees it. Who calls comes from the token, never from header or body. */
export class Call {
  constructor(
    /** The records of the caller's tenant; a guest and the operator look at the demo tenant. */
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

  /** The shop's services answer in a dialect of their own. */
  get commerce(): boolean {
    return isCommerce(this.request)
  }

  /** The signed-in user; asks a guest to sign in. */
  get user(): Caller {
    return this.caller ?? refuse('请先登录', RELOGIN)
  }

  get form(): FormData {
    return this.content instanceof FormData ? this.content : refuse('请选择要上传的文件')
  }

  /** Whatever the request says, not looked at yet: some of the client's writes put their fields into the query. */
  get input(): Record<string, unknown> {
    const { content, query } = this
    if (content instanceof FormData) return { ...query, ...Object.fromEntries(content) }
    return { ...query, ...(content && typeof content === 'object' ? content : {}) }
  }

  /** The body as it came, for the few that are a list and no record. */
  get body(): unknown {
    return this.content
  }

  /** What the request may say, and nothing else: `read({ name: text(40), priceCent: cents })`. */
  readonly read = <T extends object>(fields: Fields<T>): T => fieldsFrom(this.input, fields, this)

  readonly may = (right: Right): boolean => !!this.caller && holds(this.caller, [right])
}

export interface Handler {
  (call: Call): unknown
  /** Set by `fileCall`. */
  file?: boolean
}

/** A file in place of an envelope. */
export class FileReply {
  constructor(
    readonly bytes: Uint8Array | string,
    readonly type: string,
    readonly headers: Record<string, string> = {},
  ) {}
}

/** Marks a call that answers with a file: a browser would keep an envelope as one, so it fails by status. */
export const fileCall = (handler: Handler): Handler => Object.assign(handler, { file: true })
