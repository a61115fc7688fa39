/*
 * Opens the client as its user has it: the real router, stores and transports, against a fresh demo
 * service in the same process. A failure or a late reply is arranged at the border between the two.
 *
 *     const { user } = await openClient('/admin/ticket/type', { as: 'manager' })
 *     await user.click(await screen.findByText('新增票型'))
 */
import userEvent from '@testing-library/user-event'
import { messageConfig } from 'element-plus'
import { createPinia } from 'pinia'
import { onTestFinished, vi } from 'vitest'
import { createApp } from 'vue'
import { createMemoryHistory } from 'vue-router'
import { permissionPoints, type Permission } from '#demo/accounts/permissions'
import { roleOf } from '#demo/accounts/roles'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { createDemoService, type DemoService } from '#demo/index'
import App from '@/app/App.vue'
import { createClientRouter } from '@/app/router'
import { startSession } from '@/app/startSession'
import { storageKeys } from '@/core/lib/storage'
import type { LoginResult } from '@/core/records/accounts'
import { useAuthStore } from '@/core/session/auth'

export { fireEvent, screen, waitFor, within } from '@testing-library/dom'

// On a busy machine a message would fade before anybody looks; `setup.ts` closes them after each test.
messageConfig.duration = 60_000

interface OpenOptions {
  /** A demo account that is signed in already. */
  as?: string
  /** Client and service both live at this local time, for example "2027-03-01 09:30". */
  now?: string
  /** Prepares the service's records, or the network, before the page opens. */
  prepare?: (given: { service: DemoService; network: Network }) => void | Promise<void>
}

type Pass = () => Promise<Response>
export type Network = ReturnType<typeof connect>

/** Also while a test holds the clock. */
const nextTurn = setImmediate

/** Every demo account's password in tests. */
export const passwordOf = (username: string) => `${username}-word`

/**
 * The service does its work, and its answer never arrives:
 * `network.intercept('/api/v1/refund/apply', loseReply)`.
 */
export async function loseReply(pass: Pass): Promise<never> {
  await pass()
  throw new TypeError('lost on the way back')
}

/**
 * The same, and the record can't be read either, until what this gives is called:
 * `const reconnect = loseTrack(network, '/api/v1/refund/apply', '/api/v1/refund/list')`.
 */
export function loseTrack(network: Network, write: string, record: string): () => void {
  const undo = [
    network.intercept(write, (pass) => {
      undo.push(network.disconnect(record))
      return loseReply(pass)
    }),
  ]
  return () => undo.forEach((one) => one())
}

/** The park's time on a reply, which this machine's clock may miss: `network.intercept(path, dated('2027-03-10T09:00'))`. */
export const dated = (time: string | Date) => async (pass: Pass) => {
  const reply = await pass()
  return new Response(reply.body, { headers: { date: new Date(time).toUTCString() } })
}

/** Fails, like a browser's call, once its sender doesn't wait any longer. */
const givenUp = (signal: AbortSignal | null | undefined) =>
  new Promise<never>((_, fail) =>
    signal?.addEventListener('abort', () => fail(new DOMException('aborted', 'AbortError'))),
  )

