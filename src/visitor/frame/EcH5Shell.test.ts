/*
 * Runs the whole client against a simulated service to check what surrounds the visitor's pages:
 * skin, welcome texts, cart button, scroll position, tabs and the resuming of an interrupted
 * payment. Most tests open a page with `openClient`, change local storage, the clock or single
 * replies, and then read the DOM or the router. State that the client reads at its start has to be
 * set before `openClient` or in its `prepare` callback. The payment tests also depend on the
 * client's own call of `resumePayment` being over before they make theirs.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { fireEvent, openClient, screen, waitFor, within } from '#testing'
import { themes } from '#demo/ec/appearance/looks'
import { ecOrderApi } from '@/core/api/ec/orders'
import { storeStartedPayment } from '@/visitor/shared/payments/startedPayments'
import { frameFirst } from './frameFirst'
import { resumePayment } from './resumePayment'

const HOME = '/ec/h5/home'

/**
 * Looked up anew on each call, so `mainColour` reads the current element and not one from an
 * earlier moment.
 */
const frame = () => document.querySelector<HTMLElement>('.visitor')!
const mainColour = () => frame().style.getPropertyValue('--ec-primary')

/**
 * Makes a new `Response` for each call, because the body of a response can be read only once.
 */
const replyWith = (data: unknown) => async () => Response.json({ code: 0, message: '', data })

