import { describe, expect, it } from 'vitest'
import { loseReply, openClient, screen, takeRight, waitFor, within } from '#testing'
import type { Permission } from '#demo/accounts/permissions'
import type { DemoService } from '#demo/index'
import { ticketTypes } from '#demo/tickets/ticketTypes'

const PATH = '/admin/ticket/type'

type User = Awaited<ReturnType<typeof openClient>>['user']

const withoutRight = (right: Permission) => ({
  as: 'manager',
  prepare: ({ service }: { service: DemoService }) => takeRight(service, right),
})

async function rowOf(name: string) {
  return within((await screen.findByText(name, { selector: 'b' })).closest('tr')!)
}

describe('ticket types', () => {
  it('saves a new type and shows it in the list', async () => {
    const { user } = await openClient(PATH, { as: 'manager' })
    await user.click(await screen.findByText('新增票型'))
    await user.click(await screen.findByText('保存'))
    await screen.findByText('请输入票型名称')
    await waitFor(() => expect(document.activeElement).toBe(screen.getByLabelText('票型名称')))

    await user.keyboard('清晨赶海票')
    await user.clear(screen.getByLabelText('售价（元）'))
    await user.type(screen.getByLabelText('售价（元）'), '19.99')
    await user.click(screen.getByText('保存'))

    await user.type(screen.getByPlaceholderText('票型名称'), '清晨{Enter}')
    const row = await rowOf('清晨赶海票')
    row.getByText('¥19.99')
    row.getByText('不限渠道')
  })

  it('makes one new type though the reply is lost', async () => {
    const { network, user } = await openClient(PATH, { as: 'manager' })
    await user.click(await screen.findByText('新增票型'))
    await user.type(await screen.findByLabelText('票型名称'), '清晨赶海票')
    network.intercept('/api/v1/ticket-type', loseReply)
    network.intercept('/api/v1/ticket-type/', (pass) => pass())
    await user.click(screen.getByText('保存'))
    await screen.findByText('已新增')
    expect(network.calls.filter((call) => call === 'POST /api/v1/ticket-type')).toHaveLength(1)
  })

  it('keeps the price that a colleague has changed since the list came', async () => {
    const { service, user } = await openClient(PATH, { as: 'manager' })
    const row = await rowOf('成人票')
    const type = ticketTypes(service.world.tenant(1)).where(({ name }) => name === '成人票')[0]!
    type.priceCent = 13_500
    await user.click(row.getByText('编辑'))
    await user.type(await screen.findByLabelText('票型名称'), '（旺季）')
    await user.click(screen.getByText('保存'))
    await waitFor(() => expect(type.name).toBe('成人票（旺季）'))
    expect(type.priceCent).toBe(13_500)
  })

  it('keeps the dialog and what was typed when saving fails', async () => {
    const { network, user } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('成人票')).getByText('编辑'))
    await user.type(await screen.findByLabelText('票型名称'), '（旺季）')
    network.disconnect('/api/v1/ticket-type')
    await user.click(screen.getByText('保存'))

    await screen.findByText('无法连接到服务，请确认后端已启动')
    expect(screen.getByLabelText<HTMLInputElement>('票型名称').value).toBe('成人票（旺季）')
  })

  it('stays open until the service has answered, so that the list learns of the change', async () => {
    const { network, user } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('成人票')).getByText('编辑'))
    await user.type(await screen.findByLabelText('票型名称'), '（旺季）')
    let answer = () => {}
    const undo = network.intercept('/api/v1/ticket-type', async (pass) => {
      await new Promise<void>((resolve) => (answer = resolve))
      return pass()
    })
    await user.click(screen.getByText('保存'))
    undo()
    await user.click(screen.getByText('取消'))
    await user.keyboard('{Escape}')
    answer()
    await rowOf('成人票（旺季）')
  })

  it('shows a failed load as a failure, never as an empty list', async () => {
    let reconnect = () => {}
    const { user } = await openClient(PATH, {
      as: 'manager',
      prepare: ({ network }) => void (reconnect = network.disconnect('/api/v1/ticket-type')),
    })
    const retry = await screen.findByText('重新加载')
    expect(screen.queryByText('没有符合条件的票型')).toBeNull()
    reconnect()
    await user.click(retry)
    await rowOf('成人票')
  })

  it('takes a type off sale, and removes it after asking', async () => {
    const { user } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('夜游潮音')).getByText('下架'))
    await waitFor(async () => (await rowOf('夜游潮音')).getByText('已下架'))

    await user.click((await rowOf('夜游潮音')).getByText('删除'))
    await screen.findByText('确定删除票型「夜游潮音」吗？已售出的订单不受影响。')
    await user.click(screen.getByText('确定'))
    await waitFor(() => expect(screen.queryByText('夜游潮音')).toBeNull())
    const shop = await fetch('/api/v1/ec/ticket/sale-list')
    expect(await shop.json()).toMatchObject({ code: 0 })
  })
})

