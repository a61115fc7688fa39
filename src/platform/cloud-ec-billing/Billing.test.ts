/*
 * Takes the renewal page through its whole cycle: a renewal is ordered in a dialog, listed,
 * searched for and summed up by month. Three tests break the connection around the order, since
 * the page must then find out from the list whether the order took effect before it reports
 * success or allows another attempt. `openRenewal` fills in the dialog but leaves the submission
 * to the test, so that each can set up its failure in between.
 */
import { expect, it, vi } from 'vitest'
import { orderRenewal, renewals } from '#demo/ec/platform/renewalBook'
import { loseReply, loseReplyAndRecord, openClient, screen, waitFor, within } from '#testing'

const PATH = '/cloud/ec/billing'
const ORDER = '/api/v1/ec/package/renewal/create-order'

/**
 * Needs the page to be open and no dialog in the way. It ends with tenant and plan chosen and
 * nothing sent.
 */
async function openRenewal(user: Awaited<ReturnType<typeof openClient>>['user'], tenant: string) {
  await user.click(await screen.findByText('创建续费单'))
  await user.click(await screen.findByLabelText('租户'))
  await user.click(await screen.findByText(tenant, { selector: '.el-select-dropdown__item span' }))
  await user.click(screen.getByLabelText('套餐'))
  await user.click(await screen.findByText('基础版（¥9800.00 / 365 天）'))
}

it('creates a renewal only once when the response is lost, and shows it as paid later', async () => {
  const { user, network } = await openClient(PATH, { as: 'admin', now: '2027-03-05 09:00' })
  await openRenewal(user, '海风谷乐园')
  // Choosing the plan has filled in duration and price; the amount can still be changed, as the
  // next step does.
  expect(screen.getByLabelText<HTMLInputElement>('时长（天）').value).toBe('365')
  expect(screen.getByLabelText<HTMLInputElement>('金额（元）').value).toBe('9800.00')
  await user.clear(screen.getByLabelText('金额（元）'))
  await user.type(screen.getByLabelText('金额（元）'), '8888.8')

  network.intercept('/api/v1/ec/package/renewal/create-order', loseReply)
  await user.click(screen.getByText('创建'))
  await screen.findByText('续费单已创建')
  // Looks the row up anew on each call, because a search may replace the table rows. The typed
  // 8888.8 is listed with two decimals.
  const row = async () => within((await screen.findByText('¥8888.80')).closest('tr')!)
  ;(await row()).getByText('待支付')

  // Payment shows up only after the clock has moved on by five minutes and the list is fetched
  // again.
  vi.setSystemTime(new Date('2027-03-05T09:05'))
  await user.click(screen.getByText('查询'))
  await waitFor(async () => (await row()).getByText('已支付'))
})

it('finds a renewal without a response in the list, also from a new dialog with another payment channel', async () => {
  const { user, network, service } = await openClient(PATH, { as: 'admin' })
  const book = renewals(service.world.platform)
  const past = book.all().length
  await openRenewal(user, '白鹭洲水乡')
  // The order is lost together with the list that could confirm it, so the page can't tell whether
  // it took effect. Both stay unreachable until `reconnect` is called.
  const reconnect = loseReplyAndRecord(network, ORDER, '/api/v1/ec/package/renewal/list')
  await user.click(screen.getByText('创建'))
  await screen.findByText(/结果也没有查到/)
  await user.click(screen.getByText('知道了'))
  await user.click(screen.getByText('取消'))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  reconnect()

  await openRenewal(user, '白鹭洲水乡')
  // Differs from the first attempt on purpose: the page must recognise the earlier renewal even
  // though the new form isn't identical to it.
  await user.click(screen.getByText('支付宝', { selector: '.el-radio-button__inner' }))
  await user.click(screen.getByText('创建'))
  await screen.findByText(/已经生效，修改后的内容没有提交/)
  await user.click(screen.getByText('知道了'))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(screen.queryByText('续费单已创建')).toBeNull()
  // One more than before, although 创建 was pressed twice.
  expect(book.all()).toHaveLength(past + 1)
})

it('does not report a failed renewal as created when a colleague has created one', async () => {
  const { user, network, service } = await openClient(PATH, { as: 'admin' })
  await openRenewal(user, '临澜古城')
  // The order itself never reaches the service. In its place a renewal for the same tenant
  // appears, with another plan, 30 days and an amount of 1280, which the page must not mistake for
  // its own.
  network.intercept(ORDER, () => {
    const other = { planCode: 'season', durationDays: 30, amount: 1280, payChannel: 'wx' } as const
    orderRenewal(service.world.platform, { tenantId: 3, ...other })
    return Promise.reject(new TypeError('lost on its way'))
  })
  await user.click(screen.getByText('创建'))
  await screen.findByText(/目前没有查到刚才的操作/)
  await user.click(screen.getByText('知道了'))
  // The form has to be usable again, since nothing was created for this user.
  await waitFor(() => expect(screen.getByText('创建').closest('button')!.disabled).toBe(false))
  expect(screen.queryByText('续费单已创建')).toBeNull()
})

it('does not show the totals of another month', async () => {
  const { user, network } = await openClient(PATH, { as: 'admin', now: '2027-03-05 09:00' })
  // Matches the label by its end, because it begins with the month.
  const total = () => screen.getByText(/账单合计$/).parentElement!.textContent
  await waitFor(() => expect(total()).toMatch(/^2027-03 账单合计¥/))
  // From here on the service has no summary, so figures of March that stayed on the page would
  // show up under February.
  network.intercept('/api/v1/ec/package/billing/summary', async () => Response.json({ code: 0, data: null }))
  await user.click(screen.getByLabelText('结算月份'))
  await user.click(await screen.findByText('二月'))
  await waitFor(() => expect(total()).toBe('2027-02 账单合计—0 笔续费单'))
})

it('applies the payment status only on search, and resets it', async () => {
  const { user, network } = await openClient(PATH, { as: 'admin' })
  await screen.findByText('共 16 条')
  const searches = () => network.calls.filter((call) => call.includes('/renewal/list')).length
  await user.click(screen.getByLabelText('支付状态'))
  await user.click(await screen.findByText('待支付', { selector: '.el-select-dropdown__item span' }))
  // Still the one request from opening the page: choosing a status doesn't search by itself.
  expect(searches()).toBe(1)
  await user.click(screen.getByLabelText('第 2 页'))
  // The pattern ends after the page size, so a status added to the query would fail here. Paging
  // keeps to the filter of the last search.
  await waitFor(() => expect(network.calls.at(-1)).toMatch(/renewal\/list\?page=2&size=10$/))
  await user.click(screen.getByText('查询'))
  await screen.findByText('共 2 条')
  await user.click(screen.getByText('重置'))
  await screen.findByText('共 16 条')
})
