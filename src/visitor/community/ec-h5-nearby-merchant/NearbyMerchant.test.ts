/*
 * Tests the list of nearby stores and the page of a single store, with a replaced geolocation and
 * the demo service. The position decides the order of the list: by distance if it is known,
 * otherwise by rating. So a test sets it before it opens the page or asks to locate again. The
 * other tests cover failed loads, incomplete store data and a search without results.
 */
import { expect, it, onTestFinished } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'
import { merchants } from '#demo/ec/merchants/merchantBook'
import { collectedPlaces } from '#demo/ec/nearby/library'

const PATH = '/ec/h5/nearby-merchant'

/**
 * Replaces the browser's geolocation. Without coordinates, each request for the position fails at
 * once.
 */
function setPosition(coords?: { longitude: number; latitude: number }) {
  const getCurrentPosition = (found: (place: object) => void, failed: () => void) =>
    coords ? found({ coords }) : failed()
  // `configurable` allows a second call in the same test, and the removal afterwards.
  Object.defineProperty(navigator, 'geolocation', { value: { getCurrentPosition }, configurable: true })
  // Neither the position nor anything kept in the session storage may reach the next test.
  onTestFinished(() => {
    Reflect.deleteProperty(navigator, 'geolocation')
    sessionStorage.clear()
  })
}

/**
 * The store names in the order of the page, so `names()[0]` is the first in the current sorting.
 */
const names = () => [...document.querySelectorAll('article .name a')].map((name) => name.textContent)

it('the nearby stores page lists all kinds of stores by distance, and shows the distance on a store’s page too', async () => {
  // A position right next to 林家渔乐园, which therefore comes first and is shown as 10 m away further
  // down.
  setPosition({ longitude: 121.9573, latitude: 30.1184 })
  const { user } = await openClient(PATH, {
    prepare({ service }) {
      const scope = service.world.tenant(1)
      // An operator has hidden this collected store.
      collectedPlaces(scope).shops.where(({ name }) => name === '贝壳工坊')[0]!.status = 0
      for (const id of [2, 3]) merchants(scope).change(id, { hotRecommend: 1 })
    },
  })
  await screen.findByText('已定位 · 按距离由近到远')
  await screen.findByText('林家渔乐园')
  expect(names()[0]).toBe('林家渔乐园')
  expect(names()).not.toContain('贝壳工坊')
  // The texts of this store are not reviewed yet.
  expect(names()).not.toContain('顺风棋牌室')

  const hotPicks = screen.getByText('热度推荐').closest('section')!
  expect([...hotPicks.querySelectorAll('a')].map((pick) => pick.textContent)).toEqual([
    expect.stringMatching(/^TOP 1听潮小筑民宿/),
    expect.stringMatching(/^TOP 2阿婆海味铺/),
    expect.stringMatching(/^TOP 3汐石文创/),
  ])
  const searchField = screen.getByRole('searchbox')
  await user.type(searchField, '渔乐园')
  // A search hides the recommendations, so that only matching stores remain.
  expect(screen.queryByText('热度推荐')).toBeNull()
  expect(names()).toEqual(['林家渔乐园'])

  await user.click(screen.getByRole('link', { name: '林家渔乐园' }))
  await screen.findByText('信息展示')
  expect(screen.getByText('10 m')).toBeTruthy()
  expect(screen.queryByText('下单订购')).toBeNull()
})

it('the nearby stores page offers "重新加载" after a failed load, and sorts by rating without a position', async () => {
  setPosition()
  const { user, network } = await openClient(PATH, {
    prepare({ network }) {
      network.disconnect('/api/v1/ec/merchant/nearby')
    },
  })
  await screen.findByText('未开启定位 · 按好评度排序')
  const retry = await screen.findByRole('button', { name: '重新加载' })
  expect(screen.queryByText('没有符合条件的商家')).toBeNull()
  // Lets the calls through again, so the retry succeeds.
  network.intercept('/api/v1/ec/merchant/nearby', (pass) => pass())
  await user.click(retry)
  await waitFor(() => expect(names()[0]).toBe('汐石文创'))
  // `every` would also be true for no calls at all, but the loaded list above proves that there
  // was one.
  expect(
    network.calls.filter((call) => call.includes('nearby')).every((call) => !call.includes('lat=')),
  ).toBe(true)
})

