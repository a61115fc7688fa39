/*
 * Drives the ticket type page as a user would, against the demo service. Each test opens its own
 * client, acts through visible texts and labels, and then checks the page, the stored record or
 * the list of network calls. Failures are staged by intercepting or disconnecting a path, which
 * returns a function that restores it. The first block covers the list and its dialog, and the
 * last one the sale channels, whose selection can trigger an authorisation of its own.
 */
import { describe, expect, it } from 'vitest'
import { loseReply, openClient, screen, removePermission, waitFor, within } from '#testing'
import type { Permission } from '#demo/accounts/permissions'
import type { DemoService } from '#demo/index'
import { ticketTypes } from '#demo/tickets/ticketTypes'

const PATH = '/admin/ticket/type'

type User = Awaited<ReturnType<typeof openClient>>['user']

/**
 * Options for openClient that sign in as the manager but take one permission away in the demo
 * service.
 */
const withoutPermission = (permission: Permission) => ({
  as: 'manager',
  prepare: ({ service }: { service: DemoService }) => removePermission(service, permission),
})

/**
 * Returns queries bound to one table row. The name is looked up in a b element only, so the same
 * text in a dialog or message does not match. Call it again after a reload, because the old row
 * may have been replaced.
 */
async function rowOf(name: string) {
  return within((await screen.findByText(name, { selector: 'b' })).closest('tr')!)
}

