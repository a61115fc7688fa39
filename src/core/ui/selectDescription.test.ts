/*
 * Chooses an option of a select by keyboard, resets it, and checks the description that assistive
 * technology gets after each step.
 */
import { expect, it } from 'vitest'
import { openClient, screen } from '#testing'

it('screen readers get the selected option of a select, also after it was changed by keyboard', async () => {
  const { user } = await openClient('/cloud/tenant', { as: 'admin' })
  const field = await screen.findByRole('combobox', { name: '状态', description: '' })
  await user.click(field)
  await user.keyboard('{ArrowDown}{Enter}')
  await screen.findByRole('combobox', { name: '状态', description: '正常' })
  await user.click(await screen.findByText('重置'))
  // Clicking the reset button moves the focus away; coming back fires the `focusin` that computes
  // the description again.
  field.focus()
  await screen.findByRole('combobox', { name: '状态', description: '' })
  expect(document.activeElement).toBe(field)
})
