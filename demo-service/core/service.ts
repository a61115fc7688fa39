/*
 * Turns a web `Request` into a `Response`. `fetch` finds the route, `answer` settles who is
 * calling and whether they may, then runs the handler, and the result leaves as a file or in a
 * JSON envelope. Checks end a call by throwing a `Refusal`, which the catch in `fetch` turns into
 * an envelope with its code.
 */
import { randomUUID } from 'node:crypto'
import { hasAnyRight, type Area } from './access'
import { Call, FileReply, isCommerce, type Caller } from './call'
import { FORBIDDEN, NOT_OFFERED, Refusal, refuse, RELOGIN } from './refusal'
import { createRouting, type Match } from './routing'
import { DEMO_TENANT_ID, type Scope, type World } from './world'

export interface ServiceParts {
  world: World
  areas: Area[]
  callerOf: (token: string) => Caller | null
  /** Why a tenant can't use a call at the moment, worded for the caller; undefined when it can. */
  whyClosed: (scope: Scope, path: string, caller: Caller | null) => string | undefined
}

/** Handles requests: identifies the caller, checks access, and wraps the handler's result. */
export function createFetch({ world, areas, callerOf, whyClosed }: ServiceParts) {
  const route = createRouting(areas)

  async function answer(request: Request, url: URL, { access, handler, params }: Match): Promise<unknown> {
    const token = request.headers.get('authorization')?.replace(/^Bearer /, '')
    const caller = token ? callerOf(token) : null
    // An expired token is refused even for reads that are open to guests, so that the client refreshes it.
    const isReadWithToken = !!token && request.method === 'GET'
    if (!caller && (access !== 'guests' || isReadWithToken)) return refuse('登录已失效，请重新登录', RELOGIN)
    const needsRight = access !== 'guests' && access !== 'signed-in'
    if (caller && needsRight && !hasAnyRight(caller, access)) {
      return refuse('当前账号没有该操作的权限', FORBIDDEN)
    }
    // Guests have no tenant of their own and see the demo tenant's records.
    const scope = world.tenant(caller?.tenantId ?? DEMO_TENANT_ID)
    // Platform administrators skip this check, so a closed tenant doesn't shut them out.
    const closedReason = caller?.roleCode !== 'PLATFORM_ADMIN' && whyClosed(scope, url.pathname, caller)
    if (closedReason) return refuse(closedReason)
    const query = Object.fromEntries(url.searchParams)
    const content = await contentOf(request)
    // Runs after the body has arrived and directly before the handler, which thus sees the effects
    // of all actions due by now.
    world.runDue()
    return handler(new Call(scope, caller, params, query, content, request))
  }

  async function fetch(request: Request): Promise<Response> {
    const url = new URL(request.url)
    const match = route(request.method, url.pathname)
    // The two kinds of client read the message under different names. Errors normally travel with
    // status 200 and a code other than 0; only file calls answer them with 400.
    const messageField = isCommerce(request) ? 'message' : 'msg'
    const envelope = (code: number, message: string, data?: unknown) =>
      Response.json(
        { code, [messageField]: message, data: data ?? null, traceId: randomUUID() },
        { status: code && match?.handler.isFileCall ? 400 : 200 },
      )
    try {
      if (!match) return refuse('演示服务尚未提供该功能', NOT_OFFERED)
      // The `await` keeps rejections of the handler inside this try block.
      const data = await answer(request, url, match)
      return data instanceof FileReply ? fileResponse(data) : envelope(0, '', data)
    } catch (error) {
      if (error instanceof Refusal) return envelope(error.code, error.message)
      console.error(`${request.method} ${url.pathname}`, error)
      return envelope(5000, '演示服务处理这个请求时出错')
    }
  }

  return { fetch, route }
}

const fileResponse = ({ bytes, type, headers }: FileReply) =>
  new Response(bytes as BodyInit, {
    headers: { 'Content-Type': type, 'X-Content-Type-Options': 'nosniff', ...headers },
  })

/**
 * An empty body counts as no content. Except for form data, the text is parsed as JSON whatever
 * type it declares, and unreadable text becomes a refusal instead of error 5000.
 */
async function contentOf(request: Request): Promise<unknown> {
  if (request.method === 'GET') return undefined
  const type = request.headers.get('content-type') ?? ''
  if (type.startsWith('multipart/form-data')) return request.formData()
  const text = await request.text()
  if (!text) return undefined
  try {
    return JSON.parse(text)
  } catch {
    return refuse('请求内容无法读取')
  }
}
