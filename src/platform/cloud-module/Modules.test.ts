/*
 * Orders modules for tenants and compares the number of statements before and after, because each
 * accepted order creates one and a repeated order would bill twice. The tests lose replies, change
 * the tenant's modules behind the page and switch tenants at awkward moments. What the page shows
 * is checked together with the stored statements, so a correct message can't hide a wrong bill.
 */
import { expect, it, vi } from 'vitest'
import { loseReply, loseReplyAndRecord, openClient, screen, waitFor, within } from '#testing'
import { statements } from '#demo/tenants/statementBook'
import { tenants } from '#demo/tenants/tenantBook'
import { tenantApi } from '@/core/api/tenants'

const PATH = '/cloud/module'

/**
 * Finds the module's tile by its name. The checkbox and the subscription state are then looked up
 * inside this tile only.
 */
const tile = async (name: string) => within((await screen.findByText(name)).closest('label')!)
/**
 * Throws while the button shows another text, such as 查询结果, so calling it also checks that an
 * order can be submitted.
 */
const submit = () => screen.getByText('提交订购').closest('button')!

it('bills the selected modules only once when the response is lost, and leaves subscribed ones unchanged', async () => {
  const { user, network, service } = await openClient(PATH, { as: 'admin' })
  const billed = () => statements(service.world.platform).all().length
  const before = billed()
  // A module that is already subscribed can't be selected. The click only explains why, and there
  // is still nothing to submit.
  await user.click((await tile('智慧票务')).getByRole('checkbox'))
  await screen.findByText('「智慧票务」当前租户已开通')
  expect(submit().disabled).toBe(true)

  await user.click(await screen.findByText('酒店民宿'))
  await user.click((await tile('特产零售')).getByRole('checkbox'))
  await user.click(screen.getByText('按月'))
  // 7800.00 for 酒店民宿 and 4200.00 for 特产零售.
  await screen.findByText('已选 2 个模块 · 合计 ¥12000.00')

  network.intercept('/api/v1/module/subscribe', loseReply)
  // The spy lets the call through and is only there to read the order that was sent.
  const subscribe = vi.spyOn(tenantApi, 'subscribe')
  await user.click(submit())
  await screen.findByText('订购成功，已生成结算单')
  expect(subscribe.mock.lastCall![0]).toMatchObject({
    settleType: 'MONTH',
    modules: [
      { code: 'hotel', unitPriceCent: 780_000, duration: 1 },
      { unitPriceCent: 420_000, duration: 1 },
    ],
  })
  await waitFor(async () => (await tile('酒店民宿')).getByText('已开通'))
  // Selected modules are dropped after the order, or the next click would order them again.
  screen.getByText('已选 0 个模块 · 合计 ¥0.00')
  // One statement covers both modules.
  expect(billed()).toBe(before + 1)
})

it('does not order a module that a colleague has ordered meanwhile, and keeps the other selected ones', async () => {
  const { user, service } = await openClient(PATH, { as: 'admin' })
  await user.click(await screen.findByText('酒店民宿'))
  await user.click(await screen.findByText('特产零售'))
  // Subscribes the tenant after the page has loaded its catalogue, so the tile still looks
  // available when it is submitted.
  tenants(service.world.platform).get(1).modules.push('hotel')
  const billed = statements(service.world.platform).all().length
  await user.click(submit())
  await screen.findByText('「酒店民宿」刚刚开通，没有重复订购。请核对其余模块后再提交')
  // Only 特产零售 is left. It isn't ordered on its own either: the user has to submit again.
  await screen.findByText('已选 1 个模块 · 合计 ¥4200.00')
  expect(statements(service.world.platform).all()).toHaveLength(billed)
})

it('clears the selection when another tenant is chosen', async () => {
  const { user } = await openClient(PATH, { as: 'admin' })
  await user.click(await screen.findByText('酒店民宿'))
  await screen.findByText('已选 1 个模块 · 合计 ¥7800.00')
  await user.click(screen.getByLabelText('选择租户'))
  await user.click(await screen.findByText(/^青岫岩画遗址公园/))
  // Wait for the catalogue of the new tenant first, as the selection is checked without waiting.
  await waitFor(async () => (await tile('电商平台')).getByText('未开通'))
  screen.getByText('已选 0 个模块 · 合计 ¥0.00')
})

it('does not bill another tenant while the result of an order is unknown', async () => {
  const { user, network, service } = await openClient(PATH, { as: 'admin' })
  const billed = () => statements(service.world.platform).all().length
  const before = billed()
  const choose = async (name: RegExp) => {
    await user.click(screen.getByLabelText('选择租户'))
    await user.click(await screen.findByText(name, { selector: '.el-select-dropdown__item span' }))
  }
  await user.click(await screen.findByText('酒店民宿'))
  // With the catalogue lost as well, the page can't find out whether the order went through, and
  // offers 查询结果 in place of 提交订购.
  const reconnect = loseReplyAndRecord(network, '/api/v1/module/subscribe', '/api/v1/module/catalog')
  await user.click(submit())
  await screen.findByText(/结果也没有查到/)
  await user.click(screen.getByText('知道了'))
  await screen.findByText('查询结果')
  reconnect()

  await choose(/^青岫岩画遗址公园/)
  await user.click(await screen.findByText('酒店民宿'))
  // The open question belongs to the first tenant, so another one can be ordered for as usual.
  // Nothing is submitted here.
  expect(submit().disabled).toBe(false)
  await choose(/^澄湾岩汐国家地质公园/)
  await waitFor(async () => (await tile('酒店民宿')).getByText('已开通'))
  // Back at the first tenant the question is still open, even though the tile already shows the
  // module as subscribed. The answer confirms the earlier order and sends no new one.
  await user.click(screen.getByText('查询结果'))
  await screen.findByText(/已经生效/)
  await user.click(screen.getByText('知道了'))
  await screen.findByText('提交订购')
  expect(screen.queryByText('订购成功，已生成结算单')).toBeNull()
  // Proves that neither the change of tenant nor the later check has billed anything.
  expect(billed()).toBe(before + 1)
})

it('shows the catalogue without a tenant, but orders nothing', async () => {
  const { user, network } = await openClient(PATH, {
    as: 'admin',
    prepare: ({ network }) => {
      // Without the list of tenants none can be selected, while the catalogue is still loaded.
      network.disconnect('/api/v1/tenant/list')
    },
  })
  await user.click(await screen.findByText('智慧票务'))
  await user.click(submit())
  await screen.findByText('请先选择租户')
  expect(network.calls).toContain('GET /api/v1/module/catalog')
  expect(network.calls).not.toContain('POST /api/v1/module/subscribe')
})
