/*
 * Runs the facility page in a test client, first to filter by kind and open the details of a card,
 * then to see what is left when another kind can't be loaded.
 */
import { expect, it } from 'vitest'
import { openClient, screen, within } from '#testing'

const PATH = '/ec/h5/facility'

it('the facility page shows the facilities of a kind, and the details of one', async () => {
  const { user } = await openClient(PATH)
  await screen.findByRole('button', { name: '全部', pressed: true })
  await user.click(screen.getByRole('button', { name: '停车场' }))
  const cards = await screen.findAllByRole('button', { name: /余位 \d+\/\d+/ })
  await user.click(cards[0]!)
  const details = within(await screen.findByRole('dialog'))
  details.getByText(/^剩余 \d+ \/ 共 \d+$/)
})

it('the facility page hides the facilities of the previous kind when those of the new kind fail to load', async () => {
  const { user, network } = await openClient(PATH)
  await user.click(await screen.findByRole('button', { name: '停车场' }))
  await screen.findAllByText(/^余位/)
  // Cut off only after the first kind has loaded, so that there are old cards which could stay by
  // mistake.
  network.disconnect('/api/v1/ec/facility/list')
  await user.click(screen.getByRole('button', { name: '厕所' }))
  await screen.findByRole('button', { name: '重新加载' })
  expect(screen.queryByText(/^余位/)).toBeNull()
  // A failed load must not look like an empty result either.
  expect(screen.queryByText('暂无周边服务设施')).toBeNull()
})
