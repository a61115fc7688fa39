/*
 * Runs the buddy list and the buddy form in a client against a demo service. `openClient` opens a
 * path and returns the user, the network and the service, so a test can break requests and then
 * look at the stored posts as well as the screen. The list tests depend on the device position,
 * which `setPosition` replaces for a single test. The form tests cover a lost response and a phone
 * whose clock is wrong.
 */
import { expect, it, onTestFinished } from 'vitest'
import { withReplyTime, loseReply, openClient, screen, waitFor } from '#testing'
import { posts } from '#demo/ec/buddies/buddyBook'
import type { DemoService } from '#demo/index'

const postsOf = ({ world }: DemoService) => posts(world.tenant(1))

/** Sets the position of the device. Without coordinates, locating it fails. */
function setPosition(coords?: { longitude: number; latitude: number }) {
  // Answers at once through one of the two callbacks, as the browser would do later.
  const getCurrentPosition = (found: (place: object) => void, failed: () => void) =>
    coords ? found({ coords }) : failed()
  // Has to be configurable, or the cleanup below couldn't delete it and later tests would inherit
  // this position.
  Object.defineProperty(navigator, 'geolocation', { value: { getCurrentPosition }, configurable: true })
  onTestFinished(() => {
    Reflect.deleteProperty(navigator, 'geolocation')
  })
}

function fillTwoPages({ service }: { service: DemoService }) {
  const [model] = postsOf(service).all()
  // Copies an existing post six times under new ids. With the 6 posts already there this makes 12,
  // which is one page of 10 and a second of 2.
  for (let i = 1; i <= 6; i++) postsOf(service).add({ ...model!, id: 100 + i, title: `同行 ${i}` })
}

it('the buddy page lists the nearest posts first, page by page, and starts again with another sort order', async () => {
  setPosition({ longitude: 121.952, latitude: 30.121 })
  const { user, network } = await openClient('/ec/h5/buddy', { prepare: fillTwoPages })
  await screen.findByText('当前定位 · 共 12 条招募', { exact: false })
  await waitFor(() => expect(document.querySelector('h2')!.textContent).toBe('带娃赶海，找一家同行'))
  expect(document.querySelectorAll('.loading h2')).toHaveLength(10)
  // The second click comes while the first request may still be running. It must not load page 2
  // again, as the count of calls below checks.
  await user.dblClick(screen.getByText('加载更多'))
  await waitFor(() => expect(document.querySelectorAll('.loading h2')).toHaveLength(12))
  expect(network.calls.filter((call) => call.includes('page=2'))).toHaveLength(1)
  expect(screen.queryByText('加载更多')).toBeNull()

  await user.click(screen.getByText('最新发布'))
  // Back to 10 from 12: another sort order drops the loaded pages and begins with the first.
  await waitFor(() => expect(document.querySelectorAll('.loading h2')).toHaveLength(10))
  await user.type(screen.getByRole('searchbox'), '海豹湾{Enter}')
  await waitFor(() => expect(document.querySelectorAll('.loading h2')).toHaveLength(1))
})

it('the buddy page shows a toast when loading more posts fails', async () => {
  const { user, network } = await openClient('/ec/h5/buddy', { prepare: fillTwoPages })
  await screen.findByText('加载更多')
  // Cut off after the first page has arrived, so that loading more is what fails.
  network.disconnect('/api/v1/ec/buddy/list')
  await user.click(screen.getByText('加载更多'))
  await screen.findByText(/^\s*无法连接到服务/, { selector: '.toast' })
})

it('the buddy page uses the park’s default position when the device can’t be located', async () => {
  setPosition()
  const { network } = await openClient('/ec/h5/buddy')
  await screen.findByText('景区中心 · 岩汐 · 共 6 条招募', { exact: false })
  // Compares the whole list of calls, so an extra request made before the position is settled
  // would fail the test.
  expect(network.calls.filter((call) => call.includes('/buddy/list'))).toEqual([
    'GET /api/v1/ec/buddy/list?page=1&size=10&sort=near&lng=121.94&lat=30.13',
  ])
})

it('the buddy form publishes a post once when the response is lost, and then opens it', async () => {
  const { user, service, network, router } = await openClient('/ec/h5/buddy-publish', { as: 'tourist01' })
  // Submitting the empty form first shows that the title is checked before anything is sent.
  await user.click(await screen.findByText('发布招募'))
  await screen.findByText('请填标题')
  await user.type(screen.getByLabelText(/标题/), '退潮后拾贝')
  await user.type(screen.getByLabelText(/目的地/), '海豹湾')
  network.intercept('/api/v1/ec/buddy/publish', loseReply)
  await user.click(screen.getByText('发布招募'))
  await screen.findByText('发布成功')
  const published = postsOf(service).where(({ title }) => title === '退潮后拾贝')
  // Exactly one post may match, although its response was lost. The phone number was never typed,
  // and 3 people is the form's default.
  expect(published).toMatchObject([{ expectNum: 3, contactPhone: '13900010009', status: 0 }])
  await waitFor(() => expect(router.currentRoute.value.path).toBe(`/ec/h5/buddy/${published[0]!.id}`))
})

it('the buddy form compares dates with the service’s clock when the phone’s clock is wrong', async () => {
  const { user, network } = await openClient('/ec/h5/buddy', {
    as: 'tourist01',
    now: '2027-03-10 09:30',
    prepare({ network }) {
      // The list's reply carries a time one day ahead of the phone. By that clock the date typed
      // below, 2027-03-10, is yesterday, while the phone takes it for today.
      network.intercept('/api/v1/ec/buddy/list', withReplyTime('2027-03-11T09:30'))
    },
  })
  await screen.findByText('带娃赶海，找一家同行')
  // Reaches the form from inside the running app, after the reply with the service's time has
  // arrived.
  await user.click(screen.getByText('找搭子'))
  await user.type(await screen.findByLabelText(/^标题/), '退潮后拾贝')
  await user.type(screen.getByLabelText(/^目的地/), '海豹湾')
  await user.type(screen.getByLabelText('出发日期'), '2027-03-10')
  await user.click(screen.getByText('发布招募'))
  await screen.findByText('出发日期不能早于今天')
  expect(network.calls).not.toContain('POST /api/v1/ec/buddy/publish')
})
