import { expect, it } from 'vitest'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { driveActivities, driveSignups, placesTaken } from '#demo/ec/drive/driveBook'
import type { DemoService } from '#demo/index'
import { loseReply, openClient, screen, signedIn, waitFor, within } from '#testing'

const PATH = '/ec/h5/drive/activity/1'
const SIGNUP = '/api/v1/ec/drive/activity/signup'

const park = ({ world }: DemoService) => world.tenant(DEMO_TENANT_ID)
const ownSignups = (service: DemoService) =>
  driveSignups(park(service)).where(({ userId, activityId }) => userId === 9 && activityId === 1)
const leavePlaces = (service: DemoService, left: number) =>
  driveActivities(park(service)).change(1, { quota: placesTaken(park(service), 1) + left })

type User = Awaited<ReturnType<typeof openClient>>['user']

async function fillIn(user: User) {
  await user.click(await screen.findByRole('button', { name: '立即报名' }))
  const form = within(await screen.findByRole('dialog', { name: /^报名 · / }))
  await user.type(form.getByPlaceholderText('怎么称呼您'), '叶初晴')
  await user.type(form.getByLabelText(/^手机号/), '13900010009')
  return form
}

it('keeps the form when the last places go meanwhile, and then shows the number to board with', async () => {
  const { user, service } = await openClient(PATH, { as: 'tourist01' })
  const form = await fillIn(user)
  await user.click(
    within(form.getByRole('group', { name: '出行人数' })).getByRole('button', { name: '增加' }),
  )
  await user.click(form.getByRole('button', { name: '+ 添加随行人员' }))
  await user.type(form.getByPlaceholderText('姓名'), '小海')
  leavePlaces(service, 1)
  await user.click(form.getByRole('button', { name: '确认报名' }))
  await screen.findByText('名额不足，仅剩 1 位')
  await screen.findAllByText('余 1 位')

  leavePlaces(service, 2)
  await user.click(form.getByRole('button', { name: '确认报名' }))
  const done = within(await screen.findByRole('dialog', { name: '报名成功' }))
  const [signup] = ownSignups(service)
  done.getByText(signup!.signupNo)
  expect(signup).toMatchObject({ peopleCount: 2, companions: [{ name: '小海', relation: '家人' }] })
  await screen.findByRole('button', { name: '名额已满' })
})

it('finds a signup whose answer got lost, with its number', async () => {
  const { user, service, network } = await openClient(PATH, { as: 'tourist01' })
  const form = await fillIn(user)
  network.intercept(SIGNUP, loseReply)
  await user.click(form.getByRole('button', { name: '确认报名' }))
  const done = within(await screen.findByRole('dialog', { name: '报名成功' }))
  expect(ownSignups(service)).toHaveLength(1)
  done.getByText(ownSignups(service)[0]!.signupNo)
})

it('asks a guest to sign in, and still has what was typed afterwards', async () => {
  const { user, router, auth, service } = await openClient(PATH)
  const form = await fillIn(user)
  await user.click(form.getByRole('button', { name: '确认报名' }))
  await waitFor(() => expect(router.currentRoute.value.fullPath).toBe(`/login/h5?redirect=${PATH}`))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  auth.persist(await signedIn(service, 'tourist01'))
  await router.replace(PATH)
  const again = within(await screen.findByRole('dialog', { name: /^报名 · / }))
  await user.type(again.getByLabelText(/^手机号/), '{Enter}')
  await screen.findByRole('dialog', { name: '报名成功' })
  expect(ownSignups(service)).toMatchObject([{ contactName: '叶初晴' }])
})

it('says that there was no answer, not that the activity is gone', async () => {
  let connect = () => {}
  const { user } = await openClient(PATH, {
    prepare: ({ network }) => void (connect = network.disconnect('/api/v1/ec/drive/activity/1')),
  })
  const again = await screen.findByRole('button', { name: '重新加载' })
  expect(screen.queryByText('活动不存在或已取消')).toBeNull()
  connect()
  await user.click(again)
  await screen.findByRole('heading', { name: '环岛东线追日出' })
})
