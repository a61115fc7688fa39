import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { runnerImport, type Connect, type Plugin } from 'vite'
import type { DemoService } from './index'

/** 120 MB: above the limit for videos, so that one slightly too large still gets a readable refusal. */
const MAX_BODY_BYTES = 120 * 1024 * 1024

/**
 * Serves /api/v1/ on the client's own origin, for development and for `npm start`: the demo service,
 * or the platform service that PLATFORM_SERVICE names (for example http://10.0.0.5:8080).
 */
export function platformService(): Plugin {
  if (process.env.VITEST) return { name: 'platform-service' } // Tests start services of their own.
  const target = process.env.PLATFORM_SERVICE
  if (target) {
    const proxyOptions = { target, changeOrigin: true }
    const proxy = { '/api/v1': proxyOptions, '/uploads': proxyOptions }
    return { name: 'platform-service', config: () => ({ server: { proxy }, preview: { proxy } }) }
  }
  return {
    name: 'platform-service',
    // The development server returns the same module object until the code changes.
    configureServer: (server) => mount(server.middlewares, () => server.ssrLoadModule(CODE) as Promise<Code>),
    async configurePreviewServer({ middlewares, config }) {
      const { module } = await runnerImport<Code>(CODE, { resolve: { alias: config.resolve.alias } })
      await mount(middlewares, async () => module)
    },
  }
}

type Code = typeof import('./index')
const CODE = `${import.meta.dirname}/index.ts`

async function mount(middlewares: Connect.Server, load: () => Promise<Code>): Promise<void> {
  const current = newestService(load)
  const { demoAccounts } = (await current()).settings
  console.log('\n  演示账号（在登录页点击卡片即可登录）：')
  for (const { username, password, role } of demoAccounts) {
    console.log(`  ${username.padEnd(12)}${password.padEnd(12)}${role}`)
  }

  middlewares.use((request, response, next) => {
    const path = request.url ?? '/'
    const isSettings = path === '/settings.json'
    if (!isSettings && !path.startsWith('/api/v1/')) return next()
    if (Number(request.headers['content-length'] ?? 0) > MAX_BODY_BYTES) {
      response.statusCode = 413
      response.end()
      return
    }
    current()
      .then((service) => (isSettings ? Response.json(service.settings) : service.fetch(toRequest(request))))
      .then((reply) => send(reply, response))
      .catch(next)
  })
}

/**
 * Restarts the service when its code has changed, and every day, so that the seeded sales reach up to today.
 * Sessions and passwords stay valid, so open pages go on working.
 */
export function newestService(load: () => Promise<Code>): () => Promise<DemoService> {
  // ALONE=1 is for end-to-end tests, which count their own sales: no simulated visitors, no restart at midnight.
  const isAlone = !!process.env.ALONE
  let code: Code
  let day: string
  let service: DemoService | undefined
  // Runs due actions even without requests. Run late, a payment would find its order already expired.
  setInterval(() => service?.world.runDue(), 1000).unref()

  return async () => {
    const newest = await load()
    if (service && newest === code && (isAlone || service.world.platform.day() === day)) return service
    if (service) console.log('  演示数据重新开始')
    code = newest
    const accounts = service?.settings.demoAccounts
    service = code.createDemoService({
      sendSms: (line) => console.log(`  ${line}`),
      password: (username) => accounts?.find((account) => account.username === username)?.password,
      pastDays: 365,
      hoursAhead: isAlone ? 0 : 24,
      previousService: service,
    })
    day = service.world.platform.day()
    return service
  }
}

function toRequest(request: IncomingMessage): Request {
  const { method = 'GET', url = '/', headers } = request
  const hasBody = method !== 'GET' && method !== 'HEAD'
  const ip = request.socket.remoteAddress?.replace('::ffff:', '') ?? ''
  return new Request(`http://${headers.host ?? 'localhost'}${url}`, {
    method,
    headers: Object.entries({ ...headers, 'x-real-ip': ip }).map(([name, value]): [string, string] => [
      name,
      String(value),
    ]),
    ...(hasBody && { body: Readable.toWeb(request) as ReadableStream, duplex: 'half' }),
  } as RequestInit)
}

async function send(reply: Response, response: ServerResponse): Promise<void> {
  response.statusCode = reply.status
  reply.headers.forEach((value, name) => response.setHeader(name, value))
  response.end(Buffer.from(await reply.arrayBuffer()))
}
