/*
 * Runs the frame of the administrators' console against the demo service, signed in as different
 * accounts. Each test opens a path through `openClient`, acts like a user, and then judges by the
 * page, the route, the stored notices or the recorded network calls. The tests of the stock
 * reminder also replace the reply for pending alerts and advance a faked interval, so that a
 * minute of polling takes no real time.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'
import type { DemoService } from '#demo/index'
import { tenantNotices } from '#demo/tenants/tenantBook'
import type { StockAlert } from '@/core/records/stock'

const ALERTS = '/api/v1/stock/alert/pending'

/**
 * Reads the entry by `aria-current`, so the tests compare what a screen reader announces as the
 * current page.
 */
const currentEntry = () => document.querySelector('[aria-label="主菜单"] [aria-current="page"]')?.textContent

describe('the menu', () => {
  it('shows the permitted pages, and marks the current one', async () => {
    await openClient('/admin/order/refund', { as: 'finance01' })
    const menu = within(await screen.findByRole('navigation', { name: '主菜单' }))

    // The list is compared in full and in order, so an entry that this account must not see fails
    // the test too. The ticket group appears without its pages, while the order group, which
    // contains the current page, shows both of its own.
    expect(menu.getAllByRole('listitem').map((item) => item.querySelector('.title')!.textContent)).toEqual([
      '首页看板',
      '售票管理',
      '报表管理',
      '订单中心',
      '订单查询',
      '退票管理',
      '旅行社管理',
      '功能模块',
      '账号与权限',
    ])
    expect(currentEntry()).toBe('退票管理')
    await screen.findByText('后端 正常')
  })

  // The panel is chosen by the query and not by the path. Without `m`, or with an unknown value
  // such as "nonsense", the first panel's entry is marked.
  it.each([
    ['/cloud/ops?m=llm', '大模型平台'],
    ['/cloud/ops', '运维大屏'],
    ['/cloud/ops?m=nonsense', '运维大屏'],
  ])('marks the panel of the operations centre at %s', async (path, title) => {
    const { network } = await openClient(path, { as: 'admin' })
    await waitFor(() => expect(currentEntry()).toBe(title))
    // This console shares the frame, but must request neither the operator's notices nor the stock
    // alerts.
    expect(network.calls.filter((call) => /notice|alert/.test(call))).toEqual([])
  })
})

// The path starts with /admin, so the menu must follow from the account and not from the address.
it('the account page of an agency has the agency’s menu, and loads no stock alerts', async () => {
  const { user, router, network } = await openClient('/admin/profile', { as: 'agency01' })
  const menu = within(await screen.findByRole('navigation', { name: '主菜单' }))
  screen.getByText('旅行社后台')
  expect(network.calls.filter((call) => call.includes(ALERTS))).toEqual([])
  await user.click(menu.getByText('团队票预约'))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/agency/team'))
})

it('a screen is not rendered again when only its query changes', async () => {
  const { router } = await openClient('/admin/modules', { as: 'manager' })
  // Keeps the element itself. `toBe` compares identity, so a screen that was created anew would
  // fail even if it looked the same.
  const before = await waitFor(() => document.querySelector('.frame-content > div > *')!)
  await router.push('/admin/modules?tab=2')
  expect(document.querySelector('.frame-content > div > *')).toBe(before)
})

it('the user menu signs out only after a confirmation, and opens the login page of the console', async () => {
  const { auth, router, user } = await openClient('/admin/modules', { as: 'manager' })
  // Goes through the whole user menu each time, because the first answer closes the dialog.
  const signOut = async (answer: string) => {
    await user.click(await screen.findByRole('button', { name: /沈知远/ }))
    await user.click(await screen.findByRole('menuitem', { name: '退出登录' }))
    const dialog = await screen.findByRole('dialog', { name: '退出确认' })
    await user.click(within(dialog).getByRole('button', { name: answer }))
  }

  await signOut('取消')
  expect(auth.isLogin).toBe(true)
  expect(router.currentRoute.value.path).toBe('/admin/modules')

  await signOut('退出')
  await waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/login/admin'))
  expect(auth.isLogin).toBe(false)
})

/**
 * Reads the demo service's own records for tenant 1, so the tests see what was stored and not only
 * what the page shows.
 */
const noticesOf = ({ world }: DemoService) => tenantNotices(world.tenant(1))

/**
 * Adds four notices, one more than the dialog shows at once. The title with tags proves that
 * titles appear as text and are not parsed as HTML.
 */
function addNotices({ service }: { service: DemoService }): void {
  for (const title of ['续费', '停机', '<b>升级</b>', '回访'])
    noticesOf(service).add({ title, content: '', readBy: [] })
}

it('the operator’s notices appear once, at most three of them', async () => {
  const { service, user } = await openClient('/admin/modules', { as: 'manager', prepare: addNotices })
  const dialog = await screen.findByRole('dialog', { name: '系统使用提醒（4 条）' })
  // The oldest notice, "续费", is left out, though the title still counts it. The other three appear
  // from oldest to newest.
  expect([...dialog.querySelectorAll('p > b')].map((title) => title.textContent)).toEqual([
    '停机',
    '<b>升级</b>',
    '回访',
  ])

  await user.click(dialog) // Outside the visible box: the element with this role fills the window.
  // Gives a wrong close the time to reach the service. Without the pause, the next check would
  // pass before such a request could arrive.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(noticesOf(service).all()[0]!.readBy).toEqual([])
  await user.click(within(dialog).getByRole('button', { name: '我知道了' }))
  // Confirming marks all four as read, also the one that was not displayed.
  await waitFor(() =>
    expect(
      noticesOf(service)
        .all()
        .every(({ readBy }) => readBy.length),
    ).toBe(true),
  )
})

