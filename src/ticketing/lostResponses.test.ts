/*
 * Checks on several admin pages that a row is brought up to date even though the reply to the
 * action never arrived. The action itself does reach the service, so the old row would be wrong.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

it.each([
  ['/admin/ticket/type', '下架', ''],
  ['/admin/ticket/type', '删除', '删除确认'],
  ['/admin/ticket/schedule', '删除', '删除确认'],
  ['/admin/card/list', '挂失', '挂失确认'],
])('%s reloads its rows after 「%s」 when the response was lost', async (path, action, question) => {
  const { user, network } = await openClient(path, { as: 'manager' })
  const [button] = await screen.findAllByText(action, { selector: 'td button *' })
  const row = button!.closest('tr')!.textContent
  // Only writing requests lose their reply. Reads pass, or the reload could not succeed.
  network.intercept('/api/v1/', (pass) =>
    network.calls.at(-1)!.startsWith('GET') ? pass() : loseReply(pass),
  )
  await user.click(button!)
  if (question) {
    const dialog = within(await screen.findByRole('dialog', { name: question }))
    // The confirming button is the last one in the dialog.
    await user.click(dialog.getAllByRole('button').at(-1)!)
  }
  await screen.findByText(/无法连接到服务/)
  // Compares the text of whole rows, so both a removed row and a changed status count as reloaded.
  await waitFor(() =>
    expect([...document.querySelectorAll('tr')].map(({ textContent }) => textContent)).not.toContain(row),
  )
})
