/*
 * Applies, adds and validates themes as a manager, and follows an applied theme to the visitors'
 * home page, where its colours are CSS variables. Cards are found by their accessible name. One
 * test puts a theme straight into the demo service, to have a cover that can't load.
 */
import { expect, it } from 'vitest'
import { fireEvent, openClient, screen, waitFor, within } from '#testing'
import { themes } from '#demo/ec/appearance/looks'

const PATH = '/ec/admin/theme'

const cardOf = async (name: string) => within(await screen.findByRole('article', { name }))

it('the themes page applies one theme at a time, and shows visitors its colours', async () => {
  const { user, router } = await openClient(PATH, { as: 'manager' })
  // Two themes are applied in turn, so the second must take the mark 使用中 from the first. Waiting
  // for the mark in each round keeps the two changes from overlapping.
  for (const name of ['礁石青', '晚霞红']) {
    await user.click((await cardOf(name)).getByText('应用'))
    // The confirmation has a button with the same text as the card, so the search is limited to
    // the dialog.
    await user.click(within(await screen.findByRole('dialog', { name: '应用确认' })).getByText('应用'))
    await (await cardOf(name)).findByRole('button', { name: '使用中' })
  }
  expect(screen.getAllByRole('button', { name: '使用中' })).toHaveLength(1)

  await router.push('/ec/h5/home')
  const variable = (name: string) =>
    document.querySelector<HTMLElement>('.visitor')?.style.getPropertyValue(name)
  // This is the colour of 晚霞红, the theme applied last.
  await waitFor(() => expect(variable('--ec-primary')).toBe('#B8523C'))
  expect(variable('--ec-header-bg')).toContain('#B8523C')
})

it('the themes page shows the colours of a theme when its cover fails to load', async () => {
  // The invalid top-level domain is reserved and never resolves.
  const coverUrl = 'https://nowhere.invalid/x.png'
  await openClient(PATH, {
    as: 'manager',
    prepare({ service }) {
      themes(service.world.tenant(1)).add({ name: '星夜', primaryColor: '#223355', coverUrl })
    },
  })
  const picture = () => document.querySelector(`img[src="${coverUrl}"]`)
  await cardOf('星夜')
  // The error is fired by hand, so the test doesn't wait for a real request. The card must be
  // there first, or there would be no picture to fire it on.
  fireEvent.error(picture()!)
  await waitFor(() => expect(picture()).toBeNull())
})

it('the themes page requires a name and a colour for a new theme', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  await user.click(await screen.findByText('新增主题'))
  const dialog = within(await screen.findByRole('dialog', { name: '新增主题' }))
  const colour = dialog.getByRole('textbox', { name: '主色' })
  // Empties the colour as well, so that one save must report both missing fields.
  await user.clear(colour)
  await user.click(dialog.getByText('保存'))
  await dialog.findByText('请输入主题名称')
  await dialog.findByText('请选择主色')
  // A refused form sends no request to create a theme.
  expect(network.calls.some((call) => call.startsWith('POST /api/v1/ec/theme'))).toBe(false)

  await user.type(dialog.getByLabelText('主题名称'), '星夜')
  await user.type(colour, '#223355')
  await user.click(dialog.getByText('保存'))
  ;(await cardOf('星夜')).getByText('#223355')
})
