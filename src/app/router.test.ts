/*
 * Checks where navigation ends for guests, for signed-in users and for users whose session ends on
 * the way. Most tests open the whole client on the demo service and read the current route of its
 * router. Expired sessions are simulated by intercepted replies, and other tabs by storage events.
 * One test builds its own router, since it must act in the middle of the first navigation.
 */
import { createPinia } from 'pinia'
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { createApp } from 'vue'
import { createMemoryHistory } from 'vue-router'
import { createDemoService } from '#demo/index'
import { silenceLog, openClient, passwordOf, screen, signInTo, waitFor, type Network } from '#testing'
import { useAuthStore } from '@/core/session/auth'
import { createClientRouter } from './router'
import { startSession } from './startSession'

async function openedPath(path: string, as?: string) {
  const { router } = await openClient(path, { as })
  // The router sets the title only after a navigation that succeeded, so a title shows that all
  // redirects are done.
  await waitFor(() => expect(document.title).not.toBe(''))
  return router.currentRoute.value.fullPath
}

describe('the router', () => {
  // Redirects come before the sign-in check: `/ec/platform/tenant` first becomes `/cloud/tenant`,
  // and that path is then put into the login address. An unknown path keeps its address, and needs
  // no sign-in.
  it.each([
    ['/', '/ec/h5/home'],
    ['/h5/cart', '/ec/h5/home'],
    ['/admin', '/login?redirect=/admin/dashboard'],
    ['/ec/merchant/order', '/login/ec-admin?redirect=/ec/merchant/order'],
    ['/ec/platform/tenant', '/login?redirect=/cloud/tenant'],
    ['/ec/platform/other', '/ec/platform/other'],
    ['/admin/nowhere', '/admin/nowhere'],
    ['/403', '/403'],
  ])('leads a guest from %s to %s', async (path, expected) => {
    expect(await openedPath(path)).toBe(expected)
  })

  // The last case is a user who is signed in already and opens the login page of a console that
  // the role may not use: the requested `/gate` is dropped for the user’s own page.
  it.each([
    ['seller01', '/admin/ticket/type', '/403'],
    ['seller01', '/cockpit', '/cockpit'],
    ['admin', '/admin/ticket/type', '/admin/ticket/type'],
    ['seller01', '/login/gate?redirect=/gate', '/seller/sell'],
  ])('leads %s from %s to %s', async (as, path, expected) => {
    const { router } = await openClient(path, { as })
    await waitFor(() => expect(router.currentRoute.value.fullPath).toBe(expected))
  })

  it('loads the routes of each console on first use', async () => {
    const { router } = await openClient('/admin/ticket/type', { as: 'admin' })
    for (const [path, name] of [
      ['/ec/admin/guide/poi?page=2', 'ec-admin-guide-poi'],
      ['/admin/order/list', 'admin-order-list'],
      ['/admin/nowhere', 'not-found'],
      ['/gate', 'gate'],
      ['/gate/nowhere', 'not-found'],
    ] as const) {
      // Both navigations meet the placeholder and load the same routes. The one that finishes
      // second finds the placeholder gone, and must not replace it again. The query, such as
      // `?page=2`, has to survive the restart of the navigation.
      await Promise.all([router.push(path), router.push(path)])
      expect(router.currentRoute.value).toMatchObject({ name, fullPath: path })
    }
  })
})

it('"back" works for pages of consoles whose routes are not loaded after a reload', async () => {
  const { router } = await openClient('/gate', { as: 'admin' })
  const { history } = router.options
  // These steps go to the history directly, past the router, so the routes of `/admin` are still
  // not loaded, as after a reload. The history is now `/gate`, the order list, `/gate`.
  history.push('/admin/order/list?keyword=1')
  history.push('/gate')
  for (const path of ['/admin/order/list?keyword=1', '/gate']) {
    // The first step back loads the routes and starts the navigation again. If that added a new
    // entry, the second step back would lead to the order list once more instead of to `/gate`.
    router.back()
    await waitFor(() => expect(router.currentRoute.value.fullPath).toBe(path))
  }
})

it('a page keeps its input when the next one can’t be loaded, and asks again before the user leaves it', async () => {
  // The router logs the failed navigation with `console.error`, which is expected here.
  const log = silenceLog('error')
  const { router, user } = await openClient('/ec/admin/logistics', { as: 'manager' })
  const orderNo = await screen.findByRole('textbox', { name: '订单号' })
  await user.type(orderNo, 'EC20270309000000000001')
  // Rejects like an import without a connection. The failure comes only after the user has agreed
  // to give up the input.
  router.addRoute({ path: '/far', component: () => Promise.reject(new TypeError('no connection')) })
  await router.push('/far')
  await user.click(await screen.findByRole('button', { name: '放弃内容' }))
  await screen.findByText('页面没有加载成功')
  await user.click(screen.getByRole('button', { name: '返回' }))
  await waitFor(() => expect(screen.queryByText('页面没有加载成功')).toBeNull())
  // The same element, not just the same text: the page was kept and not built anew.
  expect(screen.getByDisplayValue('EC20270309000000000001')).toBe(orderNo)
  expect(log).toHaveBeenCalled()
  await router.push('/ec/admin/dashboard')
  // The consent given for the failed navigation doesn’t count for this one.
  await screen.findByRole('button', { name: '放弃内容' })
})

it('the not-found page shows the address as text, not as HTML', async () => {
  await openClient('/foo?x=<b>1</b>')
  await screen.findByText('/foo?x=<b>1</b>')
  expect(document.title).toBe('页面不存在 · 智慧景区票务系统')
})

