/*
 * Drives the address page through openClient, twice as a signed-in visitor and once as a guest,
 * and checks what appears after the clicks. The signed-in tests rely on addresses that the account
 * already has. Buttons such as '设为默认' belong to single cards, so cardOf limits a query to one of
 * them.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'

const ADDRESS = '/ec/h5/address'
/**
 * Finds the card anew at each call. An element kept from before a change could be outdated once
 * the list is drawn again.
 */
const cardOf = async (name: string) => within((await screen.findByText(name)).closest('section')!)

it('the address page saves a new address with a region from the picker, and makes it the default', async () => {
  const { user } = await openClient(ADDRESS, { as: 'tourist01' })
  await screen.findByText('叶建国')
  await user.click(screen.getByRole('button', { name: '+ 新增收货地址' }))
  const form = within(await screen.findByRole('dialog', { name: '新增地址' }))
  const save = () => user.click(form.getByRole('button', { name: '保存' }))
  const choose = async (field: string, name: string) => {
    await user.click(await form.findByRole('combobox', { name: field }))
    // `hidden: true` also finds options that are outside the accessibility tree.
    await user.click(await screen.findByRole('option', { name, hidden: true }))
  }

  await user.type(form.getByLabelText('收货人'), '周望')
  await user.type(form.getByLabelText('手机号'), '13600010088')
  await choose('省份', '江苏')
  // No city is chosen yet, so this save must fail with the region message and leave the form open
  // for the next steps.
  await save()
  await screen.findByText('请选择所在的省 / 市')
  await choose('地市', '苏州市')
  await user.click(form.getByRole('checkbox', { name: '设为默认地址' }))
  await save()

  const added = await cardOf('周望')
  added.getByText('江苏苏州市')
  added.getByText('默认')
  ;(await cardOf('叶初晴')).getByRole('button', { name: '设为默认' })
})

it('the address page changes an address, makes it the default, and deletes another', async () => {
  const { user } = await openClient(ADDRESS, { as: 'tourist01' })
  await user.click((await cardOf('叶建国')).getByText(/崇和路/))
  const form = within(await screen.findByRole('dialog', { name: '编辑地址' }))
  // The detailed address may be empty: the save succeeds, and the card's text is then exactly the
  // region.
  await user.clear(form.getByLabelText('详细地址'))
  await user.click(form.getByRole('button', { name: '保存' }))
  await screen.findByText('浙江台州市临海市')

  await user.click((await cardOf('叶建国')).getByRole('button', { name: '设为默认' }))
  await waitFor(async () => (await cardOf('叶建国')).getByText('默认'))

  await user.click((await cardOf('叶初晴')).getByRole('button', { name: '删除' }))
  await screen.findByText('确定删除该地址吗？')
  await user.click(screen.getByRole('button', { name: '确定' }))
  await waitFor(() => expect(screen.queryByText('叶初晴')).toBeNull())
})

it('the address page shows guests a login button, without loading addresses', async () => {
  const { network } = await openClient(ADDRESS)
  await screen.findByText('登录后管理收货地址')
  // Checked after the login hint has appeared, since an empty list of calls would prove nothing
  // before the page is drawn.
  expect(network.calls.filter((call) => call.includes('/ec/address'))).toEqual([])
})
