/*
 * Runs the page for sales channels against the demo service and checks the stored channels after
 * the user's actions. The cases cover a lost reply, a change by somebody else, enabling and
 * disabling, and deletion. They rely on the three channels in the demo data.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { otaChannels } from '#demo/otaChannels/otaBook'
import type { DemoService } from '#demo/index'
import { channelApi } from '@/core/api/tickets'

const savedChannels = ({ world }: DemoService) => otaChannels(world.tenant(1)).all()
/**
 * Looks for the name inside a tag, because the same text may occur elsewhere on the page, and
 * returns queries limited to that table row.
 */
const rowOf = async (name: string) =>
  within((await screen.findByText(name, { selector: '.el-tag *' })).closest('tr')!)

const choose = async (
  user: Awaited<ReturnType<typeof openClient>>['user'],
  label: string,
  option: string,
) => {
  await user.click(await screen.findByLabelText(label, { selector: '.form-dialog input' }))
  await user.click(await screen.findByText(option, { selector: '.el-select-dropdown__item *' }))
}

it('adds a channel only once when the response is lost, and sends credit only in the credit mode', async () => {
  const { user, service, network } = await openClient('/admin/ota', { as: 'manager' })
  await user.click(await screen.findByText('新增渠道'))
  await user.click(await screen.findByText('保存'))
  await screen.findByText('请选择渠道并填写渠道名称')

  await user.type(screen.getByLabelText('渠道名称'), '自定义')
  await choose(user, '渠道', '飞猪（ota_fliggy）')
  // Choosing a channel replaces the name that was typed before.
  expect(screen.getByLabelText<HTMLInputElement>('渠道名称').value).toBe('飞猪')
  await choose(user, '结算模式', '信用')
  await user.type(await screen.findByLabelText('信用值'), '800')
  // The credit of 800 was entered in the credit mode. After this switch it must be stored as null.
  await choose(user, '结算模式', '线下')
  // Only the reply to the POST is lost. The list is loaded from the same path and must still get
  // through.
  network.intercept('/api/v1/ota', (pass) =>
    network.calls.at(-1)!.startsWith('POST') ? loseReply(pass) : pass(),
  )
  await user.click(screen.getByText('保存'))
  await screen.findByText('渠道已新增')
  const added = savedChannels(service).filter(({ channelCode }) => channelCode === 'ota_fliggy')
  expect(added).toMatchObject([{ settleMode: 'OFFLINE', creditValue: null, status: 1 }])
})

it('keeps the credit that a colleague has changed meanwhile', async () => {
  const { user, service } = await openClient('/admin/ota', { as: 'manager' })
  await user.click((await rowOf('携程')).getByText('编辑'))
  // Appends a digit to the saved product ID, which gives the 11903720 expected below.
  await user.type(await screen.findByLabelText('产品ID'), '0')
  const [channel] = savedChannels(service).filter(({ channelName }) => channelName === '携程')
  // Changes the stored record while the form is open, so the form now holds an outdated credit.
  // The amount is in cents, that is 30,000 yuan.
  channel!.creditValue = 30_000_00
  await user.click(screen.getByText('保存'))
  // The first attempt ends in a notice instead of an update. The second one goes through and must
  // contain both the new credit and the typed product ID.
  await user.click(await screen.findByText('知道了'))
  await user.click(screen.getByText('保存'))
  await screen.findByText('渠道已更新')
  expect(savedChannels(service)).toContainEqual(
    expect.objectContaining({ creditValue: 30_000_00, productId: '11903720' }),
  )
  expect(savedChannels(service)).toHaveLength(3)
})

it('offers only enabled channels to ticket types', async () => {
  const { user } = await openClient('/admin/ota', { as: 'manager' })
  const offered = async () =>
    ((await channelApi.selectOptions({ scenicId: 1 })).ota ?? []).map(({ channelName }) => channelName)
  // The selector picks the button, as the same word can also stand for the channel's state.
  await user.click((await rowOf('抖音')).getByText('启用', { selector: 'button *' }))
  await waitFor(async () => expect(await offered()).toEqual(['抖音', '美团', '携程']))
  await user.click((await rowOf('美团')).getByText('停用'))
  await waitFor(async () => expect(await offered()).toEqual(['抖音', '携程']))
})

it('deletes a channel after a confirmation', async () => {
  const { user, service } = await openClient('/admin/ota', { as: 'manager' })
  await user.click((await rowOf('抖音')).getByText('删除'))
  await screen.findByText('确认删除渠道「抖音」？')
  await user.click(screen.getByText('确定'))
  await waitFor(() => expect(savedChannels(service)).toHaveLength(2))
})
