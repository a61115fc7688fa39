/*
 * Runs the home page inside the whole client against a simulated network, and checks what visitors
 * see and which requests are sent. The first group covers the services, the activities and the
 * recommendations. The second covers the coupon popup, which opens only after a delay, so its
 * tests first wait for the coupon request and then move a fake clock forward. Session storage
 * remembers a popup that was closed, and is therefore cleared after each of these tests.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

const HOME = '/ec/h5/home'
/**
 * Limits queries to the section around a title, since the same text may also appear elsewhere on
 * the page.
 */
const panel = async (title: string) => within((await screen.findByText(title)).closest('section')!)

describe('the home page', () => {
  it('shows default services when the list fails to load, and opens a category with its name', async () => {
    const { user, router } = await openClient(HOME, {
      prepare({ network }) {
        network.disconnect('/api/v1/ec/module/list')
      },
    })
    const services = await panel('全部服务')
    // The 10 services are the entries of DEFAULT_HOME_MODULES, as the list request fails here.
    services.getByText('第二排可左右滑动查看 · 共 10 项服务')
    await user.click(services.getByRole('button', { name: '餐饮美食' }))
    await screen.findByRole('heading', { name: '餐饮美食' })
    expect(router.currentRoute.value.query).toEqual({ code: 'FOOD', name: '餐饮美食' })
  })

  it('shows the stored services until the list has loaded', async () => {
    const { router, network } = await openClient(HOME)
    // This service isn't among the defaults, so finding it proves that the loaded list is shown.
    await (await panel('全部服务')).findByText('周边搭子')
    await router.push('/ec/h5/category')
    // The second request never gets an answer, so whatever the page shows next can't come from it.
    network.intercept('/api/v1/ec/module/list', () => new Promise(() => {}))
    await router.push(HOME)
    ;(await panel('全部服务')).getByText('周边搭子')
  })

  it('shows the activities with their times, in order', async () => {
    await openClient(HOME)
    const times = await panel('精彩活动时间表')
    const rows = await times.findAllByRole('listitem')
    expect(rows.map((row) => row.textContent)).toEqual([
      expect.stringMatching(/^09:30潮间带小课堂主舞台/),
      expect.stringMatching(/^11:00/),
      expect.stringMatching(/^14:00渔家晒鲞体验阿婆海味铺/),
      expect.stringMatching(/^16:00/),
      expect.stringMatching(/^19:30星空观测夜/),
    ])
  })

  it('recommends products by theme, and offers to load them again after a failure', async () => {
    const { user, network } = await openClient(HOME)
    const hot = await panel('热门推荐')
    await hot.findByText('星空观测夜')
    // Disconnecting returns a function that restores the connection, which lets the retry below
    // succeed.
    const restore = network.disconnect('/api/v1/ec/product/list')
    await user.click(hot.getByRole('tab', { name: '睡得安心' }))
    const retry = await hot.findByRole('button', { name: '重新加载' })
    restore()
    await user.click(retry)
    const room = await hot.findByRole('link', { name: /听潮海景房/ })
    expect(room.textContent).toContain('睡得安心')
  })
})

