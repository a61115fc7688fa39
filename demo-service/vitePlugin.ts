import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { runnerImport, type Connect, type Plugin } from 'vite'

const LARGEST_BODY = 30 * 1024 * 1024

/**
 * Serves /api/v1/ on the client's own origin, for development and for `npm start`: the demo service,
 * or the platform service that PLATFORM_SERVICE names (for example http://10.0.0.5:8080).
 */
export function platformService(): Plugin {
  if (process.env.VITEST) return { name: 'platform-service' } // Tests start services of their own.
  const target = process.env.PLATFORM_SERVICE
  if (target) {
    const proxy = { '/api/v1': { target, changeOrigin: true } }
    return { name: 'platform-service', config: () => ({ server: { proxy }, preview: { proxy } }) }
  }
  const mount = async (middlewares: Connect.Server) => {
    middlewares.use(await demoMiddleware())
  }
  return {
    name: 'platform-service',
    configureServer: ({ middlewares }) => mount(middlewares),
    configurePreviewServer: ({ middlewares }) => mount(middlewares),
  }
}

async function demoMiddleware(): Promise<Connect.NextHandleFunction> {
  const { module } = await runnerImport<typeof import('./index')>(`${import.meta.dirname}/index.ts`)
  const service = module.createDemoService({
    tell: (line) => console.log(`  ${line}`),
    pastDays: 365,
  })
  console.log('\n  演示账号（在登录页点击卡片即可登录）：')
  for (const { username, password, role } of service.settings.demoAccounts) {
    console.log(`  ${username.padEnd(12)}${password.padEnd(12)}${role}`)
  }

  return (request, response, next) => {
    const path = request.url ?? '/'
    if (path === '/settings.json') return void answerJson(response, service.settings)
    if (!path.startsWith('/api/v1/')) return next()
    if (Number(request.headers['content-length'] ?? 0) > LARGEST_BODY) {
      response.statusCode = 413
      return void response.end()
    }
    service
      .fetch(toRequest(request))
      .then((reply) => send(reply, response))
      .catch(next)
  }
}

function answerJson(response: ServerResponse, value: unknown): void {
  response.setHeader('Content-Type', 'application/json')
  response.end(JSON.stringify(value))
}

function toRequest(request: IncomingMessage): Request {
  const { method = 'GET', url = '/', headers } = request
  const hasBody = method !== 'GET' && method !== 'HEAD'
  return new Request(`http://${headers.host ?? 'localhost'}${url}`, {
    method,
    headers: Object.entries(headers).map(([name, value]): [string, string] => [name, String(value)]),
    ...(hasBody && { body: Readable.toWeb(request) as ReadableStream, duplex: 'half' }),
  } as RequestInit)
}

async function send(reply: Response, response: ServerResponse): Promise<void> {
  response.statusCode = reply.status
  reply.headers.forEach((value, name) => response.setHeader(name, value))
  response.end(Buffer.from(await reply.arrayBuffer()))
}
