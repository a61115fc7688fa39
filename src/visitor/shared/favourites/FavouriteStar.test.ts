/*
 * Clicks the star on a product's page and compares what it shows with the favourites that the
 * service returns. The cases are a lost reply, a list that can't be loaded before or after the
 * click, and a guest. In each, the star must not claim or change more than the service confirms.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor } from '#testing'
import { ecVisitorApi } from '@/core/api/ec/visitors'

const star = (pressed: boolean) => screen.findByRole('button', { name: '收藏', pressed })
/**
 * Asks the service directly, so the result doesn't depend on what the star shows.
 */
const favouriteTitles = async () => (await ecVisitorApi.favorites('PRODUCT')).map(({ title }) => title)

it('the star adds a product to the favourites and removes it, also when the reply is lost', async () => {
  const { user, router, network } = await openClient('/ec/h5/product/3', { as: 'tourist01' })
  await user.click(await star(false))
  await star(true)
  await router.push('/ec/h5/product/4')
  await screen.findByText('海苔苔条酥')
  const restore = network.intercept('/api/v1/ec/favorite', loseReply)
  // The list's path begins the same way, but its reply must arrive.
  network.intercept('/api/v1/ec/favorite/list', (pass) => pass())
  await user.click(await star(false))
  await star(true)
  await screen.findByText('已收藏')
  // Ends the loss of replies, so that the removal below gets its answer.
  restore()
  // The product added last comes first.
  expect(await favouriteTitles()).toEqual(['海苔苔条酥', '烤虾干'])

  await user.click(await star(true))
  await star(false)
  expect(await favouriteTitles()).toEqual(['烤虾干'])
})

// The product is already a favourite, but the star can't know that. The first click ends in an
// error; the second, with the list back, fills the star instead of removing the favourite.
it('the star does not remove a favourite when the list had failed to load and the star was empty', async () => {
  const { user, router, network } = await openClient('/ec/h5/mine', { as: 'tourist01' })
  await ecVisitorApi.addFavorite({ targetType: 'PRODUCT', targetId: 3, title: '烤虾干', coverImage: null })
  // Must come before the page opens, or the star would load the list and be filled.
  const connectAgain = network.disconnect('/api/v1/ec/favorite/list')
  await router.push('/ec/h5/product/3')
  await user.click(await star(false))
  await screen.findByText(/无法连接到服务/)
  connectAgain()
  await user.click(await star(false))
  await star(true)
  expect(await favouriteTitles()).toEqual(['烤虾干'])
})

it('the star shows an error when the favourites can’t be loaded after a click', async () => {
  const { user, network } = await openClient('/ec/h5/product/3', { as: 'tourist01' })
  await star(false)
  // Waits for the first request of the list, so that the disconnection hits the one after the
  // click.
  await waitFor(() => expect(network.calls.join()).toContain('/favorite/list'))
  network.disconnect('/api/v1/ec/favorite/list')
  await user.click(await star(false))
  await screen.findByText(/无法连接到服务/)
  expect(network.calls).toContain('POST /api/v1/ec/favorite')
})

it('the star leads a guest to the login page, and saves no footprint', async () => {
  const { user, router, network } = await openClient('/ec/h5/product/3')
  await user.click(await star(false))
  await waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/login/h5?redirect=/ec/h5/product/3'))
  // Without any POST, neither a favourite nor a footprint was sent.
  expect(network.calls.filter((call) => call.startsWith('POST'))).toEqual([])
})
