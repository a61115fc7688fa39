/*
 * Checks on several administration pages that a row shows the true state after an action whose
 * reply was lost. The page reports the connection error, yet must update the row.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

const PRODUCT = '/api/v1/ec/product/3'

// An empty question means that the action has no dialog. An empty last value means that the row's
// text must disappear.
it.each([
  ['/ec/admin/product/list', '烤虾干', '删除', '删除确认', PRODUCT, ''],
  ['/ec/admin/product/list', '烤虾干', '下架', '下架确认', PRODUCT, '上架'],
  ['/ec/admin/product/section', '烤虾干', '下架', '', '/api/v1/ec/admin/product/status', '上架'],
  ['/ec/admin/annual-pass', '已冻结', '解冻', '', '/api/v1/annual/pass/freeze', ''],
])('%s updates the row %s after 「%s」 when the response was lost', async (...args) => {
  const [path, text, action, question, call, next] = args
  const { user, network } = await openClient(path, { as: 'manager' })
  // Searched again on each call, because the row may be replaced or removed.
  const row = () => screen.queryByText(text, { selector: 'td *' })?.closest('tr')
  await waitFor(() => expect(row()).toBeTruthy())
  network.intercept(call, loseReply)
  await user.click(within(row()!).getByText(action))
  if (question) {
    const dialog = within(await screen.findByRole('dialog', { name: question }))
    await user.click(dialog.getByText(action))
  }
  await screen.findByText(/无法连接到服务/)
  await waitFor(() =>
    next ? within(row()!).getByRole('button', { name: next }) : expect(row()).toBeUndefined(),
  )
})