/** Stands between client and service, in place of the network. */
export function connect(service: DemoService) {
  const interceptors = new Set<{ path: string; act: (pass: Pass) => Promise<Response> }>()
  const calls: string[] = []
  let working = 0

  vi.stubGlobal('fetch', async (path: string, init?: RequestInit) => {
    if (path === '/settings.json') return Response.json(service.settings)
    calls.push(`${init?.method ?? 'GET'} ${path}`)
    const pass = () => {
      working++
      return service.fetch(new Request(`http://localhost${path}`, init)).finally(() => working--)
    }
    const interceptor = [...interceptors].findLast((one) => path.startsWith(one.path))
    const answer = interceptor ? interceptor.act(pass) : pass()
    return Promise.race([answer, givenUp(init?.signal)])
  })
  onTestFinished(() => void vi.unstubAllGlobals())

  /** Decides what becomes of the calls to a path from now on; gives what undoes it. */
  function intercept(path: string, act: (pass: Pass) => Promise<Response>) {
    const interceptor = { path, act }
    interceptors.add(interceptor)
    return () => void interceptors.delete(interceptor)
  }

  /** Waits until the service has answered, and the client has heard it. */
  async function answered() {
    for (let idle = 0; idle < 50; idle = working ? 0 : idle + 1)
      await new Promise((resolve) => nextTurn(resolve))
  }

  return {
    /** "METHOD path?query" of every call so far. */
    calls,
    intercept,
    answered,
    /** Moves a held clock on. Every second the service answers first: else its calls would be given up. */
    async goOn(seconds: number) {
      for (let second = 0; second < seconds; second++) {
        await answered()
        await vi.advanceTimersByTimeAsync(1000)
      }
      await answered()
    },
    /** As if the service were not running. */
    disconnect: (path = '/') => intercept(path, () => Promise.reject(new TypeError('no connection'))),
  }
}

/** What the client logs of a failure that the test arranged; in the report it would look like a real one. */
export function hearLog(level: 'error' | 'warn') {
  const log = vi.spyOn(console, level).mockReturnValue()
  onTestFinished(() => log.mockRestore())
  return log
}

export async function signedIn(service: DemoService, username: string): Promise<LoginResult> {
  const reply = await service.fetch(
    new Request('http://localhost/api/v1/auth/login', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ username, password: passwordOf(username) }),
    }),
  )
  return (await reply.json()).data
}

/** Unticks a right in the tree of a role. */
export function takeRight({ world }: DemoService, right: Permission, roleCode = 'SCENIC_ADMIN'): void {
  const role = roleOf(world.platform, { tenantId: DEMO_TENANT_ID, roleCode })!
  const taken = permissionPoints.filter(({ code }) => code === right).map(({ id }) => id)
  role.points = role.points.filter((id) => !taken.includes(id))
}

/** Connects the client's calls to a service and signs a demo account in, without any screen. */
export async function callAs(username: string, service = createDemoService({ password: passwordOf })) {
  connect(service)
  const { token, tenant } = await signedIn(service, username)
  localStorage.setItem(storageKeys.access, token)
  localStorage.setItem(storageKeys.tenant, String(tenant?.tenantId ?? ''))
  return service
}

export async function openClient(path: string, { as, now, prepare }: OpenOptions = {}) {
  if (now) {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(now.replace(' ', 'T')) })
    onTestFinished(() => void vi.useRealTimers())
  }
  const messages: string[] = []
  const service = createDemoService({ password: passwordOf, tell: (line) => messages.push(line) })
  const network = connect(service)
  await prepare?.({ service, network })

  const history = createMemoryHistory()
  history.replace(path)
  const router = createClientRouter(history)
  const app = createApp(App).use(createPinia())
  const auth = useAuthStore()
  if (as) auth.persist(await signedIn(service, as))
  const stop = startSession(app, router)
  const host = document.body.appendChild(document.createElement('div'))
  app.use(router).mount(host)
  onTestFinished(() => {
    stop()
    app.unmount()
  })
  await router.isReady()

  /** What left the service: SMS codes. */
  return { router, auth, service, network, messages, user: quickTypist() }
}

/** After a scan: some scanners end with a second Enter, which presses nothing. */
export const handRests = () => new Promise((resolve) => setTimeout(resolve, 200))

/**
 * Screens know a scanner by its pace, which a busy machine can't keep. So the time of the keys stands
 * still while they are typed: what is typed in one go has come at once.
 */
function quickTypist() {
  const user = userEvent.setup()
  const atOnce =
    <Args extends unknown[]>(type: (...args: Args) => Promise<void>) =>
    async (...args: Args) => {
      const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now())
      await type(...args).finally(() => clock.mockRestore())
    }
  return { ...user, keyboard: atOnce(user.keyboard), type: atOnce(user.type) }
}
