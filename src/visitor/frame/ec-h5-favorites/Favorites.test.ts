/*
 * Checks the list of favourites: removing an entry through its dialog, and showing an entry whose
 * kind the client doesn't know.
 */
import { expect, it } from 'vitest'
import { openClient, screen, within } from '#testing'
import { ecVisitorApi } from '@/core/api/ec/visitors'
import type { TargetType, VisitedItem } from '@/core/records/ec/visitors'

const FISH: VisitedItem = { targetType: 'PRODUCT', targetId: 1, title: '黄鱼鲞礼盒', coverImage: null }

it('the favourites page removes a favourite after a confirmation', async () => {
  const { user, router } = await openClient('/ec/h5/mine', { as: 'tourist01' })
  // Added through the API while another page is open, so the favourites page finds it when it
  // loads.
  await ecVisitorApi.addFavorite(FISH)
  await router.push('/ec/h5/favorites')
  await user.click(await screen.findByRole('button', { name: '取消收藏黄鱼鲞礼盒' }))
  // The search is limited to the dialog, so a button elsewhere can't match.
  await user.click(within(await screen.findByRole('dialog')).getByRole('button', { name: '确定' }))
  await screen.findByText('暂无收藏')
})

it('the favourites page shows a favourite of an unknown kind with its code, and without a link', async () => {
  // The cast is needed because VOYAGE isn't one of the declared kinds.
  const item = {
    ...FISH,
    targetType: 'VOYAGE' as TargetType,
    favoriteId: 1,
    createTime: '2027-03-09T08:00:00',
  }
  await openClient('/ec/h5/favorites', {
    as: 'tourist01',
    prepare({ network }) {
      network.intercept('/api/v1/ec/favorite/list', async () => Response.json({ code: 0, data: [item] }))
    },
  })
  await screen.findByText('VOYAGE')
  expect(screen.getByText('黄鱼鲞礼盒').closest('a')).toBeNull()
})