// Leaving the console closes the dialog with the answer "unseen", which must not send the request
// that marks notices as read.
it('the operator’s notices stay unread when the user leaves the console without closing them', async () => {
  const { network, router } = await openClient('/admin/modules', { as: 'manager', prepare: addNotices })
  await screen.findByRole('dialog', { name: '系统使用提醒（4 条）' })
  await router.push('/403')
  await waitFor(() => expect(screen.queryByText('系统使用提醒（4 条）')).toBeNull())
  expect(network.calls.filter((call) => call.includes('read-all'))).toEqual([])
})

describe('the reminder of low stock', () => {
  // The id also serves as the number of tickets left, so each line of the dialog can be told
  // apart.
  const alert = (id: number, notified = true): Partial<StockAlert> => ({
    id,
    ticketTypeName: id === 1 ? '<i>夜游</i>' : `票型 ${id}`,
    date: '2027-05-01',
    leftQty: id,
    threshold: 500,
    notified,
  })

  // Starts on /403, outside the console, because the first poll runs as soon as the console opens.
  // The replaced reply must be in place before that.
  async function openWithAlerts(first: Partial<StockAlert>[], path = '/admin/modules', as = 'manager') {
    // Only the interval functions are faked. `setTimeout` keeps running in real time.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
    onTestFinished(() => void vi.useRealTimers())
    let pending = first
    const client = await openClient('/403', { as })
    // Reads `pending` at each request, so `pollNext` can change the reply later.
    client.network.intercept(ALERTS, async () => Response.json({ code: 0, data: pending }))
    await client.router.push(path)
    return {
      ...client,
      requestCount: () => client.network.calls.filter((call) => call.includes(ALERTS)).length,
      /** Lets a minute pass, and returns these alerts for the next request. */
      pollNext: async (alerts: Partial<StockAlert>[]) => {
        pending = alerts
        await vi.advanceTimersByTimeAsync(60_000)
      },
    }
  }

  it('shows each alert once, and again after the user has changed the alerts', async () => {
    // Seven alerts are one more than the six lines of the dialog, so the last one appears only in
    // the total.
    const { pollNext, requestCount, user } = await openWithAlerts(
      [1, 2, 3, 4, 5, 6, 7].map((id) => alert(id)),
    )
    const dialog = await screen.findByRole('dialog', { name: '低库存提醒（7 条）' })
    expect(dialog.textContent).toContain('· <i>夜游</i> · 2027-05-01 · 余票 1 张（阈值 500）')
    expect(dialog.textContent).toContain('…等共 7 条')
    expect(dialog.textContent).not.toContain('票型 7')

    await pollNext([alert(8)])
    expect(requestCount()).toBe(1) // No request while the dialog is open.
    await user.click(within(dialog).getByRole('button', { name: '知道了' }))

    // Alert 7 counts as shown although it had no line of its own. Alert 8 was offered while the
    // dialog was open, but never requested, so it alone is new.
    await pollNext([alert(7), alert(8)])
    const second = await screen.findByRole('dialog', { name: '低库存提醒（1 条）' })
    await user.click(within(second).getByRole('button', { name: '知道了' }))

    // The event clears the list of shown alerts, so the next poll reports both again.
    window.dispatchEvent(new Event('tp-stock-alert-changed'))
    await pollNext([alert(7), alert(8)])
    await screen.findByRole('dialog', { name: '低库存提醒（2 条）' })
  })

  it('opens its dialog without focusing a button, so that a user who is typing doesn’t press it', async () => {
    await openWithAlerts([alert(1)])
    const dialog = await screen.findByRole('dialog', { name: '低库存提醒（1 条）' })
    // Waits until the focus has moved into the dialog. Otherwise the next check could pass only
    // because nothing had been focused yet.
    await waitFor(() => expect(dialog.contains(document.activeElement)).toBe(true))
    expect(document.activeElement).not.toBeInstanceOf(HTMLButtonElement)
  })

  // Alert 2 was not notified, which is enough to drop the sentence about the SMS for the whole
  // dialog.
  it('leads to the list of alerts, and mentions an SMS only if one was sent for each', async () => {
    const { router, user } = await openWithAlerts([alert(1), alert(2, false)])
    const dialog = await screen.findByRole('dialog', { name: '低库存提醒（2 条）' })
    expect(dialog.textContent).not.toContain('短信')
    await user.click(within(dialog).getByRole('button', { name: '去处理' }))
    await waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/admin/ticket/stock?tab=alert'))
  })

  it.each([
    ['an agency', '/agency/team', 'agency01'],
    ['a user without permission for the stock', '/admin/order/refund', 'finance01'],
  ])('is not loaded for %s', async (_, path, as) => {
    const { pollNext, requestCount } = await openWithAlerts([alert(1)], path, as)
    // Neither the poll at opening nor the one a minute later may send a request.
    await pollNext([alert(1)])
    expect(requestCount()).toBe(0)
  })
})
