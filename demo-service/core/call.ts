import { RELOGIN, refuse } from './refusal'
import type { Scope, World } from './world'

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

/** One request as its handler sees it. Who calls comes from the token, never from header or body. */
export class Call {
  constructor(
    readonly world: World,
    /** The records of the caller's tenant; a guest and the operator look at the demo tenant. */
    readonly scope: Scope,
    readonly caller: Caller | null,
    readonly params: Record<string, string>,
    readonly query: Record<string, string>,
    private readonly content: unknown,
    readonly headers: Headers,
  ) {}

  /** The signed-in user; asks a guest to sign in. */
  get user(): Caller {
    return this.caller ?? refuse('请先登录', RELOGIN)
  }

  /** The JSON body, typed by what the client sends. */
  readonly body = <T extends object = Record<string, unknown>>(): T => {
    const { content } = this
    return (content && typeof content === 'object' && !(content instanceof FormData) ? content : {}) as T
  }

  get form(): FormData {
    return this.content instanceof FormData ? this.content : refuse('请选择要上传的文件')
  }

  readonly may = (code: string): boolean => !!this.caller && holds(this.caller, [code])
}

/** Whether the caller has one of the roles or permission codes; the platform operator has all. */
export const holds = (caller: Caller, wanted: readonly string[]): boolean =>
  caller.roleCode === 'PLATFORM_ADMIN' ||
  wanted.some((right) => right === caller.roleCode || caller.permissions.includes(right))

export interface Handler {
  (call: Call): unknown
  /** Set by `fileCall`. */
  file?: boolean
}

/** The calls of one area, named "METHOD /path/{parameter}". */
export type Area = Record<string, Handler>

/** A file in place of an envelope. */
export class FileReply {
  constructor(
    readonly bytes: Uint8Array | string,
    readonly type: string,
  ) {}
}

/** Marks a call that answers with a file: a browser would keep an envelope as one, so it fails by status. */
export const fileCall = (handler: Handler): Handler => Object.assign(handler, { file: true })
