import { createPinia } from 'pinia'
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { createApp } from 'vue'
import { createMemoryHistory } from 'vue-router'
import { createDemoService } from '#demo/index'
import { hearLog, openClient, passwordOf, screen, signedIn, waitFor, type Network } from '#testing'
import { useAuthStore } from '@/core/session/auth'
import { createClientRouter } from './router'
import { startSession } from './startSession'

async function landing(path: string, as?: string) {
  const { router } = await openClient(path, { as })
  await waitFor(() => expect(document.title).not.toBe(''))
  return router.currentRoute.value.fullPath
}

describe('where a path leads', () => {
  it.each([
    ['/', '/ec/h5/home'],
    ['/h5/cart', '/ec/h5/home'],
    ['/admin', '/login?redirect=/admin/dashboard'],
    ['/ec/merchant/order', '/login/ec-admin?redirect=/ec/merchant/order'],
    ['/ec/platform/tenant', '/login?redirect=/cloud/tenant'],
    ['/ec/platform/other', '/ec/platform/other'],
    ['/admin/nowhere', '/admin/nowhere'],
    ['/403', '/403'],
  ])('signed out, %s leads to %s', async (path, expected) => {
    expect(await landing(path)).toBe(expected)
  })

  it.each([
    ['seller01', '/admin/ticket/type', '/403'],
    ['seller01', '/cockpit', '/cockpit'],
    ['admin', '/admin/ticket/type', '/admin/ticket/type'],
    ['seller01', '/login/gate?redirect=/gate', '/seller/sell'],
  ])('%s asking for %s gets %s', async (as, path, expected) => {
    const { router } = await openClient(path, { as })
    await waitFor(() => expect(router.currentRoute.value.fullPath).toBe(expected))
  })

  it('finds the paths of one console after another', async () => {
    const { router } = await openClient('/admin/ticket/type', { as: 'admin' })
    for (const [path, name] of [
      ['/ec/admin/guide/poi?page=2', 'ec-admin-guide-poi'],
      ['/admin/order/list', 'admin-order-list'],
      ['/admin/nowhere', 'not-found'],
      ['/gate', 'gate'],
      ['/gate/nowhere', 'not-found'],
    ] as const) {
      await Promise.all([router.push(path), router.push(path)])
      expect(router.currentRoute.value).toMatchObject({ name, fullPath: path })
    }
  })
})

it('goes back step by step through consoles that a reload has forgotten', async () => {
  const { router } = await openClient('/gate', { as: 'admin' })
  const { history } = router.options
  history.push('/admin/order/list?keyword=1')
  history.push('/gate')
  for (const path of ['/admin/order/list?keyword=1', '/gate']) {
    router.back()
    await waitFor(() => expect(router.currentRoute.value.fullPath).toBe(path))
  }
})

it('keeps the page as it was when the next one cannot be fetched, and asks again before it is left', async () => {
  const log = hearLog('error')
  const { router, user } = await openClient('/ec/admin/logistics', { as: 'manager' })
  const orderNo = await screen.findByRole('textbox', { name: '订单号' })
  await user.type(orderNo, 'EC20270309000000000001')
  router.addRoute({ path: '/far', component: () => Promise.reject(new TypeError('no connection')) })
  await router.push('/far')
  await user.click(await screen.findByRole('button', { name: '放弃内容' }))
  await screen.findByText('页面没有加载成功')
  await user.click(screen.getByRole('button', { name: '返回' }))
  await waitFor(() => expect(screen.queryByText('页面没有加载成功')).toBeNull())
  expect(screen.getByDisplayValue('EC20270309000000000001')).toBe(orderNo)
  expect(log).toHaveBeenCalled()
  await router.push('/ec/admin/dashboard')
  await screen.findByRole('button', { name: '放弃内容' })
})

it('names the address that has no page, as text', async () => {
  await openClient('/foo?x=<b>1</b>')
  await screen.findByText('/foo?x=<b>1</b>')
  expect(document.title).toBe('页面不存在 · 智慧景区票务系统')
})

it('leads back to the page asked for when the stored session turns out to have ended', async () => {
  localStorage.setItem('tp_access_token', 'ended')
  const { router } = await openClient('/admin/profile')
  await waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/login?redirect=/admin/profile'))
})