it('the store page shows no phone link with an unsafe URL, and links a store without coordinates by its address', async () => {
  await openClient(`${PATH}/1`, {
    prepare({ network }) {
      network.intercept('/api/v1/ec/merchant/nearby/1', async () => {
        // The reply has no coordinates, a script as its phone link, and a cover that is also among
        // the pictures.
        const data = {
          merchantId: 1,
          storeName: '海味铺',
          address: '码头街 12 号',
          contactPhone: '0574',
          phoneCallable: 'javascript:alert(1)',
          coverImage: '/a.png',
          images: ['/b.png', '/a.png'],
          displayOnly: 1,
          topProducts: [{ productId: 5, productName: '鱼鲞' }],
        }
        return Response.json({ code: 0, data })
      })
    },
  })
  await screen.findByText('暂未提供联系电话')
  const [mapLink] = await screen.findAllByRole('link', { name: /^导航/ })
  // Without coordinates, the map link has to search for the store by keyword.
  await waitFor(() => expect(mapLink!.getAttribute('href')).toContain('/search?keyword='))
  expect(document.querySelector('a[href^="javascript"]')).toBeNull()
  const pictures = screen.getAllByRole('link', { name: /张图片/ })
  // The cover '/a.png' appears once, at its place in `images`, and is not added a second time.
  expect(pictures.map((one) => one.getAttribute('href'))).toEqual(['/b.png', '/a.png'])
  const product = screen.getByText('鱼鲞').closest('article')!
  expect(within(product).getByText('¥0.00')).toBeTruthy()
  expect(within(product).getByText('仅展示')).toBeTruthy()
  // A store that is `displayOnly` shows its products without a link to order them.
  expect(within(product).queryByRole('link')).toBeNull()
})

it('the store page reports a missing store only when the service says so, not after a failed load', async () => {
  const { router, network } = await openClient(`${PATH}/77`)
  await screen.findByText('商家不存在或已下架')
  // Three kinds of failure: no connection, an error code in a successful HTTP response, and an
  // HTTP error status.
  const failures = [
    () => Promise.reject(new TypeError('no connection')),
    async () => Response.json({ code: 500, msg: '系统繁忙，请稍后再试' }),
    async () => Response.json({ code: 429, msg: '访问太频繁' }, { status: 429 }),
  ]
  for (const failure of failures) {
    const restore = network.intercept('/api/v1/ec/merchant/nearby/1', failure)
    await router.push(`${PATH}/1`)
    await screen.findByRole('button', { name: '重新加载' })
    expect(screen.queryByText('商家不存在或已下架')).toBeNull()
    restore()
    // Going back to the missing store replaces the failure view, so the next round can't find the
    // old reload button.
    await router.push(`${PATH}/77`)
    await screen.findByText('商家不存在或已下架')
  }
})

it('the nearby stores page keeps the list with its sort order when loading it again fails', async () => {
  setPosition()
  const { user, network } = await openClient(PATH)
  await screen.findByText('汐石文创')
  // The new position is found, but the list for it can't be loaded yet.
  setPosition({ longitude: 121.9573, latitude: 30.1184 })
  const restore = network.disconnect('/api/v1/ec/merchant/nearby')
  await user.click(screen.getByText('重新定位'))
  const retry = await screen.findByRole('button', { name: '重新加载' })
  expect(names()[0]).toBe('汐石文创')
  // The line above the list must describe the stores on the screen, which are still sorted by
  // rating.
  expect(screen.getByText('未开启定位 · 按好评度排序')).toBeTruthy()
  restore()
  await user.click(retry)
  await screen.findByText('已定位 · 按距离由近到远')
  expect(names()[0]).toBe('林家渔乐园')
})

it('the nearby stores page offers all stores after a search without results', async () => {
  setPosition()
  const { user } = await openClient(PATH)
  await screen.findByText('汐石文创')
  // Remembered before the search, because the button names the number of all stores and must bring
  // them back in the same order.
  const all = names()
  await user.type(screen.getByRole('searchbox'), '没有这家店')
  await user.click(screen.getByRole('button', { name: `换个关键词，或点「全部」看全部 ${all.length} 家` }))
  expect(names()).toEqual(all)
})
