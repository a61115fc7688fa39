import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { runnerImport, type Connect, type Plugin } from 'vite'
import type { DemoService } from './index'

/** Room for the largest videos that screens may send. One that is a little larger is refused with a sentence. */
const LARGEST_BODY = 120 * 1024 * 1024

/**
 * Serves /api/v1/ on the client's own origin, for development and for `npm start`: the demo service,
 * or the platform service that PLATFORM_SERVICE names (for example http://10.0.0.5:8080).
 */
export function platformService(): Plugin {
  if (process.env.VITEST) return { name: 'platform-service' } // Tests start services of their own.
  const target = process.env.PLATFORM_SERVICE
  if (target) {
    const passedOn = { target, changeOrigin: true }
    const proxy = { '/api/v1': passedOn, '/uploads': passedOn }
    return { name: 'platform-service', config: () => ({ server: { proxy }, preview: { proxy } }) }
  }
  return {
    name: 'platform-service',
    // The development server gives the newest code each time, the same object as long as nothing changed.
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
    const asksSettings = path === '/settings.json'
    if (!asksSettings && !path.startsWith('/api/v1/')) return next()
    if (Number(request.headers['content-length'] ?? 0) > LARGEST_BODY) {
      response.statusCode = 413
      return void response.end()
    }
    current()
      .then((service) => (asksSettings ? Response.json(service.settings) : service.fetch(toRequest(request))))
      .then((reply) => send(reply, response))
      .catch(next)
  })
}

/**
 * Changed code starts the service anew, and so does each new day: today is full of visitors. Open pages go on, with
 * their sessions and the passwords that stand on them.
 */
export function newestService(load: () => Promise<Code>): () => Promise<DemoService> {
  // Browser tests count their own sales: with ALONE=1 nobody else buys, and midnight takes nothing away.
  const alone = !!process.env.ALONE
  let code: Code
  let day: string
  let service: DemoService | undefined
  // In its time also while nobody calls: an order must not lapse before its payment is taken.
  setInterval(() => service?.world.endDue(), 1000).unref()

  return async () => {
    const newest = await load()
    if (service && newest === code && (alone || service.world.platform.day() === day)) return service
    if (service) console.log('  演示数据重新开始')
    code = newest
    const known = service?.settings.demoAccounts
    service = code.createDemoService({
      tell: (line) => console.log(`  ${line}`),
      password: (username) => known?.find((account) => account.username === username)?.password,
      pastDays: 365,
      hoursAhead: alone ? 0 : 24,
      before: service,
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
