/*
 * Runs the guide page in a test client, with some replies of the service changed, held back or cut
 * off. The tests open points and routes as a visitor would, and then look at the dialogs, at the
 * footprints and favourites that the service has kept, and at the current path. Most waits are
 * needed because the page sends its requests in the background, after the click has returned.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'
import { guidePoints } from '#demo/ec/guide/pointBook'
import { ecVisitorApi } from '@/core/api/ec/visitors'
import { storageKeys } from '@/core/lib/storage'

const PATH = '/ec/h5/guide'
const dialog = async (name: string) => within(await screen.findByRole('dialog', { name }))
/**
 * Asks the service instead of reading the page, and gives texts such as 'POI 老灯塔', so that one
 * comparison covers kind, title and order.
 */
const footprints = async () =>
  (await ecVisitorApi.footprintList()).map(({ targetType, title }) => `${targetType} ${title}`)

it('the guide page opens points and routes, and adds them to the footprints', async () => {
  const { user } = await openClient(PATH, { as: 'tourist01' })
  await user.click(await screen.findByRole('button', { name: /^老灯塔.+石砌灯塔/ }))
  const point = await dialog('老灯塔')
  point.getByText('支持语音讲解（mp3 / wav）')
  await user.click(point.getByRole('button', { name: '收藏' }))
  await waitFor(async () => expect(await ecVisitorApi.favorites('POI')).toMatchObject([{ title: '老灯塔' }]))
  await user.click(point.getByRole('button', { name: '关闭' }))

  await user.click(screen.getByRole('tab', { name: '推荐路线' }))
  await user.click(screen.getByRole('button', { name: /^亲子观鸟线/ }))
  const route = await dialog('亲子观鸟线')
  route.getByText('约 2 小时 · 3 站')
  // `textContent` joins the name of a stop and the advised stay without a space.
  expect(route.getAllByRole('listitem').map((stop) => stop.textContent)).toEqual([
    '游客中心建议停留 10 分钟',
    '盐田观鸟台建议停留 50 分钟',
    '盐田草坪建议停留 40 分钟',
  ])
  // The newest footprint comes first: the route was opened after the point.
  await waitFor(async () => expect(await footprints()).toEqual(['ROUTE 亲子观鸟线', 'POI 老灯塔']))
})

it('the guide page stays open after the session has ended, until the visitor adds a favourite', async () => {
  const { user, router, network } = await openClient(PATH, { as: 'tourist01' })
  const refused: string[] = []
  // Only these calls: the frame around the page also sends some, which would open the login page.
  for (const call of ['footprint', 'favorite/list'])
    network.intercept(`/api/v1/ec/${call}`, async () => {
      refused.push(call)
      // `Response.json` sends status 200, so the refusal is only in the `code` of the body.
      return Response.json({ code: 2001, message: '登录已失效' })
    })
  // Removes what is stored for refreshing the session, so that it stays ended.
  localStorage.removeItem(storageKeys.refresh)
  await user.click(await screen.findByRole('button', { name: /^老灯塔.+石砌灯塔/ }))
  const point = await dialog('老灯塔')
  // Sorted because the two calls may come in either order. Both must have been refused before the
  // path is checked, or the check would prove nothing.
  await waitFor(() => expect(refused.sort()).toEqual(['favorite/list', 'footprint']))
  // A redirect would follow the refusals with a small delay. Without this pause, the next check
  // could pass before it happens.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(router.currentRoute.value.path).toBe(PATH)
  await user.click(point.getByRole('button', { name: '收藏' }))
  await waitFor(() => expect(router.currentRoute.value.fullPath).toBe(`/login/h5?redirect=${PATH}`))
})

it('the guide page shows the map when a point has no name', async () => {
  const { user } = await openClient(PATH, {
    prepare: ({ network }) => {
      network.intercept('/api/v1/ec/guide/poi', async (pass) => {
        const reply = await (await pass()).json()
        // Only the first point loses its name. The others stay as they are, so 医务室 must still be
        // found at the end.
        reply.data[0].poiName = null
        return Response.json(reply)
      })
    },
  })
  // This name must match exactly, while the pattern below wants more text after it, so the two
  // find different buttons for the same point.
  await screen.findByRole('button', { name: '未命名点位' })
  await user.click(screen.getByRole('button', { name: /^未命名点位.+/ }))
  await dialog('点位详情')
  screen.getByRole('button', { name: '医务室' })
})

it('the guide page offers a choice when markers are too close together for a finger', async () => {
  const { user } = await openClient(PATH)
  await user.click(await screen.findByRole('button', { name: '医务室' }))
  const choice = await dialog('这里的点位')
  await user.click(choice.getByRole('button', { name: /^游客中心/ }))
  await dialog('游客中心')
})

it('the guide page opens a route with a deleted point', async () => {
  const { user } = await openClient(PATH, {
    prepare: ({ service }) => {
      const book = guidePoints(service.world.tenant(1))
      // The route still refers to the removed point, its second stop. The stop must stay in the
      // list, with a text in place of the name.
      book.remove(book.where(({ name }) => name === '盐田观鸟台')[0]!.id)
    },
  })
  await user.click(await screen.findByRole('tab', { name: '推荐路线' }))
  await user.click(screen.getByRole('button', { name: /^亲子观鸟线/ }))
  const stops = (await dialog('亲子观鸟线')).getAllByRole('listitem')
  expect(stops[1]!.textContent).toMatch(/^该点位已撤下/)
})

it('the guide page works without the audio formats, but shows an error when the routes fail to load', async () => {
  let connectAgain = () => {}
  const { user } = await openClient(PATH, {
    prepare: ({ network }) => {
      // This promise never settles, so the audio formats neither arrive nor fail, and the page
      // must not wait for them.
      network.intercept('/api/v1/ec/guide/audio', () => new Promise(() => {}))
      connectAgain = network.disconnect('/api/v1/ec/guide/route')
    },
  })
  const retry = await screen.findByRole('button', { name: '重新加载' })
  // A failed load must not look like a map without points.
  expect(screen.queryByText('景区地图点位（待配置）')).toBeNull()
  connectAgain()
  await user.click(retry)
  // Appears although the request for the audio formats is still open; only the routes were
  // connected again.
  await screen.findByText('语音讲解：mp3 / wav')
})
