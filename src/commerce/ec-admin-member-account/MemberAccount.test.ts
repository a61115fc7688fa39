/*
 * Works through the member account page: recharges, points, adjustments, card states and the
 * ledger, with the demo member book as the reference for what was really booked. A shared opener
 * returns the client together with helpers to choose a member, fill in fields and read the ledger.
 * Most money checks start from the same visitor with 20000 cents of principal and 3000 cents of
 * gift money. Choosing a member comes first, because the panel offers no actions without one.
 */
import { expect, it, onTestFinished } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { accountOf, memberLedger } from '#demo/memberAccounts/memberBook'
import { guardClicks } from '@/core/use/clickGuard'

const PATH = '/ec/admin/member-account'
const VISITOR = '80010001'
const OTHER = '80010038'

async function openOffice() {
  const client = await openClient(PATH, { as: 'manager' })
  const scope = client.service.world.tenant(1)
  await screen.findByRole('button', { name: VISITOR })
  // Before a member is chosen the panel shows nothing but this hint.
  screen.getByText('点击左侧任一行后在此操作')
  const click = async (name: string) => client.user.click(await screen.findByRole('button', { name }))
  const panel = () => screen.getByRole('heading', { name: '账户操作' }).closest('section')!
  return {
    ...client,
    scope,
    click,
    panel,
    /** The account of the visitor who can sign in on a phone. */
    visitor: accountOf(scope, 9)!,
    // Reads the book anew on each call, so a count taken before an action can be compared with one
    // taken after it.
    ledgerOf: (accountId: number) => memberLedger(scope).where((entry) => entry.accountId === accountId),
    // Waits until the panel names the account, so that the next click cannot act on the member
    // chosen before.
    choose: async (account: string) => {
      await click(account)
      await within(panel()).findByText(account)
    },
    openTab: async (name: string) => client.user.click(await screen.findByRole('tab', { name })),
    // An empty text leaves the field cleared. The final Tab moves the focus away, so that a field
    // which takes over its value on change has done so before the next click.
    async type(label: string, text: string) {
      const field = screen.getByLabelText(label)
      await client.user.clear(field)
      if (text) await client.user.type(field, text)
      await client.user.tab()
    },
  }
}

it('recharges to the cent, only once when the response is lost, and updates panel, list and ledger', async () => {
  const { network, click, type, choose, visitor, ledgerOf, panel } = await openOffice()
  await choose(VISITOR)
  await type('充值金额', '5001')
  await click('确认充值')
  await screen.findByText('单笔充值不能超过 5000 元')

  // 0.125 yuan are 12.5 cents, booked as 13: the principal goes from 20000 to 20013, and an empty
  // gift field adds nothing to the 3000.
  await type('充值金额', '0.125')
  await type('赠送金', '')
  const restore = network.intercept('/api/v1/member/account/recharge', async (pass) => {
    // Only the first request loses its answer. If the page sent the recharge again, that one would
    // be booked normally and show up in the balance.
    restore()
    return loseReply(pass)
  })
  await click('确认充值')
  await screen.findByText('充值成功')
  expect(visitor).toMatchObject({ principalCent: 20_013, giftCent: 3000 })
  expect(ledgerOf(visitor.accountId).at(-1)!.bizNo).toMatch(/^ADM\d{13}$/)
  // The panel shows principal and gift money together: 200.13 + 30.00 = 230.13. The list further
  // down shows the principal alone.
  await within(panel()).findByText('¥230.13')
  await screen.findByText('¥0.13')
  await screen.findByText('200.13', { selector: '.el-table *' })
})

it.each([
  ['充值', '确认充值', '充值成功'],
  ['发放积分', '确认发放', '发放成功'],
  ['调账', '提交调账', '调账成功'],
])(
  'books only once when the button is clicked again right after a quick response: %s',
  async (tab, button, done) => {
    const { click, type, choose, openTab, visitor, ledgerOf } = await openOffice()
    await choose(VISITOR)
    await openTab(tab)
    // The adjustment form cannot be sent without these fields. The other two tabs can be sent with
    // the values they start with.
    if (tab === '调账') {
      await type('金额增减（元）', '10')
      await type('原因', '补记')
      await type('复核人ID', '6')
    }
    const before = ledgerOf(visitor.accountId).length
    // The guard is switched on here, after the setup clicks, and the function it returns removes
    // it when the test ends, even if it fails.
    onTestFinished(guardClicks())
    const isFree = () =>
      expect(screen.getByRole('button', { name: button }).className).not.toContain('is-loading')
    await click(button)
    await screen.findByText(done)
    await waitFor(isFree)
    // This click comes as soon as the button stops loading, so the loading state no longer blocks
    // it and only the guard can.
    await click(button)
    await waitFor(isFree)
    expect(ledgerOf(visitor.accountId)).toHaveLength(before + 1)
  },
)

it('offers "查询结果", for this member only, while the result of a recharge is unknown', async () => {
  const { network, click, choose, visitor } = await openOffice()
  await choose(VISITOR)
  const reconnectRecharge = network.intercept('/api/v1/member/account/recharge', loseReply)
  // With the ledger unreachable too, the page can neither receive the result nor look it up.
  const reconnectLedger = network.disconnect('/api/v1/member/account/ledger')
  await click('确认充值')
  await screen.findByText(/结果也没有查到/)
  await click('知道了')
  await screen.findByRole('button', { name: '查询结果' })
  await choose(OTHER)
  // The open question belongs to one member, so another one must get the normal recharge button.
  await screen.findByRole('button', { name: '确认充值' })
  await choose(VISITOR)
  reconnectRecharge()
  reconnectLedger()
  await click('查询结果')
  await screen.findByText('充值成功')
  // 20000 plus the form's starting amount of 10000 cents. A second booking would have made it
  // 40000.
  expect(visitor.principalCent).toBe(30_000)
})