it('only shows the types to those who may not edit them', async () => {
  await openClient(PATH, withoutRight('ticket:type:edit'))
  const row = await rowOf('成人票')
  row.getByText('只读')
  expect(row.queryByText('编辑')).toBeNull()
  expect(screen.queryByText('新增票型')).toBeNull()
})

describe('sale channels', () => {
  const field = () => within(document.querySelector<HTMLElement>('.channel-field')!)
  const ticked = () => field().queryAllByText(/./, { selector: '.el-select__tags-text' })
  const names = () => ticked().map(({ textContent }) => textContent)

  /** Ticks a platform that the area doesn't have yet, and answers the question whether to authorise it. */
  async function tickClosed(user: User, answer: string) {
    await waitFor(() => field().getByText('可多选（来自 OTA 配置中已配置完成的渠道）'))
    await user.click(field().getByLabelText('OTA 渠道', { selector: 'input' }))
    await user.click(await screen.findByText('携程'))
    await screen.findByText(/^「携程」尚未授权给本景区/)
    await user.click(screen.getByText(answer, { selector: '.el-message-box__btns span' }))
  }

  it('are authorised for the area when ticked, and limit the type', async () => {
    const { user } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('夜游潮音')).getByText('编辑'))
    await tickClosed(user, '开通并选中')
    await screen.findByText('已开通「携程」，该渠道可以开始卖票')
    await user.click(screen.getByText('保存'))
    await waitFor(async () => (await rowOf('夜游潮音')).getByText('携程'))
  })

  it('that were all taken back are not saved as “every channel” without a question', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('夜游潮音')).getByText('编辑'))
    await tickClosed(user, '取消')
    await waitFor(() => expect(names()).toEqual([]))
    await user.click(screen.getByText('保存'))
    await screen.findByText(/这个票型将不限渠道销售/)
    expect(network.calls.filter((call) => call.startsWith('PUT'))).toEqual([])
  })

  it('stay ticked when the one just asked for is still refused', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('家庭年卡')).getByText('编辑'))
    network.intercept('/api/v1/channel/auth/save', async () => Response.json({ code: 0, data: null }))
    await tickClosed(user, '开通并选中')
    await screen.findByText('以下渠道仍未授权，已取消勾选 —— 携程：仍未授权')
    await waitFor(() => expect(names()).toEqual(['窗口售票', '自助机']))
  })

  it('stay ticked, but for the one just asked for, when nobody knows what is open now', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('家庭年卡')).getByText('编辑'))
    await waitFor(() => expect(names()).toEqual(['窗口售票', '自助机']))
    const reconnect = network.disconnect('/api/v1/channel/select-options')
    await tickClosed(user, '开通并选中')
    const retry = await screen.findByText('重新加载')
    reconnect()
    await user.click(retry)
    await waitFor(() => expect(names()).toEqual(['窗口售票', '自助机']))
  })

  it('are no choice for those who may not authorise them', async () => {
    const { user } = await openClient(PATH, withoutRight('ticket:channel:auth'))
    await user.click((await rowOf('夜游潮音')).getByText('编辑'))
    await user.click(await screen.findByLabelText('OTA 渠道', { selector: 'input' }))
    await user.click(await screen.findByText('未授权（需渠道授权权限）'))
    expect(names()).toEqual([])
  })
})