it('the login page leads back to the requested page when the stored session has expired', async () => {
  localStorage.setItem('tp_access_token', 'ended')
  const { router } = await openClient('/admin/profile')
  await waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/login?redirect=/admin/profile'))
})

it('the login page of the current console opens when the session expires', async () => {
  const { auth, network, router } = await openClient('/seller/flow', { as: 'seller01' })
  network.intercept('/api/', async () => Response.json({ code: 2000, msg: '登录已失效' }))
  // The call fails by design. What matters is how the client reacts to the code in the reply.
  await auth.loadProfile().catch(() => {})
  await waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/login/seller?redirect=/seller/flow'))
  expect(auth.isLogin).toBe(false)
})

it('a late profile of the previous user doesn’t replace that of the current user', async () => {
  const { auth, network, service } = await openClient('/seller/flow', { as: 'seller01' })
  let sendReply = () => {}
  // The function given to a promise runs at once, so `sendReply` is set before anything can call
  // it.
  const replySent = new Promise<void>((resolve) => (sendReply = resolve))
  network.intercept('/api/v1/user/me', async (pass) => {
    // The reply is fetched for `seller01` first and then held back, until `manager` has signed in.
    const reply = await pass()
    await replySent
    return reply
  })
  const profile = auth.loadProfile()
  await waitFor(() => expect(network.calls.at(-1)).toContain('/user/me'))
  auth.persist(await signInTo(service, 'manager'))
  sendReply()
  await profile
  expect(auth.user?.username).toBe('manager')
})

describe('a visitor whose session expires', () => {
  /** Like a service that refuses an expired token even where none is needed. */
  const refuseToken = (network: Network) =>
    network.intercept('/api/', async (pass) =>
      localStorage.getItem('tp_access_token') ? Response.json({ code: 2000, msg: '登录已失效' }) : pass(),
    )

  it('continues without sign-in if it had expired before the visit', async () => {
    localStorage.setItem('tp_access_token', 'ended')
    const { auth, router } = await openClient('/ec/h5/ticket', {
      // Set up before the client opens, so its very first request is refused already.
      prepare({ network }) {
        refuseToken(network)
      },
    })
    await screen.findByText('成人票')
    expect([auth.isLogin, router.currentRoute.value.path]).toEqual([false, '/ec/h5/ticket'])
  })

  it('must sign in again, and is told why, if it expires during the visit', async () => {
    const { auth, network, router } = await openClient('/ec/h5/ticket', { as: 'tourist01' })
    await screen.findByText('成人票')
    silenceLog('warn') // A request for the weather may still be running, and then fail.
    refuseToken(network)
    await auth.loadProfile().catch(() => {})
    expect((await screen.findByRole('alert')).textContent).toBe('登录已失效，请重新登录')
    expect(router.currentRoute.value.fullPath).toBe('/login/h5?redirect=/ec/h5/ticket')
  })
})

describe('a tab, when the user changes in another tab,', () => {
  const anotherTabWrites = (user: string | null) => {
    if (user) localStorage.setItem('tp_user', user)
    else localStorage.removeItem('tp_user')
    // A browser sends this event only to the other tabs, never to the one that wrote. The test
    // therefore writes and sends the event itself.
    window.dispatchEvent(new StorageEvent('storage', { key: 'tp_user' }))
  }
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  beforeEach(() => {
    // The spy is shared by all tests of this block, so earlier calls must be forgotten.
    reload.mockClear()
  })

  it('opens the login page after a sign-out', async () => {
    const { auth, router } = await openClient('/seller/flow', { as: 'seller01' })
    anotherTabWrites(null)
    // Checked without waiting: the event is handled at once, and only the navigation takes time.
    expect(auth.isLogin).toBe(false)
    await waitFor(() =>
      expect(router.currentRoute.value.fullPath).toBe('/login/seller?redirect=/seller/flow'),
    )
  })

  it('leads back to the page that was still loading during the sign-out', async () => {
    const router = createClientRouter(createMemoryHistory())
    // `startSession` returns a function that ends it, so its listeners don’t reach the next tests.
    onTestFinished(startSession(createApp({}).use(createPinia()), router))
    useAuthStore().persist(await signInTo(createDemoService({ password: passwordOf }), 'seller01'))
    // Runs after the guards have let the user in, but before the navigation is confirmed. The
    // current route is not yet the requested page then, so the login address can’t be taken from
    // it.
    router.beforeResolve(({ name }) => {
      if (name === 'seller-flow') anotherTabWrites(null)
    })
    await router.push('/seller/flow')
    await waitFor(() =>
      expect(router.currentRoute.value.fullPath).toBe('/login/seller?redirect=/seller/flow'),
    )
  })

  it('reloads after a sign-in', async () => {
    const { service } = await openClient('/ec/h5/ai')
    anotherTabWrites(null)
    // A guest has no user to lose, so this removal changes nothing.
    expect(reload).not.toHaveBeenCalled()
    anotherTabWrites(JSON.stringify((await signInTo(service, 'tourist01')).user))
    expect(reload).toHaveBeenCalledOnce()
  })

  it('reloads for another user, but not for the same one', async () => {
    const { service } = await openClient('/seller/flow', { as: 'seller01' })
    // The user is written anew by a second sign-in, but it is the same account.
    anotherTabWrites(JSON.stringify((await signInTo(service, 'seller01')).user))
    expect(reload).not.toHaveBeenCalled()
    anotherTabWrites(JSON.stringify((await signInTo(service, 'gate01')).user))
    expect(reload).toHaveBeenCalledOnce()
  })
})
