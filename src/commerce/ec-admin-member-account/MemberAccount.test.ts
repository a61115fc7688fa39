import { expect, it, onTestFinished } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { accountOf, memberLedger } from '#demo/memberAccounts/memberBook'
import { guardPresses } from '@/core/use/press'

const PATH = '/ec/admin/member-account'
const VISITOR = '80010001'
const OTHER = '80010038'

async function openOffice() {
  const client = await openClient(PATH, { as: 'manager' })
  const scope = client.service.world.tenant(1)
  await screen.findByRole('button', { name: VISITOR })
  screen.getByText('点击左侧任一行后在此操作')
  const press = async (name: string) => client.user.click(await screen.findByRole('button', { name }))
  const panel = () => screen.getByRole('heading', { name: '账户操作' }).closest('section')!
  return {
    ...client,
    scope,
    press,
    panel,
    /** The one who can sign in on a phone. */
    visitor: accountOf(scope, 9)!,
    ledgerOf: (accountId: number) => memberLedger(scope).where((entry) => entry.accountId === accountId),
    choose: async (account: string) => {
      await press(account)
      await within(panel()).findByText(account)
    },
    openTab: async (name: string) => client.user.click(await screen.findByRole('tab', { name })),
    async type(label: string, text: string) {
      const field = screen.getByLabelText(label)
      await client.user.clear(field)
      if (text) await client.user.type(field, text)
      await client.user.tab()
    },
  }
}

it('recharges to the cent, once although the answer was lost, and shows it in panel, list and ledger', async () => {
  const { network, press, type, choose, visitor, ledgerOf, panel } = await openOffice()
  await choose(VISITOR)
  await type('充值金额', '5001')
  await press('确认充值')
  await screen.findByText('单笔充值不能超过 5000 元')

  await type('充值金额', '0.125')
  await type('赠送金', '')
  const restore = network.intercept('/api/v1/member/account/recharge', async (pass) => {
    restore()
    return loseReply(pass)
  })
  await press('确认充值')
  await screen.findByText('充值成功')
  expect(visitor).toMatchObject({ principalCent: 20_013, giftCent: 3000 })
  expect(ledgerOf(visitor.accountId).at(-1)!.bizNo).toMatch(/^ADM\d{13}$/)
  await within(panel()).findByText('¥230.13')
  await screen.findByText('¥0.13')
  await screen.findByText('200.13', { selector: '.el-table *' })
})

it.each([
  ['充值', '确认充值', '充值成功'],
  ['发放积分', '确认发放', '发放成功'],
  ['调账', '提交调账', '调账成功'],
])('books once what an impatient hand presses again after a quick answer: %s', async (tab, button, done) => {
  const { press, type, choose, openTab, visitor, ledgerOf } = await openOffice()
  await choose(VISITOR)
  await openTab(tab)
  if (tab === '调账') {
    await type('金额增减（元）', '10')
    await type('原因', '补记')
    await type('复核人ID', '6')
  }
  const before = ledgerOf(visitor.accountId).length
  onTestFinished(guardPresses())
  const isFree = () =>
    expect(screen.getByRole('button', { name: button }).className).not.toContain('is-loading')
  await press(button)
  await screen.findByText(done)
  await waitFor(isFree)
  await press(button)
  await waitFor(isFree)
  expect(ledgerOf(visitor.accountId)).toHaveLength(before + 1)
})

it('offers to look again, for this member alone, while nobody knows whether it was booked', async () => {
  const { network, press, choose, visitor } = await openOffice()
  await choose(VISITOR)
  const hear = network.intercept('/api/v1/member/account/recharge', loseReply)
  const read = network.disconnect('/api/v1/member/account/ledger')
  await press('确认充值')
  await screen.findByText(/结果也没有查到/)
  await press('知道了')
  await screen.findByRole('button', { name: '查询结果' })
  await choose(OTHER)
  await screen.findByRole('button', { name: '确认充值' })
  await choose(VISITOR)
  hear()
  read()
  await press('查询结果')
  await screen.findByText('充值成功')
  expect(visitor.principalCent).toBe(30_000)
})

