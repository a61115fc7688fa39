import { describe, expect, it } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'

const PATH = '/admin/ticket/type'

async function rowOf(name: string) {
  return within((await screen.findByText(name, { selector: 'b' })).closest('tr')!)
}

describe('ticket types', () => {
  it('saves a new type and shows it in the list', async () => {
    const { user } = await openClient(PATH, { as: 'manager' })
    await user.click(await screen.findByText('新增票型'))
    await user.click(await screen.findByText('保存'))
    await screen.findByText('请输入票型名称')

    await user.type(screen.getByLabelText('票型名称'), '清晨赶海票')
    await user.clear(screen.getByLabelText('售价（元）'))
    await user.type(screen.getByLabelText('售价（元）'), '19.99')
    await user.click(screen.getByText('保存'))

    await user.type(screen.getByPlaceholderText('票型名称'), '清晨{Enter}')
    const row = await rowOf('清晨赶海票')
    row.getByText('¥19.99')
    row.getByText('不限渠道')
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
  })
})
