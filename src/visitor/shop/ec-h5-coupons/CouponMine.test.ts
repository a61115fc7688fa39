/*
 * Checks the coupon page for a signed-in visitor, for one whose session ends in another tab, and
 * for a guest. The first test follows one coupon from the offers to the visitor's own ones, and
 * the other two end at the login page.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor } from '#testing'

it('the coupon page receives a coupon, and shows it in the tab of unused ones', async () => {
  const { user } = await openClient('/ec/h5/coupons', { as: 'tourist01' })
  const unusedTab = await screen.findByRole('tab', { name: '未使用 1' })
  const offers = await screen.findAllByRole('button', { name: '领取' })
  // The second click must not receive another coupon: the unused ones go from 1 to 2, and exactly
  // one offer disappears.
  await user.dblClick(offers[0]!)
  await screen.findByText('领取成功，可在「未使用」中查看')
  await screen.findByRole('tab', { name: '未使用 2' })
  expect(await screen.findAllByRole('button', { name: '领取' })).toHaveLength(offers.length - 1)

  await user.click(unusedTab)
  await screen.findByText('门票九折')
  await user.click(screen.getByRole('tab', { name: '已使用' }))
  await screen.findByText('还没有用过的优惠券')
})

it('the coupon page shows a login button when the visitor has signed out in another tab', async () => {
  const { user, router } = await openClient('/ec/h5/coupons', { as: 'tourist01' })
  await screen.findByRole('tab', { name: '未使用 1' })
  localStorage.clear()
  // Clearing the whole storage in another tab is announced by an event whose key is null, not by
  // one event for each key.
  window.dispatchEvent(new StorageEvent('storage', { key: null }))
  await user.click(await screen.findByRole('button', { name: '去登录' }))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
})

it('the coupon page opens the login page for a guest', async () => {
  const { router } = await openClient('/ec/h5/coupons')
  await waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/login/h5?redirect=/ec/h5/coupons'))
})
