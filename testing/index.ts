/*
 * Opens the client as a user's browser does: with the real router, stores and HTTP calls, against a new demo service
 * in the same process. Tests can make single calls fail or answer late.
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

// On a busy machine a message would close before the test finds it. `setup.ts` closes them after each test.
messageConfig.duration = 60_000

interface OpenOptions {
  /** The demo account that is signed in when the page opens. */
  as?: string
  /** Date and time of client and service, for example "2027-03-01 09:30". */
  now?: string
  /** Changes the service's records, or the network, before the page opens. */
  prepare?: (context: { service: DemoService; network: Network }) => void | Promise<void>
}

type Forward = () => Promise<Response>
export type Network = ReturnType<typeof connect>

/** The real function, also while a test uses fake timers. */
const nextTurn = setImmediate

/** The password of each demo account in tests. */
export const passwordOf = (username: string) => `${username}-word`

/**
 * The service handles the call, but its reply is lost:
 * `network.intercept('/api/v1/refund/apply', loseReply)`.
 */
export async function loseReply(forward: Forward): Promise<never> {
  await forward()
  throw new TypeError('lost on the way back')
}

/**
 * Like `loseReply`; calls that read the record fail as well, until the returned function is called:
 * `const reconnect = loseReplyAndRecord(network, '/api/v1/refund/apply', '/api/v1/refund/list')`.
 */
export function loseReplyAndRecord(network: Network, writePath: string, readPath: string): () => void {
  const undo = [
    network.intercept(writePath, (forward) => {
      undo.push(network.disconnect(readPath))
      return loseReply(forward)
    }),
  ]
  return () => undo.forEach((stopIntercepting) => stopIntercepting())
}

/** Replies with another time than this machine's: `network.intercept(path, withReplyTime('2027-03-10T09:00'))`. */
export const withReplyTime = (time: string | Date) => async (forward: Forward) => {
  const reply = await forward()
  return new Response(reply.body, { headers: { date: new Date(time).toUTCString() } })
}

/** Rejects when the client aborts the call, as `fetch` does. */
const rejectOnAbort = (signal: AbortSignal | null | undefined) =>
  new Promise<never>((_, fail) =>
    signal?.addEventListener('abort', () => fail(new DOMException('aborted', 'AbortError'))),
  )

/** Replaces `fetch`: the client's calls go to this service. */
export function connect(service: DemoService) {
  const interceptors = new Set<{ path: string; respond: (forward: Forward) => Promise<Response> }>()
  const calls: string[] = []
  let openRequests = 0

  vi.stubGlobal('fetch', async (path: string, init?: RequestInit) => {
    if (path === '/settings.json') return Response.json(service.settings)
    calls.push(`${init?.method ?? 'GET'} ${path}`)
    const forward = () => {
      openRequests++
      return service.fetch(new Request(`http://localhost${path}`, init)).finally(() => openRequests--)
    }
    const interceptor = [...interceptors].findLast((candidate) => path.startsWith(candidate.path))
    const response = interceptor ? interceptor.respond(forward) : forward()
    return Promise.race([response, rejectOnAbort(init?.signal)])
  })
  onTestFinished(() => {
    vi.unstubAllGlobals()
  })

  /**
   * From now on, `respond` handles the calls whose path begins with `path`. It can pass them on to the service with
   * `forward`. Returns a function that undoes this.
   */
  function intercept(path: string, respond: (forward: Forward) => Promise<Response>) {
    const interceptor = { path, respond }
    interceptors.add(interceptor)
    return () => {
      interceptors.delete(interceptor)
    }
  }

  /** Waits until the service has answered, and the client has had 50 turns of the event loop to handle the replies. */
  async function answered() {
    let idleTurns = 0
    while (idleTurns < 50) {
      await new Promise((resolve) => nextTurn(resolve))
      idleTurns = openRequests ? 0 : idleTurns + 1
    }
  }

  return {
    /** "METHOD path?query" of every call so far. */
    calls,
    intercept,
    answered,
    /** Advances fake timers. The service answers before each second, or the client would abort its calls. */
    async advance(seconds: number) {
      for (let second = 0; second < seconds; second++) {
        await answered()
        await vi.advanceTimersByTimeAsync(1000)
      }
      await answered()
    },
    /** Calls fail as if the service were not running. */
    disconnect: (path = '/') => intercept(path, () => Promise.reject(new TypeError('no connection'))),
  }
}

/** Keeps the log of failures that a test causes out of the report, and returns it. */
export function silenceLog(level: 'error' | 'warn') {
  const log = vi.spyOn(console, level).mockReturnValue()
  onTestFinished(() => log.mockRestore())
  return log
}

/** Signs a demo account in at the service, and returns its response. The client doesn't use it by itself. */
export async function signInTo(service: DemoService, username: string): Promise<LoginResult> {
  const reply = await service.fetch(
    new Request('http://localhost/api/v1/auth/login', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ username, password: passwordOf(username) }),
    }),
  )
  return (await reply.json()).data
}

/** Removes a permission from a role. */
export function removePermission(
  { world }: DemoService,
  permission: Permission,
  roleCode = 'SCENIC_ADMIN',
): void {
  const role = roleOf(world.platform, { tenantId: DEMO_TENANT_ID, roleCode })!
  const removedIds = permissionPoints.filter(({ code }) => code === permission).map(({ id }) => id)
  role.points = role.points.filter((id) => !removedIds.includes(id))
}

/** Connects the client's calls to a service and signs a demo account in, without any screen. */
export async function callAs(username: string, service = createDemoService({ password: passwordOf })) {
  connect(service)
  const { token, tenant } = await signInTo(service, username)
  localStorage.setItem(storageKeys.access, token)
  localStorage.setItem(storageKeys.tenant, String(tenant?.tenantId ?? ''))
  return service
}

/** Opens a page of the client, and closes it after the test. The head of this file shows an example. */
export async function openClient(path: string, { as, now, prepare }: OpenOptions = {}) {
  if (now) {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(now.replace(' ', 'T')) })
    onTestFinished(() => {
      vi.useRealTimers()
    })
  }
  const messages: string[] = []
  const service = createDemoService({ password: passwordOf, sendSms: (line) => messages.push(line) })
  const network = connect(service)
  await prepare?.({ service, network })

  const history = createMemoryHistory()
  history.replace(path)
  const router = createClientRouter(history)
  const app = createApp(App).use(createPinia())
  const auth = useAuthStore()
  if (as) auth.persist(await signInTo(service, as))
  const stop = startSession(app, router)
  const host = document.body.appendChild(document.createElement('div'))
  app.use(router).mount(host)
  onTestFinished(() => {
    stop()
    app.unmount()
  })
  await router.isReady()

  // `messages` are the SMS that the service has sent, for example with a code.
  return { router, auth, service, network, messages, user: setupFastUser() }
}

/** Waits after a scan. The client ignores Enter for a moment, because some scanners send it twice. */
export const waitAfterScan = () => new Promise((resolve) => setTimeout(resolve, 200))

/**
 * Screens recognise a scanner by its typing speed, which a busy machine can't reach. So `performance.now()` stands
 * still while a test types: all keys of one call arrive at the same time.
 */
function setupFastUser() {
  const user = userEvent.setup()
  const atOnce =
    <Args extends unknown[]>(type: (...args: Args) => Promise<void>) =>
    async (...args: Args) => {
      const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now())
      await type(...args).finally(() => clock.mockRestore())
    }
  return { ...user, keyboard: atOnce(user.keyboard), type: atOnce(user.type) }
}
