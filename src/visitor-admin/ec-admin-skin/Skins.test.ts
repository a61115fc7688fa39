/*
 * Works on the skins page as a manager, taking a skin off the visitors' list, recolouring another
 * and uploading a third. The first test then opens the home page in the same client and picks the
 * recoloured skin there. Cards are looked up by their accessible name, again after each change, so
 * that no outdated element is used.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'

const PATH = '/ec/admin/skin'
const PNG = new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])

const cardOf = async (name: string) => within(await screen.findByRole('article', { name }))

it('the skins page offers visitors the listed skins in their edited colours', async () => {
  const { user, router } = await openClient(PATH, { as: 'manager' })
  await user.click((await cardOf('国潮风')).getByText('下架游客端'))
  await screen.findByText('已从游客端下架')

  await user.click((await cardOf('潮汐蓝')).getByText('编辑'))
  const dialog = within(await screen.findByRole('dialog', { name: '编辑皮肤' }))
  const colour = dialog.getByRole('textbox', { name: '主色' })
  await user.clear(colour)
  await user.type(colour, '#123456')
  await user.click(dialog.getByText('保存'))
  await (await cardOf('潮汐蓝')).findByText('#123456')

  await router.push('/ec/h5/home')
  await user.click(await screen.findByRole('button', { name: '更换皮肤' }))
  const panel = within(await screen.findByRole('dialog', { name: '更换皮肤' }))
  // The s flag lets the dot match line breaks between the name and the colour of the button.
  await user.click(await panel.findByRole('button', { name: /潮汐蓝.*#123456/s }))
  // Checked once another skin is listed, because an empty panel would pass too.
  expect(panel.queryByText('国潮风')).toBeNull()
  // The chosen colour takes effect as a CSS variable on the visitors' root element, which may
  // happen after the click.
  await waitFor(() =>
    expect(document.querySelector<HTMLElement>('.visitor')!.style.getPropertyValue('--ec-primary')).toBe(
      '#123456',
    ),
  )
})

it('the skins page uploads a new skin with its cover, and doesn’t offer it to visitors yet', async () => {
  const { user } = await openClient(PATH, { as: 'manager' })
  await user.click(await screen.findByText('上传皮肤'))
  const dialog = within(await screen.findByRole('dialog', { name: '上传皮肤' }))
  await user.type(dialog.getByLabelText('皮肤名称'), '椰风海韵')
  await user.click(dialog.getByText('上传'))
  await dialog.findByText('请选择封面图')

  // The first file input is the one for the cover: filling it removes the message that asks for a
  // cover.
  const [fileInput] = document.querySelectorAll<HTMLInputElement>('.form-dialog input[type="file"]')
  await user.upload(fileInput!, new File([PNG], '海.png', { type: 'image/png' }))
  await dialog.findByText('海.png')
  await waitFor(() => expect(dialog.queryByText('请选择封面图')).toBeNull())
  await user.click(dialog.getByText('上传'))
  await screen.findByText('皮肤已上传。演示服务不提取主色，请在「编辑」中设定后再上架')
  ;(await cardOf('椰风海韵')).getByText('未上架游客端')
})
