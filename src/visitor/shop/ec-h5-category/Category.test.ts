/*
 * Opens the category page through a link with a category code, and checks that tab and products
 * stay in step. Each test looks for a product of the expected category and for the absence of one
 * from another, since a wrong filter could show both. The later tests hold back or break the
 * requests to see what is shown in between.
 */
import { expect, it } from 'vitest'
import { openClient, screen } from '#testing'

it('the category page opens with the category of its link, and shows another one after a click', async () => {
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

it('the category page hides the products of the previous category while those of the next one load', async () => {
  const { user, network } = await openClient('/ec/h5/category?code=ACTIVITY')
  await screen.findByRole('link', { name: /星空观测夜/ })
  // This promise never settles, so the new category stays in its loading state to the end of the
  // test.
  network.intercept('/api/v1/ec/product/list', () => new Promise(() => {}))
  await user.click(await screen.findByRole('tab', { name: '酒店民宿' }))
  await screen.findByText('加载中…')
  expect(screen.queryByText('星空观测夜')).toBeNull()
  expect(screen.queryByText('该分类暂无商品')).toBeNull()
})

it.each([
  ['重新加载分类', 'the categories', '/api/v1/ec/product/category/list'],
  ['重新加载', 'everything', '/api/v1/ec/product'],
])('"%s", after %s failed to load, restores the category of the link', async (buttonText, _what, path) => {
  let reconnect = () => {}
  const { user } = await openClient('/ec/h5/category?code=ACTIVITY', {
    prepare: ({ network }) => {
      // Cut before the page opens, so that its very first requests fail.
      reconnect = network.disconnect(path)
    },
  })
  const retry = await screen.findByRole('button', { name: buttonText })
  expect(screen.getAllByRole('tab')).toHaveLength(1)
  // With only the categories missing, the products still load, but without the filter of the link.
  // This one is not an activity, so it has to disappear after the retry.
  if (buttonText === '重新加载分类') await screen.findByText('黄鱼鲞礼盒')
  reconnect()
  await user.click(retry)
  await screen.findByRole('tab', { name: '活动', selected: true })
  await screen.findByText('星空观测夜')
  expect(screen.queryByText('黄鱼鲞礼盒')).toBeNull()
})