describe('the ticket type page', () => {
  it('creates a new type, and shows it in the list', async () => {
    const { user } = await openClient(PATH, { as: 'manager' })
    await user.click(await screen.findByText('新增票型'))
    await user.click(await screen.findByText('保存'))
    await screen.findByText('请输入票型名称')
    // The failed validation must move the focus to the name field, since the typing below goes to
    // whatever element has the focus.
    await waitFor(() => expect(document.activeElement).toBe(screen.getByLabelText('票型名称')))

    await user.keyboard('清晨赶海票')
    // The price of a new type starts at 0, so it is cleared first. Otherwise the typed digits
    // would be added to it.
    await user.clear(screen.getByLabelText('售价（元）'))
    await user.type(screen.getByLabelText('售价（元）'), '19.99')
    await user.click(screen.getByText('保存'))

    await user.type(screen.getByPlaceholderText('票型名称'), '清晨{Enter}')
    const row = await rowOf('清晨赶海票')
    row.getByText('¥19.99')
    row.getByText('不限渠道')
  })

  it('creates a new type only once when the response is lost', async () => {
    const { network, user } = await openClient(PATH, { as: 'manager' })
    await user.click(await screen.findByText('新增票型'))
    await user.type(await screen.findByLabelText('票型名称'), '清晨赶海票')
    network.intercept('/api/v1/ticket-type', loseReply)
    // Paths below the collection are passed through, so that the lost reply concerns the creation
    // itself.
    network.intercept('/api/v1/ticket-type/', (pass) => pass())
    await user.click(screen.getByText('保存'))
    await screen.findByText('已新增')
    // The page has to find out that the type exists instead of sending the request again, which
    // would create a second one.
    expect(network.calls.filter((call) => call === 'POST /api/v1/ticket-type')).toHaveLength(1)
  })

  it('keeps the price that a colleague has changed since the list was loaded', async () => {
    const { service, user } = await openClient(PATH, { as: 'manager' })
    const row = await rowOf('成人票')
    const type = ticketTypes(service.world.tenant(1)).where(({ name }) => name === '成人票')[0]!
    // Changes the stored record directly, so the row on the screen still has the old price when
    // the dialog is opened.
    type.priceCent = 13_500
    await user.click(row.getByText('编辑'))
    await user.type(await screen.findByLabelText('票型名称'), '（旺季）')
    await user.click(screen.getByText('保存'))
    await waitFor(() => expect(type.name).toBe('成人票（旺季）'))
    expect(type.priceCent).toBe(13_500)
  })

  it('moves a type to another area without the gates of the old one', async () => {
    const typeOf = ({ world }: DemoService) => ticketTypes(world.tenant(1)).get(1)
    const { service, user } = await openClient(PATH, {
      as: 'manager',
      prepare: ({ service }) => {
        // The lists are stored as JSON text. They must hold something beforehand, or the check for
        // empty lists below would prove nothing.
        Object.assign(typeOf(service), { gateIds: '[1]', spotIds: '[1]' })
      },
    })
    await user.click((await rowOf('成人票')).getByText('编辑'))
    await user.click(await screen.findByLabelText('所属景区', { selector: 'input' }))
    await user.click(await screen.findByText('望潮海蚀栈道'))
    await user.click(screen.getByText('保存'))
    await screen.findByText('已保存')
    expect(typeOf(service)).toMatchObject({ scenicId: 2, gateIds: '[]', spotIds: '[]' })
  })

  it('keeps the dialog and its values when saving fails', async () => {
    const { network, user } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('成人票')).getByText('编辑'))
    await user.type(await screen.findByLabelText('票型名称'), '（旺季）')
    network.disconnect('/api/v1/ticket-type')
    await user.click(screen.getByText('保存'))

    await screen.findByText('无法连接到服务，请确认后端已启动')
    expect(screen.getByLabelText<HTMLInputElement>('票型名称').value).toBe('成人票（旺季）')
  })

  // The reply is held back while the user tries to leave the dialog by button and by key. Only a
  // reloaded list can show the new name at the end.
  it('keeps the dialog open until the service has responded, so that the list is reloaded', async () => {
    const { network, user } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('成人票')).getByText('编辑'))
    await user.type(await screen.findByLabelText('票型名称'), '（旺季）')
    // Does nothing until the interceptor runs and puts the resolve function of its promise here.
    let sendResponse = () => {}
    const undo = network.intercept('/api/v1/ticket-type', async (pass) => {
      await new Promise<void>((resolve) => (sendResponse = resolve))
      return pass()
    })
    await user.click(screen.getByText('保存'))
    // Ends the interception for later requests, such as the reload of the list. The saving request
    // is already waiting in the handler and stays there until sendResponse is called.
    undo()
    await user.click(screen.getByText('取消'))
    await user.keyboard('{Escape}')
    sendResponse()
    await rowOf('成人票（旺季）')
  })

  it('shows an error instead of an empty list when loading failed', async () => {
    let reconnect = () => {}
    const { user } = await openClient(PATH, {
      as: 'manager',
      prepare: ({ network }) => {
        // Cut off during preparation, so that the very first load fails.
        reconnect = network.disconnect('/api/v1/ticket-type')
      },
    })
    const retry = await screen.findByText('重新加载')
    // A failed load must not claim that no type matches. The query returns null for a missing
    // text, where getByText would throw.
    expect(screen.queryByText('没有符合条件的票型')).toBeNull()
    reconnect()
    await user.click(retry)
    await rowOf('成人票')
  })

  it('takes a type off sale, and deletes it after a confirmation', async () => {
    const { user } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('夜游潮音')).getByText('下架'))
    // Looks the row up anew on each attempt, because the list may be rendered again after the
    // change.
    await waitFor(async () => (await rowOf('夜游潮音')).getByText('已下架'))

    await user.click((await rowOf('夜游潮音')).getByText('删除'))
    await screen.findByText('确定删除票型「夜游潮音」吗？已售出的订单不受影响。')
    await user.click(screen.getByText('确定'))
    await waitFor(() => expect(screen.queryByText('夜游潮音')).toBeNull())
    // The visitors' shop has listed the type, and must still load without it.
    const shop = await fetch('/api/v1/ec/ticket/sale-list')
    expect(await shop.json()).toMatchObject({ code: 0 })
  })
})

