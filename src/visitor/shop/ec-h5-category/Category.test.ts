import { expect, it } from 'vitest'
import { openClient, screen, waitFor } from '#testing'

it('opens with the category of its link, and shows another one on request', async () => {
  const { user } = await openClient('/ec/h5/category?code=ACTIVITY')
  await screen.findByRole('link', { name: /星空观测夜/ })
  expect(screen.queryByText('黄鱼鲞礼盒')).toBeNull()
  const tab = await screen.findByRole('tab', { name: '酒店民宿' })
  expect(screen.getByRole('tab', { selected: true }).textContent).toContain('活动')

  await user.click(tab)
  const room = await screen.findByRole('link', { name: /听潮海景房/ })
  expect(room.textContent).toContain('¥468.00¥568.00')
  expect(screen.queryByText('星空观测夜')).toBeNull()
})

it('shows everything when the categories are missing', async () => {
  await openClient('/ec/h5/category?code=ACTIVITY', {
    prepare: ({ network }) => void network.disconnect('/api/v1/ec/product/category/list'),
  })
  await screen.findByText('黄鱼鲞礼盒')
  await waitFor(() => expect(screen.getAllByRole('tab')).toHaveLength(1))
})
