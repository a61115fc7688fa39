/*
 * Opens the product list in the whole client with a demo service and uses it as a visitor would.
 * The tests cover the title and products for a query, the number a merchant's link calls, and
 * above all reviews: what happens to the typed text when sending fails, when only the reply is
 * lost, or when a guest must sign in first. Network failures are switched on just before the click
 * they should hit and lifted before the next try.
 */
import { expect, it } from 'vitest'
import { openClient, screen, signInTo, waitFor, within } from '#testing'

/**
 * Narrows the queries to one product's `article`, since other cards can have buttons with the same
 * labels. A card found before a change of route is stale afterwards and has to be looked up again.
 */
const cardOf = async (name: string) => within((await screen.findByText(name)).closest('article')!)

// The rows show that a code matches in either case, that a `name` in the query takes the place of
// the code's title, and that "CAMP" gets the general title but still lists its products.
it.each([
  ['', '酒店民宿', '听潮海景房'],
  ['?code=food', '餐饮美食', '黄鱼鲞礼盒'],
  ['?code=FOOD&name=海鲜', '海鲜', '黄鱼鲞礼盒'],
  ['?code=CAMP', '商品列表', '望潮营地过夜'],
])('the product list with the query "%s" has the title %s', async (query, title, product) => {
  await openClient(`/ec/h5/product-list${query}`)
  await screen.findByRole('heading', { name: title })
  await screen.findByText(product)
})

it('the product list publishes a review, and keeps its text after a failed attempt', async () => {
  const { user, network } = await openClient('/ec/h5/product-list?code=food', { as: 'tourist01' })
  const card = await cardOf('烤虾干')
  await user.click(card.getByRole('button', { name: /商品评价（0）/ }))
  card.getByText('还没有评价，来说两句')
  const text = card.getByPlaceholderText('说说你的体验…')
  await user.type(text, ' 越嚼越香 ')
  // Only the sending of reviews fails, so the list and the card stay usable for the second
  // attempt.
  const restore = network.disconnect('/api/v1/ec/comment/add')
  await user.click(card.getByRole('button', { name: '发表' }))
  await user.click(await screen.findByText('知道了'))
  // The spaces around the text are still there, so a failed attempt leaves the field exactly as
  // typed.
  expect(text).toHaveProperty('value', ' 越嚼越香 ')

  restore()
  await user.click(card.getByRole('button', { name: '发表' }))
  await card.findByText('商品评价（1）')
  // No star was clicked, so a review starts with five.
  expect(card.getByRole('listitem').textContent).toContain('★★★★★')
  expect(text).toHaveProperty('value', '')
})

it('the product list publishes a review once when the reply is lost, and keeps text that was typed meanwhile', async () => {
  const { user, network } = await openClient('/ec/h5/product-list?code=food', { as: 'tourist01' })
  const card = await cardOf('烤虾干')
  await user.click(card.getByRole('button', { name: /商品评价（0）/ }))
  const text = card.getByPlaceholderText('说说你的体验…')
  const post = () => user.click(card.getByRole('button', { name: '发表' }))

  let reconnect = () => {}
  network.intercept('/api/v1/ec/comment/add', async (pass) => {
    await pass()
    // The service has stored the review by now. With the list cut off as well, the client can't
    // find that out by itself and has to leave the question open.
    reconnect = network.disconnect('/api/v1/ec/comment/list')
    throw new TypeError('the reply got lost')
  })
  await user.type(text, '越嚼越香')
  await post()
  await user.click(await screen.findByText('知道了'))
  reconnect()

  let sendReply = () => {}
  // Holds back the list's reply until `sendReply` is called, which gives the test time to type
  // while the check is still running.
  const answered = new Promise<void>((resolve) => (sendReply = resolve))
  network.intercept('/api/v1/ec/comment/list', (pass) => answered.then(pass))
  await user.click(await card.findByText('查询结果'))
  await user.type(text, '，还想买')
  sendReply()
  await card.findByText('商品评价（1）')
  // The field is emptied only if it still holds what was sent. Here it has grown from "越嚼越香" to a
  // longer text, which clearing would lose.
  expect(text).toHaveProperty('value', '越嚼越香，还想买')
  expect(network.calls.filter((call) => call.endsWith('/comment/add'))).toHaveLength(1)
})

it('the product list leads a guest to the login page only for a review with text, and keeps that text', async () => {
  const path = '/ec/h5/product-list?code=food'
  const { user, router, auth, service } = await openClient(path)
  const card = await cardOf('黄鱼鲞礼盒')
  await user.click(await card.findByRole('button', { name: /商品评价（2）/ }))
  card.getByLabelText('4 星')
  // Two spaces count as no text, so the guest gets a hint and stays on the page instead of being
  // sent to the login.
  await user.type(card.getByPlaceholderText('登录后即可评价'), '  ')
  await user.click(card.getByRole('button', { name: '发表' }))
  await screen.findByText('请输入评价内容')

  await user.type(card.getByPlaceholderText('登录后即可评价'), '好吃')
  await user.click(card.getByRole('button', { name: '发表' }))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
  expect(router.currentRoute.value.query.redirect).toBe(path)
  // The old list has to be gone before the route changes back. Otherwise the lookups below could
  // find a card that is about to disappear.
  await waitFor(() => expect(screen.queryByText('黄鱼鲞礼盒')).toBeNull())

  auth.persist(await signInTo(service, 'tourist01'))
  await router.push(path)
  // Nothing is typed again before this click, so the review can only come from the text kept
  // during the login.
  await user.click((await cardOf('黄鱼鲞礼盒')).getByRole('button', { name: '发表' }))
  // The selector leaves out the text field, which may hold the same words, and accepts only a
  // published entry.
  await (await cardOf('黄鱼鲞礼盒')).findByText('好吃', { selector: 'li' })
})

it('the product list calls the full number of a merchant, which is shown masked', async () => {
  await openClient('/ec/h5/product-list?code=food')
  const call = (await cardOf('黄鱼鲞礼盒')).getByRole('link', { name: '电话' })
  // Expects a 1 and ten more digits up to the end, so a number with masking characters in the link
  // would fail.
  expect(call.getAttribute('href')).toMatch(/^tel:1\d{10}$/)
})
