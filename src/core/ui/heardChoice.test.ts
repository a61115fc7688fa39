/*
 * Follows the accessible description of a select on the tenant page while its option is chosen by
 * keys and then reset.
 */
import { expect, it } from 'vitest'
import { openClient, screen } from '#testing'

it('tells a screen reader what is chosen, also once another option was taken by keys', async () => {
  const { user } = await openClient('/cloud/tenant', { as: 'admin' })
  const field = await screen.findByRole('combobox', { name: '状态', description: '' })
  await user.click(field)
  await user.keyboard('{ArrowDown}{Enter}')
  await screen.findByRole('combobox', { name: '状态', description: '正常' })
  await user.click(await screen.findByText('重置'))
  // The description is renewed on `focusin` and `keyup` of the field itself, so the reset shows
  // only once the focus returns.
  field.focus()
  await screen.findByRole('combobox', { name: '状态', description: '' })
  expect(document.activeElement).toBe(field)
})
