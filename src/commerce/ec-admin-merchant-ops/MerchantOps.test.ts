/*
 * Drives the page for merchants' back-office rights through its dialog, and compares what it shows
 * with the grant stored in the demo service. The first test follows one merchant from no rights to
 * granted and then disabled. The second changes the stored grant while the dialog is open, to see
 * which values a save keeps.
 */
import { expect, it } from 'vitest'
import { openClient, screen, within } from '#testing'
import { merchants } from '#demo/ec/merchants/merchantBook'

it('grants panels and rights, and keeps them when the back office is disabled', async () => {
  const { user, service } = await openClient('/ec/admin/merchant/ops', { as: 'manager' })
  // Looks the row up anew at each call, so that checks after a save don't rely on an element that
  // was replaced.
  const rowOf = async () =>
    within((await screen.findByText('听潮小筑民宿', { selector: 'td b' })).closest('tr')!)
  const grant = () => merchants(service.world.tenant(1)).get(3).grant

  ;(await rowOf()).getByText('未分配')
  await user.click((await rowOf()).getByText('开通/授权'))
  await user.click(await screen.findByRole('switch'))
  await user.click(screen.getByRole('checkbox', { name: /^订单管理/ }))
  await user.click(screen.getByText('商家自主定价'))
  await user.click(screen.getByText('保存'))
  await screen.findByText('已保存')
  const granted = { panels: ['order'], priceControl: 'MERCHANT', onlineControl: 'PLATFORM' }
  expect(grant()).toMatchObject({ ...granted, opsEnabled: 1 })

  await user.click(await (await rowOf()).findByText('停用'))
  await (await rowOf()).findByText('未开通')
  // Disabling changes only `opsEnabled`. The panels and both control settings stay stored, and the
  // row still names the panel.
  expect(grant()).toMatchObject({ ...granted, opsEnabled: 0 })
  ;(await rowOf()).getByText('订单管理')
})

it('does not restore rights that a colleague has removed while the dialog was open', async () => {
  const { user, service } = await openClient('/ec/admin/merchant/ops', { as: 'manager' })
  const shop = merchants(service.world.tenant(1)).get(1)
  const row = within((await screen.findByText('阿婆海味铺', { selector: 'td b' })).closest('tr')!)
  await user.click(row.getByText('开通/授权'))
  await user.type(await screen.findByLabelText('备注'), '待整改')
  const reducedGrant = { opsEnabled: 0, panels: ['order'], priceControl: 'PLATFORM' as const }
  // Replaces the stored grant behind the open dialog, which still holds the rights it was opened
  // with.
  shop.grant = { ...shop.grant, ...reducedGrant }
  await user.click(screen.getByText('保存'))
  await user.click(await screen.findByText('知道了'))
  // The first save ended in a notice and stored nothing, so the remark is still missing.
  expect(shop.grant.opsRemark).toBeUndefined()
  await user.click(screen.getByText('保存'))
  await screen.findByText(/^已关闭该商家的运营后台/)
  // The second save writes the remark typed before the notice, together with the colleague's
  // reduced rights.
  expect(shop.grant).toMatchObject({ ...reducedGrant, opsRemark: '待整改' })
})
