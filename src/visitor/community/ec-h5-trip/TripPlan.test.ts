/*
 * Follows a guest through planning a trip: choosing options, creating a plan, opening it and
 * listing the plans of this device. Several tests lose the reply after the service has stored the
 * plan, and compare the number of plans before and after to show that no second one was created.
 * Others make the details or the list fail, and check what stays visible.
 */
import { expect, it } from 'vitest'
import { loseReply, loseReplyAndRecord, openClient, screen, within } from '#testing'
import { guidePoints } from '#demo/ec/guide/pointBook'
import { plans } from '#demo/ec/trips/planBook'

const PATH = '/ec/h5/trip'
/**
 * A Wednesday, so the form starts with the coming Saturday, 2027-03-06, and its three days end on
 * 2027-03-08.
 */
const NOW = '2027-03-03 09:30'

it('the trip page creates a plan from the chosen options, saves the form, and lists the plan', async () => {
  const { user, network, service } = await openClient(PATH, { now: NOW })
  const likes = within(await screen.findByRole('group', { name: '喜好' }))
  const tags = likes.getAllByRole('checkbox')
  // Nine clicks, one more than the limit of 8, so the ninth tag must be refused and stay
  // unchecked.
  for (const tag of tags.slice(0, 9)) await user.click(tag)
  await screen.findByText('喜好最多选 8 项，已帮你忽略「民宿」')
  expect((tags[8] as HTMLInputElement).checked).toBe(false)

  await user.click(screen.getByText('生成行程单'))
  await screen.findByText('行程单已生成')
  // Takes the last plan of the book, which relies on new plans being added at the end.
  const [newPlan] = plans(service.world.platform).all().slice(-1)
  expect(newPlan).toMatchObject({ destination: '澄湾', startDate: '2027-03-06', dayCount: 3 })
  expect(newPlan!.likeTags).toHaveLength(8)
  expect(JSON.parse(localStorage.getItem('tp_trip_pref')!)).toMatchObject({ endDate: '2027-03-08', days: 3 })
  expect(network.calls.some((call) => call.includes('/profile/me'))).toBe(false) // Guests have no profile.

  await user.click(screen.getByText('我的行程单'))
  await user.click(await screen.findByRole('button', { name: new RegExp(newPlan!.planTitle) }))
  await screen.findByText('每日行程')
})

it('the trip page creates one plan when the response is lost', async () => {
  const { user, network, service } = await openClient(PATH, { now: NOW })
  // The book may already hold plans, so only the difference counts.
  const before = plans(service.world.platform).all().length
  network.intercept('/api/v1/ec/trip/plan', loseReply)
  await user.click(await screen.findByText('生成行程单'))
  await screen.findByText('行程单已生成')
  await screen.findByText('每日行程')
  expect(plans(service.world.platform).all()).toHaveLength(before + 1)
})

it('the trip page shows the plan of a lost response after the visitor has returned from another page', async () => {
  const { user, network, router, service } = await openClient(PATH, { now: NOW })
  const planCount = () => plans(service.world.platform).all().length
  const before = planCount()
  // Affects the list of own plans too until reconnect() is called, so the page can't show the
  // stored plan yet and the visitor has to dismiss a message.
  const reconnect = loseReplyAndRecord(network, '/api/v1/ec/trip/plan', '/api/v1/ec/trip/mine')
  await user.click(await screen.findByText('生成行程单'))
  await user.click(await screen.findByText('知道了'))
  reconnect()
  await router.push('/ec/h5/home')
  await router.push(PATH)
  // Submits the same form again. The page must open the plan that already exists; creating another
  // would make the count before + 2.
  await user.click(await screen.findByText('生成行程单'))
  await screen.findByText('每日行程')
  expect(planCount()).toBe(before + 1)
})

it('the trip page keeps the shown plan when a new one can’t be loaded, and lists both', async () => {
  const { user, network } = await openClient(PATH, { now: NOW })
  await user.click(await screen.findByText('生成行程单'))
  await screen.findByText('澄湾 3 日自驾行程')
  // From here on, a plan is still created, but its reply is lost and its details answer with
  // status 500.
  network.intercept('/api/v1/ec/trip/plan', loseReply)
  network.intercept('/api/v1/ec/trip/detail', async () => new Response('', { status: 500 }))
  // Another transport gives the second plan a different title, so the two can be told apart below.
  await user.click(screen.getByText('骑行'))
  await user.click(screen.getByText('生成行程单'))
  await user.click(screen.getByText('我的行程单'))
  await screen.findByText('行程单已生成，但暂时打不开，请稍后到「我的行程单」查看')
  await screen.findByRole('button', { name: /澄湾 3 日骑行行程/ })
  await user.click(screen.getByText('规划行程'))
  // getByText throws if nothing matches, so this line is itself the check that the first plan is
  // still shown.
  screen.getByText('澄湾 3 日自驾行程')
})

it('the trip page explains why no plan is possible, and offers "重新加载" when the list fails to load', async () => {
  const { user, network, service } = await openClient(PATH, { now: NOW })
  // Without a single open point there is nothing to put into a plan, so the page must give that
  // reason.
  for (const point of guidePoints(service.world.tenant(1)).all()) point.status = 0
  await user.click(await screen.findByText('生成行程单'))
  await screen.findByText('景区目前没有开放的景点，暂时排不出行程，请过几天再试')

  const restore = network.disconnect('/api/v1/ec/trip/mine')
  await user.click(screen.getByText('我的行程单'))
  const reloadButton = await screen.findByText('重新加载')
  // A failed load must not look like an empty list.
  expect(screen.queryByText('本机还没有行程单，去规划一份吧')).toBeNull()
  restore()
  await user.click(reloadButton)
  await screen.findByText('本机还没有行程单，去规划一份吧')
})