it('never lets the answer for one member take the place of another one chosen meanwhile', async () => {
  const { network, press, type, choose, panel, visitor } = await openOffice()
  await choose(VISITOR)
  await type('赠送金', '5')
  let answer = () => {}
  const waits = new Promise<void>((resolve) => (answer = resolve))
  network.intercept('/api/v1/member/account/recharge', async (pass) => {
    await waits
    return pass()
  })
  await press('确认充值')
  await choose(OTHER)
  answer()
  await screen.findByText('充值成功')
  await waitFor(() => expect(network.calls.at(-1)).toContain('/member/account/'))
  within(panel()).getByText(OTHER)
  expect(within(panel()).queryByText(VISITOR)).toBeNull()
  expect(visitor).toMatchObject({ principalCent: 30_000, giftCent: 3500 })
})

it('adjusts a book with a reason and a reviewer, and finds a lost answer in the ledger', async () => {
  const { network, user, press, type, choose, openTab, visitor, ledgerOf } = await openOffice()
  await choose(VISITOR)
  await openTab('调账')
  await press('提交调账')
  await screen.findByText('调账必须填写原因')
  expect(network.calls.filter((call) => call.includes('adjust'))).toEqual([])

  await type('金额增减（元）', '-12.5')
  await type('原因', '重复入账')
  await press('提交调账')
  await screen.findByText('请填写复核人ID')
  await type('复核人ID', '6')
  const restore = network.intercept('/api/v1/member/account/adjust', loseReply)
  await press('提交调账')
  await screen.findByText('调账成功')
  restore()
  expect(visitor.principalCent).toBe(18_750)
  expect(ledgerOf(visitor.accountId).filter(({ bizType }) => bizType === 'ADJUST')).toHaveLength(1)

  await user.click(screen.getByRole('combobox', { name: '账本' }))
  await user.click(await screen.findByRole('option', { name: '积分账' }))
  await type('积分增减', '12.6')
  await press('提交调账')
  await waitFor(() => expect(visitor.points).toBe(873))
})

it('shows entries of all accounts, then those of the chosen one by type; closes at the first press', async () => {
  const { user, press, choose, openTab, visitor } = await openOffice()
  const ledger = screen.getByRole('heading', { name: '三账流水' }).closest('section')!
  await within(ledger).findByText(/^共 1\d\d 条$/)
  await choose(VISITOR)
  await within(ledger).findByText('共 10 条')
  await within(ledger).findByText('360 分')
  await user.click(within(ledger).getByRole('combobox', { name: '类型' }))
  await user.click(await screen.findByRole('option', { name: '赠送' }))
  await within(ledger).findByText('共 1 条')
  within(ledger).getByText('¥30.00')

  await openTab('状态')
  await press('注销')
  await screen.findByText('状态已更新')
  expect(visitor.status).toBe('CLOSED')
  await screen.findByText('注销', { selector: '.el-tag *' })
})

it('says whose account it is, and credits nobody any more once another one is looked for', async () => {
  const { user, network, choose, panel } = await openOffice()
  await choose(VISITOR)
  within(panel()).getByText('叶** 139****0009')
  await user.type(screen.getByLabelText('姓名 / 手机号'), '没有这个人{Enter}')
  await within(panel()).findByText('点击左侧任一行后在此操作')
  await screen.findByText('暂无会员账户')
  expect(screen.queryByRole('button', { name: '确认充值' })).toBeNull()
  expect(network.calls.at(-1)).not.toContain('userId')
})

it('opens no lost card again that a colleague has closed since', async () => {
  const { press, choose, openTab, visitor, panel } = await openOffice()
  await choose(VISITOR)
  await openTab('状态')
  await press('挂失（冻结余额）')
  await screen.findByText('状态已更新')
  visitor.status = 'CLOSED'
  await press('解除挂失')
  await screen.findByText(/^这条资料刚被别人修改，本次操作没有执行/)
  expect(visitor.status).toBe('CLOSED')
  within(panel()).getByText(VISITOR)
})
