import { expect, it, vi } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

const PATH = '/cloud/ec/billing'

it('orders a renewal once though the reply is lost, and shows it paid when the service says so', async () => {
  const { user, network } = await openClient(PATH, { as: 'admin', now: '2027-03-05 09:00' })
  await user.click(await screen.findByText('创建续费单'))
  await user.click(await screen.findByLabelText('租户'))
  await user.click(await screen.findByText('海风谷乐园', { selector: '.el-select-dropdown__item span' }))
  await user.click(screen.getByLabelText('套餐'))
  await user.click(await screen.findByText('基础版（¥9800.00 / 365 天）'))
  expect(screen.getByLabelText<HTMLInputElement>('时长（天）').value).toBe('365')
  await user.clear(screen.getByLabelText('金额（元）'))
  await user.type(screen.getByLabelText('金额（元）'), '8888.8')

  network.intercept('/api/v1/ec/package/renewal/create-order', loseReply)
  await user.click(screen.getByText('创建'))
  await screen.findByText('续费单已创建')
  const row = async () => within((await screen.findByText('¥8888.80')).closest('tr')!)
  ;(await row()).getByText('待支付')

  vi.setSystemTime(new Date('2027-03-05T09:05'))
  await user.click(screen.getByText('查询'))
  await waitFor(async () => (await row()).getByText('已支付'))
})

it('filters by the state of payment when asked to, and forgets it with “重置”', async () => {
  const { user, network } = await openClient(PATH, { as: 'admin' })
  await screen.findByText('共 16 条')
  const searches = () => network.calls.filter((call) => call.includes('/renewal/list')).length
  await user.click(screen.getByLabelText('支付状态'))
  await user.click(await screen.findByText('待支付', { selector: '.el-select-dropdown__item span' }))
  expect(searches()).toBe(1)
  await user.click(screen.getByText('查询'))
  await screen.findByText('共 2 条')
  await user.click(screen.getByText('重置'))
  await screen.findByText('共 16 条')
})