describe('the coupon popup', () => {
  const loadsOf = (calls: string[]) => calls.filter((call) => call.endsWith('/coupon/popup')).length
  const popup = () => screen.findByRole('dialog', { name: '领券中心' })

  // Only the timeout functions are faked, and the fake clock also runs on with real time, so that
  // waiting queries don't hang. Vitest calls the returned function after each test.
  beforeEach(() => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
    return () => {
      vi.useRealTimers()
      sessionStorage.clear()
    }
  })

  // Waits until the coupons have been requested once. Without an account name, the client opens
  // for a guest.
  async function openHome(as?: string) {
    const client = await openClient(HOME, { as })
    await waitFor(() => expect(loadsOf(client.network.calls)).toBe(1))
    return client
  }

  it('opens after a delay, issues coupons, and closes when none is left', async () => {
    const { user, network } = await openHome('tourist01')
    expect(screen.queryByRole('dialog')).toBeNull()
    await vi.advanceTimersByTimeAsync(2500)
    const dialog = within(await popup())
    dialog.getByText('还有 2 张可领')
    // The failed attempt must not count: 2 coupons stay available, and the second attempt brings
    // them down to 1.
    const reconnect = network.disconnect('/api/v1/ec/coupon/receive')
    await user.click(dialog.getAllByRole('button', { name: '领取' })[0]!)
    await screen.findByText(/无法连接/)
    expect(screen.queryByText(/^领取成功/)).toBeNull()
    reconnect()
    await user.click(dialog.getAllByRole('button', { name: '领取' })[0]!)
    await dialog.findByText('还有 1 张可领')
    expect(dialog.getAllByText('已领取')).toHaveLength(2)

    await user.click(dialog.getByRole('button', { name: '一键领取全部' }))
    await screen.findByText('已领取 1 张优惠券')
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
    // The popup closed by itself here, which isn't remembered as closed by the visitor.
    expect(sessionStorage.getItem('ec_coupon_popup_closed')).toBeNull()
  })

  it('closes when all coupons were received, although the response was lost', async () => {
    const { user, network } = await openHome('tourist01')
    await vi.advanceTimersByTimeAsync(2500)
    network.intercept('/api/v1/ec/coupon/receive-all', loseReply)
    await user.click(within(await popup()).getByRole('button', { name: '一键领取全部' }))
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  })

  it('waits until another dialog is closed', async () => {
    sessionStorage.setItem('tp_intro_played', '1') // The popup also waits for the intro, which waits for the dialog.
    const { user } = await openHome()
    await user.click(await screen.findByRole('button', { name: '更换皮肤' }))
    const skins = await screen.findByRole('dialog', { name: '更换皮肤' })
    // Longer than the 2500 ms after which the popup opens in the other tests, so only the open
    // dialog holds it back.
    await vi.advanceTimersByTimeAsync(3000)
    expect(screen.getAllByRole('dialog')).toEqual([skins])
    await user.keyboard('{Escape}')
    await popup()
  })

  it('stays closed when a reply arrives after it was closed', async () => {
    const { user, network } = await openHome('tourist01')
    await vi.advanceTimersByTimeAsync(2500)
    // Replaced by the real resolver once the request arrives. Until then, calling it does nothing.
    let sendReply = () => {}
    network.intercept('/api/v1/ec/coupon/receive', async (pass) => {
      await new Promise<void>((resolve) => (sendReply = resolve))
      return pass()
    })
    await user.click(within(await popup()).getAllByRole('button', { name: '领取' })[0]!)
    await user.click(within(await popup()).getByRole('button', { name: '暂不领取' }))
    sendReply()
    await screen.findByText('领取成功，已放入「我的优惠券」')
    // Receiving a coupon loads the popup's coupons a second time. Only after that answer can the
    // test tell that the popup stays closed.
    await waitFor(() => expect(loadsOf(network.calls)).toBe(2))
    await network.answered()
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  })

  it('does not open again after it was closed, nor on another page', async () => {
    const { user, router, network } = await openHome()
    // Leaves before the delay is over, so the popup must not open on the category page.
    await router.push('/ec/h5/category')
    await vi.advanceTimersByTimeAsync(3000)
    expect(screen.queryByRole('dialog')).toBeNull()

    await router.push(HOME)
    // Nobody has closed the popup yet, so returning to the home page loads it again.
    await waitFor(() => expect(loadsOf(network.calls)).toBe(2))
    await vi.advanceTimersByTimeAsync(2500)
    await user.click(within(await popup()).getByRole('button', { name: '暂不领取' }))
    await router.push('/ec/h5/category')
    await screen.findByRole('heading', { name: '商品分类' })
    await router.push(HOME)
    await screen.findByText('精彩活动时间表')
    await vi.advanceTimersByTimeAsync(3000)
    // The count stays at 2: once the popup was closed, the home page doesn't even request the
    // coupons.
    expect(loadsOf(network.calls)).toBe(2)
  })

  it('leads a guest to the login page, and opens again afterwards', async () => {
    const { user, router } = await openHome()
    await vi.advanceTimersByTimeAsync(2500)
    await user.click(within(await popup()).getByRole('button', { name: '一键领取全部' }))
    await screen.findByText('登录后即可领取优惠券')
    await waitFor(() => expect(router.currentRoute.value.fullPath).toBe(`/login/h5?redirect=${HOME}`))
    // Going to the login page doesn't count as closing, so the popup can open again afterwards.
    expect(sessionStorage.getItem('ec_coupon_popup_closed')).toBeNull()
  })
})