it('keeps the selected member when the response for the previous one arrives', async () => {
  const { network, click, type, choose, panel, visitor } = await openOffice()
  await choose(VISITOR)
  await type('赠送金', '5')
  let sendResponse = () => {}
  const waits = new Promise<void>((resolve) => (sendResponse = resolve))
  network.intercept('/api/v1/member/account/recharge', async (pass) => {
    // The request is held before it is passed on, so the booking itself also happens after the
    // other member was chosen.
    await waits
    return pass()
  })
  await click('确认充值')
  await choose(OTHER)
  sendResponse()
  await screen.findByText('充值成功')
  // Waits for the remaining responses, since one of them could still switch the panel back to the
  // previous member.
  await network.answered()
  within(panel()).getByText(OTHER)
  expect(within(panel()).queryByText(VISITOR)).toBeNull()
  // The recharge still belongs to the member it was sent for: 3000 + 500 cents of gift money.
  expect(visitor).toMatchObject({ principalCent: 30_000, giftCent: 3500 })
})

it('does not report a recharge as done while the member still has to pay', async () => {
  const { network, click, choose } = await openOffice()
  await choose(VISITOR)
  // The response counts as successful but carries only a payment number, so no money has been
  // booked yet.
  network.intercept('/api/v1/member/account/recharge', async () =>
    Response.json({ code: 0, data: { payNo: 'P1' } }),
  )
  await click('确认充值')
  await screen.findByText(/尚未入账/)
  expect(screen.queryByText('充值成功')).toBeNull()
})

it('adjusts an account with reason and reviewer, and finds the entry in the ledger after a lost response', async () => {
  const { network, user, click, type, choose, openTab, visitor, ledgerOf } = await openOffice()
  await choose(VISITOR)
  await openTab('调账')
  await click('提交调账')
  await screen.findByText('调账必须填写原因')
  // A form without a reason is stopped on the page, before any request.
  expect(network.calls.filter((call) => call.includes('adjust'))).toEqual([])

  await type('金额增减（元）', '-12.5')
  await type('原因', '重复入账')
  await click('提交调账')
  await screen.findByText('请填写复核人ID')
  await type('复核人ID', '6')
  const restore = network.intercept('/api/v1/member/account/adjust', loseReply)
  await click('提交调账')
  await screen.findByText('调账成功')
  restore()
  // 20000 - 1250 = 18750 cents, so the deduction was made once.
  expect(visitor.principalCent).toBe(18_750)
  expect(ledgerOf(visitor.accountId).filter(({ bizType }) => bizType === 'ADJUST')).toHaveLength(1)

  await user.click(screen.getByRole('combobox', { name: '账本' }))
  await user.click(await screen.findByRole('option', { name: '积分账' }))
  // Points are whole numbers: 12.6 is rounded to 13, which takes the account from 860 to 873.
  await type('积分增减', '12.6')
  await click('提交调账')
  await waitFor(() => expect(visitor.points).toBe(873))
})

it('filters the ledger by account and type, and closes an account without a confirmation', async () => {
  const { user, click, choose, openTab, visitor } = await openOffice()
  const ledger = screen.getByRole('heading', { name: '三账流水' }).closest('section')!
  // The unfiltered ledger has to be loaded first, so that the 10 entries below are clearly the
  // effect of choosing the member.
  await within(ledger).findByText(/^共 1\d\d 条$/)
  await choose(VISITOR)
  await within(ledger).findByText('共 10 条')
  await within(ledger).findByText('360 分')
  await user.click(within(ledger).getByRole('combobox', { name: '类型' }))
  await user.click(await screen.findByRole('option', { name: '赠送' }))
  await within(ledger).findByText('共 1 条')
  within(ledger).getByText('¥30.00')

  await openTab('状态')
  await click('注销')
  await screen.findByText('状态已更新')
  expect(visitor.status).toBe('CLOSED')
  await screen.findByText('注销', { selector: '.el-tag *' })
})

it('shows the name of the member, and clears the panel when another member is searched', async () => {
  const { user, network, choose, panel } = await openOffice()
  await choose(VISITOR)
  within(panel()).getByText('叶** 139****0009')
  // Searching for someone else ends the selection, even when nobody is found.
  await user.type(screen.getByLabelText('姓名 / 手机号'), '没有这个人{Enter}')
  await within(panel()).findByText('点击左侧任一行后在此操作')
  await screen.findByText('暂无会员账户')
  expect(screen.queryByRole('button', { name: '确认充值' })).toBeNull()
  // The ledger must also stop filtering by the member who is no longer selected.
  expect(network.calls.at(-1)).not.toContain('userId')
})

it('does not reactivate a lost card that a colleague has closed', async () => {
  const { click, choose, openTab, visitor, panel } = await openOffice()
  await choose(VISITOR)
  await openTab('状态')
  await click('挂失（冻结余额）')
  await screen.findByText('状态已更新')
  // Set directly in the book, so the page still offers to lift the loss report.
  visitor.status = 'CLOSED'
  await click('解除挂失')
  await screen.findByText(/^这条资料刚被别人修改，本次操作没有执行/)
  expect(visitor.status).toBe('CLOSED')
  // The refused action leaves the member selected.
  within(panel()).getByText(VISITOR)
})