it('leads to the login page of the current screen when the session ends, and stays there', async () => {
  const { auth, network, router } = await openClient('/seller/flow', { as: 'seller01' })
  network.intercept('/api/', async () => Response.json({ code: 2000, msg: '登录已失效' }))
  await auth.loadProfile().catch(() => {})
  await waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/login/seller?redirect=/seller/flow'))
  expect(auth.isLogin).toBe(false)
})

it('keeps who has signed in since, however late the profile of the one before comes', async () => {
  const { auth, network, service } = await openClient('/seller/flow', { as: 'seller01' })
  let answer = () => {}
  const late = new Promise<void>((resolve) => (answer = resolve))
  network.intercept('/api/v1/user/me', async (pass) => {
    const reply = await pass()
    await late
    return reply
  })
  const profile = auth.loadProfile()
  await waitFor(() => expect(network.calls.at(-1)).toContain('/user/me'))
  auth.persist(await signedIn(service, 'manager'))
  answer()
  await profile
  expect(auth.user?.username).toBe('manager')
})

describe('a visitor whose session ends', () => {
  /** A strict service: an ended token is refused also where none is needed. */
  const refuseToken = (network: Network) =>
    network.intercept('/api/', async (pass) =>
      localStorage.getItem('tp_access_token') ? Response.json({ code: 2000, msg: '登录已失效' }) : pass(),
    )

  it('is a guest when it had ended before the visit', async () => {
    localStorage.setItem('tp_access_token', 'ended')
    const { auth, router } = await openClient('/ec/h5/ticket', {
      prepare: ({ network }) => void refuseToken(network),
    })
    await screen.findByText('成人票')
    expect([auth.isLogin, router.currentRoute.value.path]).toEqual([false, '/ec/h5/ticket'])
  })

  it('reads why it has to sign in again when it ends in the middle of the visit', async () => {
    const { auth, network, router } = await openClient('/ec/h5/ticket', { as: 'tourist01' })
    await screen.findByText('成人票')
    hearLog('warn') // The weather may still be on its way.
    refuseToken(network)
    await auth.loadProfile().catch(() => {})
    expect((await screen.findByRole('alert')).textContent).toBe('登录已失效，请重新登录')
    expect(router.currentRoute.value.fullPath).toBe('/login/h5?redirect=/ec/h5/ticket')
  })
})

describe('a tab whose user changes in another one', () => {
  const anotherTabWrites = (user: string | null) => {
    if (user) localStorage.setItem('tp_user', user)
    else localStorage.removeItem('tp_user')
    window.dispatchEvent(new StorageEvent('storage', { key: 'tp_user' }))
  }
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  beforeEach(() => void reload.mockClear())

  it('asks to sign in once they have signed out', async () => {
    const { auth, router } = await openClient('/seller/flow', { as: 'seller01' })
    anotherTabWrites(null)
    expect(auth.isLogin).toBe(false)
    await waitFor(() =>
      expect(router.currentRoute.value.fullPath).toBe('/login/seller?redirect=/seller/flow'),
    )
  })

  it('leads back to the page that was still loading when they signed out', async () => {
    const router = createClientRouter(createMemoryHistory())
    onTestFinished(startSession(createApp({}).use(createPinia()), router))
    useAuthStore().persist(await signedIn(createDemoService({ password: passwordOf }), 'seller01'))
    router.beforeResolve(({ name }) => void (name === 'seller-flow' && anotherTabWrites(null)))
    await router.push('/seller/flow')
    await waitFor(() =>
      expect(router.currentRoute.value.fullPath).toBe('/login/seller?redirect=/seller/flow'),
    )
  })

  it('starts again for a guest who signed in there', async () => {
    const { service } = await openClient('/ec/h5/ai')
    anotherTabWrites(null)
    expect(reload).not.toHaveBeenCalled()
    anotherTabWrites(JSON.stringify((await signedIn(service, 'tourist01')).user))
    expect(reload).toHaveBeenCalledOnce()
  })

  it('starts again for somebody else, and stays for the same person', async () => {
    const { service } = await openClient('/seller/flow', { as: 'seller01' })
    anotherTabWrites(JSON.stringify((await signedIn(service, 'seller01')).user))
    expect(reload).not.toHaveBeenCalled()
    anotherTabWrites(JSON.stringify((await signedIn(service, 'gate01')).user))
    expect(reload).toHaveBeenCalledOnce()
  })
})