describe('the skin', () => {
  it('is that of the scenic area until the visitor chooses one, and is stored', async () => {
    await openClient(HOME, {
      prepare({ network }) {
        network.intercept(
          '/api/v1/ec/skin/list',
          replyWith([{ code: 'NATURE' }, { code: 'CARTOON', current: true }]),
        )
      },
    })
    // The colour belongs to CARTOON, the entry marked `current`, although NATURE comes first in
    // the list.
    await waitFor(() => expect(mainColour()).toBe('#FF9F43'))
    expect(localStorage.ec_h5_skin).toBe('CARTOON')
  })

  it('is the one stored on the device, also under its old code', async () => {
    localStorage.ec_h5_skin = 'GUCHENG'
    const { network } = await openClient(HOME)
    expect(mainColour()).toBe('#C23A2B')
    // The old code is also replaced in storage, so the next start finds the new one.
    expect(localStorage.ec_h5_skin).toBe('GUOCHAO_V2')
    await waitFor(() => expect(network.calls).toContain('GET /api/v1/ec/skin/list'))
    // The colour is checked a second time after the list was requested and the welcome text has
    // appeared, to show that loaded data doesn't override the stored choice.
    await screen.findByText('欢迎来到澄湾岩汐国家地质公园', { selector: 'ul:first-child > *' })
    expect(mainColour()).toBe('#C23A2B')
  })

  it('is the default one with the active theme when the stored skin no longer exists', async () => {
    localStorage.ec_h5_skin = 'SKIN_GONE'
    const { user } = await openClient(HOME, {
      prepare: ({ service }) => {
        // Applies the third theme before the client starts. The frame then takes its colour from
        // that theme, while the dialog still lists the skin 自然风光 with its own colour.
        themes(service.world.tenant(1)).all()[2]!.applied = true
      },
    })
    await waitFor(() => expect(mainColour()).toBe('#B8523C'))
    await user.click(await screen.findByRole('button', { name: '更换皮肤' }))
    await screen.findByRole('button', { name: /自然风光.*#2E8B6F/ })
  })

  it('changes on a click, even if the service refuses to save it', async () => {
    const { user, network, router } = await openClient(HOME, { as: 'tourist01' })
    // Set after the client has opened, so only the saving of the new skin is refused.
    network.intercept('/api/v1/ec/skin/apply', async () => Response.json({ code: 401, message: '请先登录' }))
    await user.click(await screen.findByRole('button', { name: '更换皮肤' }))
    const dialog = await screen.findByRole('dialog', { name: '更换皮肤' })
    await within(dialog).findByRole('button', { name: /潮汐蓝/ })
    // The cards are recognised by the colour code in their names, which leaves out the dialog's
    // other buttons.
    const cards = within(dialog).getAllByRole('button', { name: /#/ })
    expect(cards.filter((card) => card.textContent.includes('使用中'))).toHaveLength(1)

    await user.click(within(dialog).getByRole('button', { name: /潮汐蓝/ }))
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
    expect(mainColour()).toBe('#1F6F9F')
    // The client tries again with a refreshed session. A third call would open the login page.
    const refused = () => network.calls.filter((call) => call === 'PUT /api/v1/ec/skin/apply')
    await waitFor(() => expect(refused()).toHaveLength(2))
    // An absence can't be waited for: these 200 ms give an unwanted redirect the time to happen
    // before the path is checked.
    await new Promise((resolve) => setTimeout(resolve, 200))
    expect(router.currentRoute.value.path).toBe(HOME)
  })
})

it.each([
  ['an empty reply', replyWith({ items: [] })],
  ['no connection', () => Promise.reject(new TypeError('no connection'))],
])('the frame shows the title of the first page when there are no welcome texts: %s', async (_case, act) => {
  const { router } = await openClient(HOME, {
    prepare({ network }) {
      network.intercept('/api/v1/ec/welcome/marquee', act)
    },
  })
  await waitFor(() => expect(screen.getAllByText('商城首页', { selector: 'li' })).toHaveLength(2))
  await router.push('/ec/h5/mine')
  // Another page has its own title, but the fallback text stays the one of the page that was
  // opened first.
  expect(screen.getAllByText('商城首页', { selector: 'li' })).toHaveLength(2)
})

it('the frame shows the default place of the settings', async () => {
  await openClient(HOME)
  await screen.findByText('澄湾')
})

describe('the cart button', () => {
  const cart = () => screen.findByRole('link', { name: /购物车/ })

  // Quantities are added up as numbers, so 2, "3" and a missing one make 5, and 119 + 1 = 120 is
  // cut to 99+. A null line or a quantity that isn't a number counts as 0, and a sum of 0 shows no
  // badge. Stored data that is no array or no valid JSON counts as an empty cart.
  it.each([
    ['[{"quantity":2},{"quantity":"3"},{}]', '5'],
    ['[{"quantity":119},{"quantity":1}]', '99+'],
    ['[null,{"quantity":"some"}]', ''],
    ['{"quantity":2}', ''],
    ['[', ''],
  ])('counts %s as "%s"', async (stored, badge) => {
    localStorage.ec_cart = stored
    await openClient(HOME)
    expect((await cart()).textContent).toBe(badge)
  })

  it('updates its count when another page opens, not before', async () => {
    const { router } = await openClient(HOME)
    await cart()
    localStorage.ec_cart = '[{"quantity":2}]'
    // A new query on the same path isn't another page, so the badge stays empty although storage
    // has changed.
    await router.push(`${HOME}?a=1`)
    expect((await cart()).textContent).toBe('')
    await router.push('/ec/h5/cart')
    await waitFor(async () => expect((await cart()).textContent).toBe('2'))
  })

  it('moves up for a page’s bottom bar', async () => {
    const { router } = await openClient('/ec/h5/ticket/book/101')
    // The class is awaited in both directions, because the button follows the page's bar only
    // after the page has been rendered.
    await waitFor(async () => expect((await cart()).className).toContain('raised'))
    await router.push(HOME)
    await waitFor(async () => expect((await cart()).className).not.toContain('raised'))
  })

  it('hides while the page is scrolled down', async () => {
    await openClient(HOME)
    const button = await cart()
    // Faked only after the button was found, since loading the client needs real timers.
    vi.useFakeTimers()
    const page = document.querySelector('main')!
    const scrollTo = async (offset: number) => {
      page.scrollTop = offset
      fireEvent.scroll(page)
      // Advancing by 0 ms runs what is already due and lets the class change render, without using
      // up the delay after which the button returns.
      await vi.advanceTimersByTimeAsync(0)
      return !button.classList.contains('away')
    }
    // An offset of 3 is too small to hide the button, and 8 hides it. Going back to 5 isn't enough
    // to show it again; the top of the page is.
    expect(await scrollTo(3)).toBe(true)
    expect(await scrollTo(8)).toBe(false)
    expect(await scrollTo(5)).toBe(false)
    expect(await scrollTo(0)).toBe(true)
    expect(await scrollTo(50)).toBe(false)
    // Without further scrolling the button returns by itself, even though the page is still at 50.
    await vi.advanceTimersByTimeAsync(1400)
    expect(button.classList.contains('away')).toBe(false)
    vi.useRealTimers()
  })
})

it('the frame opens a screen at its top, also after a dialog, and restores the scroll position on "back"', async () => {
  const { router, user } = await openClient('/ec/h5/product/1')
  const page = await waitFor(() => document.querySelector('main')!)
  const scrollDownAndOpen = async (path: string) => {
    page.scrollTop = 300
    await router.push(path)
    // The reset to 0 may come after the navigation has resolved, hence the wait.
    await waitFor(() => expect(page.scrollTop).toBe(0))
  }
  await scrollDownAndOpen('/ec/h5/mine')
  await user.click(await screen.findByRole('button', { name: '更换皮肤' }))
  await screen.findByRole('dialog')
  await user.keyboard('{Escape}')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await scrollDownAndOpen('/ec/h5/product/1')
  // The history is product, mine, product. "Back" therefore leads to the second entry, which was
  // left at 300.
  router.back()
  await waitFor(() => expect(page.scrollTop).toBe(300))
})

it('the frame highlights the tab of the current page', async () => {
  const { router } = await openClient('/ec/h5/product/1')
  const active = () => [...document.querySelectorAll('nav .active')].map((tab) => tab.textContent!.trim())
  expect(active()).toEqual([])
  await router.push('/ec/h5/mine')
  expect(active()).toEqual(['我的'])
})

it('frameFirst waits for a page inside the app, but not for the first page', async () => {
  // This page never finishes loading, so any result of `frameFirst` must have come without it.
  const load = () => new Promise<never>(() => {})
  expect(await frameFirst(load)()).toBeTruthy()

  // The order matters: the first check needs a state in which no page has been opened, and this
  // call ends that state.
  await openClient(HOME)
  const waited = vi.fn()
  void frameFirst(load)().then(waited)
  await new Promise((resolve) => setTimeout(resolve))
  expect(waited).not.toHaveBeenCalled()
})

it.each([
  ['opens the cashier for a visitor with an interrupted payment', HOME, 10, true],
  ['opens no other page when the time to pay is over', HOME, 16, false],
  ['never leaves a page with a code', '/ec/h5/verify/EC1', 10, false],
])('at its start, the client %s', async (_case, path, minutes, opensCashier) => {
  const cashier = '/ec/h5/pay/EC2'
  const { router } = await openClient(path, {
    as: 'tourist01',
    now: '2027-03-09 09:00',
    // Stores the payment first and moves the clock afterwards, so the payment is 10 or 16 minutes
    // old when the client starts.
    prepare() {
      storeStartedPayment({ wish: { userId: 9 }, bizNo: 'EC2', screen: cashier })
      vi.setSystemTime(Date.now() + minutes * 60_000)
    },
  })
  const isAt = (page: string) => waitFor(() => expect(router.currentRoute.value.path).toBe(page))
  await screen.findByRole('link', { name: /购物车/ }) // Loaded together with `resumePayment`.
  await vi.dynamicImportSettled()
  if (!opensCashier) return isAt(path)
  await isAt(cashier)
  // "Back" returns to the first page, so the cashier was added to the history and didn't replace
  // the entry.
  router.back()
  await isAt(path)
})

it.each([
  ['waits until an open dialog is closed', '/ec/h5/pay/EC2'],
  ['does nothing if the visitor has gone on to another page', '/ec/h5/coupons'],
])('resumePayment %s', async (_what, end) => {
  const { router, user } = await openClient(HOME, { as: 'tourist01' })
  await screen.findByRole('link', { name: /购物车/ })
  await user.click(await screen.findByRole('button', { name: '更换皮肤' }))
  await screen.findByRole('dialog')
  // Stored only now, because the client's own call at its start would otherwise have opened the
  // cashier already.
  storeStartedPayment({ wish: { userId: 9 }, bizNo: 'EC2', screen: '/ec/h5/pay/EC2' })
  void resumePayment(router)
  await vi.dynamicImportSettled()
  expect(router.currentRoute.value.path).toBe(HOME)
  // Only the timeouts are faked, and they also move on with real time, so `waitFor` keeps working.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  onTestFinished(() => {
    vi.useRealTimers()
  })
  if (end === '/ec/h5/coupons') await router.push(end)
  else await user.keyboard('{Escape}')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // Gives `resumePayment` time to notice the closed dialog. In the case with the coupons, it shows
  // that no cashier opens later.
  await vi.advanceTimersByTimeAsync(2000)
  await waitFor(() => expect(router.currentRoute.value.path).toBe(end))
})

it('resumePayment does nothing if the visitor has typed something', async () => {
  const { router } = await openClient(HOME, { as: 'tourist01' })
  await screen.findByRole('link', { name: /购物车/ })
  storeStartedPayment({ wish: { userId: 9 }, bizNo: 'EC2', screen: '/ec/h5/pay/EC2' })
  const openPage = vi.spyOn(router, 'push')
  // The second argument tells whether the visitor has typed something; here it always says yes.
  await resumePayment(router, () => true)
  expect(openPage).not.toHaveBeenCalled()
})

it('resumePayment ends an expired payment on the current page, only once', async () => {
  const toFake = ['Date', 'performance', 'setTimeout', 'clearTimeout'] as const
  // The clock is faked before the client opens, so that the order, the payment and the client
  // share one time, which can then be moved on by 16 minutes.
  vi.useFakeTimers({ toFake: [...toFake], now: new Date('2027-03-09T09:00'), shouldAdvanceTime: true })
  onTestFinished(() => {
    vi.useRealTimers()
  })
  const { router, network } = await openClient(HOME, { as: 'tourist01' })
  await screen.findByRole('link', { name: /购物车/ }) // The client's own call of `resumePayment` has found nothing.
  const cartItems = [{ productId: 1, quantity: 3 }]
  const { orderNo } = await ecOrderApi.create({ cartItems, productType: 'PHYSICAL' })
  // Starts a real payment in the simulated service, so that there is something to roll back; its
  // `memberCent` goes into the stored wish.
  const { memberCent } = await ecOrderApi.payByMember({ orderNo, usePoint: false, allowCombo: true })
  const wish = { userId: 9, memberCent }
  storeStartedPayment({ wish, bizNo: orderNo, screen: `/ec/h5/pay/${orderNo}` })
  await vi.advanceTimersByTimeAsync(16 * 60_000)

  // The second round stands for another opening of the client. It must find nothing left to end,
  // so one rollback is expected in total.
  for (const _opening of [1, 2]) {
    void resumePayment(router)
    await vi.dynamicImportSettled()
    await network.advance(11)
  }
  const notice = await screen.findByRole('dialog', { name: `订单 ${orderNo}` })
  within(notice).getByText('订单已取消。如果已经付款，款项会原路退回。')
  expect(network.calls.filter((call) => call.endsWith('/rollback'))).toHaveLength(1)
  expect(router.currentRoute.value.path).toBe(HOME)
})