it('shows the types read-only without the permission to edit them', async () => {
  await openClient(PATH, withoutPermission('ticket:type:edit'))
  const row = await rowOf('成人票')
  row.getByText('只读')
  expect(row.queryByText('编辑')).toBeNull()
  expect(screen.queryByText('新增票型')).toBeNull()
})

describe('sale channels', () => {
  const field = () => within(document.querySelector<HTMLElement>('.channel-field')!)
  // The pattern matches any text that is not empty. With no tags the result is an empty list, so
  // that tests can expect an empty selection.
  const selectedTags = () => field().queryAllByText(/./, { selector: '.el-select__tags-text' })
  const names = () => selectedTags().map(({ textContent }) => textContent)

  /**
   * Selects a channel that is not authorised for the area, and answers the question whether to authorise it.
   */
  async function selectUnauthorised(user: User, answer: string) {
    // The hint has to be there before the field is opened.
    await waitFor(() => field().getByText('可多选（来自 OTA 配置中已配置完成的渠道）'))
    await user.click(field().getByLabelText('OTA 渠道', { selector: 'input' }))
    await user.click(await screen.findByText('携程'))
    await screen.findByText(/^「携程」尚未授权给本景区/)
    // The selector restricts the search to the message box, because the dialog behind it has a
    // button with the text 取消 as well.
    await user.click(screen.getByText(answer, { selector: '.el-message-box__btns span' }))
  }

  it('are authorised for the area when selected, and limit the type', async () => {
    const { user } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('夜游潮音')).getByText('编辑'))
    await selectUnauthorised(user, '开通并选中')
    await screen.findByText('已开通「携程」，该渠道可以开始卖票')
    await user.click(screen.getByText('保存'))
    await waitFor(async () => (await rowOf('夜游潮音')).getByText('携程'))
  })

  // An empty selection means that a type is sold on all channels. Removing the last channel would
  // therefore widen the sale, so the page has to ask first, and no PUT may be sent before the
  // answer.
  it('are not saved as “all channels” without asking after all of them were removed', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('夜游潮音')).getByText('编辑'))
    await selectUnauthorised(user, '取消')
    await waitFor(() => expect(names()).toEqual([]))
    await user.click(screen.getByText('保存'))
    await screen.findByText(/这个票型将不限渠道销售/)
    expect(network.calls.filter((call) => call.startsWith('PUT'))).toEqual([])
  })

  it('stay selected when a new one is refused', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('家庭年卡')).getByText('编辑'))
    // Answers with success without passing the request on, so nothing is authorised. The page must
    // notice this from the channel's state, not from the reply.
    network.intercept('/api/v1/channel/auth/save', async () => Response.json({ code: 0, data: null }))
    await selectUnauthorised(user, '开通并选中')
    await screen.findByText('以下渠道仍未授权，已取消勾选 —— 携程：仍未授权')
    await waitFor(() => expect(names()).toEqual(['窗口售票', '自助机']))
  })

  it('stay selected, except the new one, when the options cannot be reloaded', async () => {
    const { user, network } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('家庭年卡')).getByText('编辑'))
    // Waits for the saved channels before the connection is cut, so that only the reload after the
    // authorisation fails.
    await waitFor(() => expect(names()).toEqual(['窗口售票', '自助机']))
    const reconnect = network.disconnect('/api/v1/channel/select-options')
    await selectUnauthorised(user, '开通并选中')
    const retry = await screen.findByText('重新加载')
    reconnect()
    await user.click(retry)
    await waitFor(() => expect(names()).toEqual(['窗口售票', '自助机']))
  })

  it('cannot be authorised without the permission', async () => {
    const { user } = await openClient(PATH, withoutPermission('ticket:channel:auth'))
    await user.click((await rowOf('夜游潮音')).getByText('编辑'))
    await user.click(await screen.findByLabelText('OTA 渠道', { selector: 'input' }))
    await user.click(await screen.findByText('未授权（需渠道授权权限）'))
    // The option is listed with the reason, but a click on it must not select it.
    expect(names()).toEqual([])
  })
})
