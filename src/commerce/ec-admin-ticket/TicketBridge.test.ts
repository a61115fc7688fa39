/*
 * Follows the ticket page through choosing an area and a full refresh while the gateway is cut
 * off.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor } from '#testing'

it('shows the spots of the selected area, and selects the first area again after a full refresh', async () => {
  const { user, network } = await openClient('/ec/admin/ticket', { as: 'manager' })
  await screen.findByText('千层岩崖')
  await screen.findByText('票务网关已连通')
  await user.click(screen.getByText('望潮海蚀栈道'))
  await screen.findByText('老灯塔')
  expect(screen.queryByText('千层岩崖')).toBeNull()

  // Only the ping fails, so the spots must still load, and the gateway state must change from
  // connected.
  network.disconnect('/api/v1/ec/ticket/ping')
  await user.click(screen.getByText('全部刷新'))
  await screen.findByText('千层岩崖')
  await waitFor(() => expect(screen.queryByText('票务网关异常')).not.toBeNull())
})
