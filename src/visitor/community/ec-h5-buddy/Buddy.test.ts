import { expect, it, onTestFinished } from 'vitest'
import { dated, loseReply, openClient, screen, waitFor } from '#testing'
import { posts } from '#demo/ec/buddies/buddyBook'
import type { DemoService } from '#demo/index'

const book = ({ world }: DemoService) => posts(world.tenant(1))

/** A device that knows its place, or doesn't say it. */
function standAt(coords?: { longitude: number; latitude: number }) {
  const getCurrentPosition = (found: (place: object) => void, failed: () => void) =>
    coords ? found({ coords }) : failed()
  Object.defineProperty(navigator, 'geolocation', { value: { getCurrentPosition }, configurable: true })
  onTestFinished(() => void Reflect.deleteProperty(navigator, 'geolocation'))
}

function fillTwoPages({ service }: { service: DemoService }) {
  const [model] = book(service).all()
  for (let i = 1; i <= 6; i++) book(service).add({ ...model!, id: 100 + i, title: `同行 ${i}` })
}

it('lists the nearest first, page by page, and begins anew with another order', async () => {
  standAt({ longitude: 121.952, latitude: 30.121 })
  const { user, network } = await openClient('/ec/h5/buddy', { prepare: fillTwoPages })
  await screen.findByText('当前定位 · 共 12 条招募', { exact: false })
  await waitFor(() => expect(document.querySelector('h2')!.textContent).toBe('带娃赶海，找一家同行'))
  expect(document.querySelectorAll('.loading h2')).toHaveLength(10)
  await user.dblClick(screen.getByText('加载更多'))
  await waitFor(() => expect(document.querySelectorAll('.loading h2')).toHaveLength(12))
  expect(network.calls.filter((call) => call.includes('page=2'))).toHaveLength(1)
  expect(screen.queryByText('加载更多')).toBeNull()

  await user.click(screen.getByText('最新发布'))
  await waitFor(() => expect(document.querySelectorAll('.loading h2')).toHaveLength(10))
  await user.type(screen.getByRole('searchbox'), '海豹湾{Enter}')
  await waitFor(() => expect(document.querySelectorAll('.loading h2')).toHaveLength(1))
})

it('says where it can be seen that there are no more at the moment', async () => {
  const { user, network } = await openClient('/ec/h5/buddy', { prepare: fillTwoPages })
  await screen.findByText('加载更多')
  network.disconnect('/api/v1/ec/buddy/list')
  await user.click(screen.getByText('加载更多'))
  await screen.findByText(/^\s*无法连接到服务/, { selector: '.toast' })
})

it('starts from the middle of the park where the device keeps its place to itself', async () => {
  standAt()
  const { network } = await openClient('/ec/h5/buddy')
  await screen.findByText('景区中心 · 岩汐 · 共 6 条招募', { exact: false })
  expect(network.calls.filter((call) => call.includes('/buddy/list'))).toEqual([
    'GET /api/v1/ec/buddy/list?page=1&size=10&sort=near&lng=121.94&lat=30.13',
  ])
})

it('publishes once though the answer got lost, and leads to the post', async () => {
  const { user, service, network, router } = await openClient('/ec/h5/buddy-publish', { as: 'tourist01' })
  await user.click(await screen.findByText('发布招募'))
  await screen.findByText('请填标题')
  await user.type(screen.getByLabelText(/标题/), '退潮后拾贝')
  await user.type(screen.getByLabelText(/目的地/), '海豹湾')
  network.intercept('/api/v1/ec/buddy/publish', loseReply)
  await user.click(screen.getByText('发布招募'))
  await screen.findByText('发布成功')
  const published = book(service).where(({ title }) => title === '退潮后拾贝')
  expect(published).toMatchObject([{ expectNum: 3, contactPhone: '13900010009', status: 0 }])
  await waitFor(() => expect(router.currentRoute.value.path).toBe(`/ec/h5/buddy/${published[0]!.id}`))
})

it('knows by the park’s clock which days are over, whatever day the phone believes it is', async () => {
  const { user, network } = await openClient('/ec/h5/buddy', {
    as: 'tourist01',
    now: '2027-03-10 09:30',
    prepare: ({ network }) => void network.intercept('/api/v1/ec/buddy/list', dated('2027-03-11T09:30')),
  })
  await screen.findByText('带娃赶海，找一家同行')
  await user.click(screen.getByText('找搭子'))
  await user.type(await screen.findByLabelText(/^标题/), '退潮后拾贝')
  await user.type(screen.getByLabelText(/^目的地/), '海豹湾')
  await user.type(screen.getByLabelText('出发日期'), '2027-03-10')
  await user.click(screen.getByText('发布招募'))
  await screen.findByText('出发日期不能早于今天')
  expect(network.calls).not.toContain('POST /api/v1/ec/buddy/publish')
})
