/*
 * Records two footprints of different kinds, clears one kind under its tab and checks that the
 * other survives.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor } from '#testing'
import { ecVisitorApi } from '@/core/api/ec/visitors'

it('the footprint page clears the footprints of the chosen kind only', async () => {
  const { user, router } = await openClient('/ec/h5/mine', { as: 'tourist01' })
  const bare = { targetId: 1, coverImage: null }
  await ecVisitorApi.recordFootprint({ ...bare, targetType: 'PRODUCT', title: '黄鱼鲞礼盒' })
  // The empty title makes the page show a placeholder, which the test uses to find this entry.
  await ecVisitorApi.recordFootprint({ ...bare, targetType: 'POI', title: '' })
  await router.push('/ec/h5/footprint')
  expect((await screen.findByText('（无标题）')).closest('a')).toHaveProperty('pathname', '/ec/h5/guide')

  await user.click(screen.getByRole('tab', { name: '点位' }))
  // Waits until the list is filtered, so that the clearing applies to the chosen tab.
  await waitFor(() => expect(screen.queryByText('黄鱼鲞礼盒')).toBeNull())
  await user.click(await screen.findByRole('button', { name: '清空' }))
  await user.click(await screen.findByRole('button', { name: '确定' }))
  await screen.findByText('暂无浏览足迹，去逛逛吧')
  expect(screen.queryByRole('button', { name: '清空' })).toBeNull()
  // Only the tab for all kinds can show whether the product's footprint is still there.
  await user.click(screen.getByRole('tab', { name: '全部' }))
  await user.click(await screen.findByText('黄鱼鲞礼盒'))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/ec/h5/product/1'))
})
