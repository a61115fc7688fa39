/*
 * Follows a signup for one drive activity from the form to the stored record, against a demo
 * service. The helpers reach into the service's data to set how many places are left and to read
 * the user's signups, while everything else goes through the page. The tests cover places that run
 * out while the form is open, a lost response, a guest who has to sign in first, and a page that
 * couldn't load.
 */
import { expect, it } from 'vitest'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { driveActivities, driveSignups, placesTaken } from '#demo/ec/drive/driveBook'
import type { DemoService } from '#demo/index'
import { loseReply, openClient, screen, signInTo, waitFor, within } from '#testing'

const PATH = '/ec/h5/drive/activity/1'
const SIGNUP = '/api/v1/ec/drive/activity/signup'

const scopeOf = ({ world }: DemoService) => world.tenant(DEMO_TENANT_ID)
/**
 * User 9 is the account `tourist01` that the tests sign in with.
 */
const ownSignups = (service: DemoService) =>
  driveSignups(scopeOf(service)).where(({ userId, activityId }) => userId === 9 && activityId === 1)
/**
 * Sets the quota relative to the places already taken: with 5 taken and 1 to be left, it becomes
 * 6. The tests therefore don't depend on how many signups the demo data has.
 */
const leavePlaces = (service: DemoService, left: number) =>
  driveActivities(scopeOf(service)).change(1, { quota: placesTaken(scopeOf(service), 1) + left })

type User = Awaited<ReturnType<typeof openClient>>['user']

/**
 * Fills in just the name and the phone number, which is enough to submit. The returned queries are
 * bound to the dialog, so they don't find elements of the page behind it.
 */
async function fillIn(user: User) {
  await user.click(await screen.findByRole('button', { name: '立即报名' }))
  const form = within(await screen.findByRole('dialog', { name: /^报名 · / }))
  await user.type(form.getByPlaceholderText('怎么称呼您'), '叶初晴')
  await user.type(form.getByLabelText(/^手机号/), '13900010009')
  return form
}

it('the drive activity page keeps the form when too few places are left, and shows the signup number after success', async () => {
  const { user, service } = await openClient(PATH, { as: 'tourist01' })
  const form = await fillIn(user)
  // Raises the number of people from 1 to 2, so that a single free place is too few.
  await user.click(
    within(form.getByRole('group', { name: '出行人数' })).getByRole('button', { name: '增加' }),
  )
  await user.click(form.getByRole('button', { name: '+ 添加随行人员' }))
  await user.type(form.getByPlaceholderText('姓名'), '小海')
  // Changed behind the page's back: the page still shows the old number and learns of the shortage
  // from the refused signup.
  leavePlaces(service, 1)
  await user.click(form.getByRole('button', { name: '确认报名' }))
  await screen.findByText('名额不足，仅剩 1 位')
  await screen.findAllByText('余 1 位')

  leavePlaces(service, 2)
  // Submits the same open dialog again without typing anything, which works only if the refusal
  // left the fields as they were.
  await user.click(form.getByRole('button', { name: '确认报名' }))
  const done = within(await screen.findByRole('dialog', { name: '报名成功' }))
  const [signup] = ownSignups(service)
  done.getByText(signup!.signupNo)
  expect(signup).toMatchObject({ peopleCount: 2, companions: [{ name: '小海', relation: '家人' }] })
  // Both remaining places are now taken, so the page has to show the activity as full.
  await screen.findByRole('button', { name: '名额已满' })
})

it('the drive activity page shows the signup number even when the response is lost', async () => {
  const { user, service, network } = await openClient(PATH, { as: 'tourist01' })
  const form = await fillIn(user)
  network.intercept(SIGNUP, loseReply)
  await user.click(form.getByRole('button', { name: '确认报名' }))
  const done = within(await screen.findByRole('dialog', { name: '报名成功' }))
  // One signup, not two: the lost response must not lead to a second record.
  expect(ownSignups(service)).toHaveLength(1)
  done.getByText(ownSignups(service)[0]!.signupNo)
})

it('the drive activity page asks a guest to sign in, and restores the form afterwards', async () => {
  const { user, router, auth, service } = await openClient(PATH)
  const form = await fillIn(user)
  await user.click(form.getByRole('button', { name: '确认报名' }))
  await waitFor(() => expect(router.currentRoute.value.fullPath).toBe(`/login/h5?redirect=${PATH}`))
  // Waits until the old dialog is gone. Otherwise the search after signing in could find it
  // instead of the restored one.
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // Stores the session directly and skips the login page, which isn't the subject here.
  auth.persist(await signInTo(service, 'tourist01'))
  await router.replace(PATH)
  const restoredForm = within(await screen.findByRole('dialog', { name: /^报名 · / }))
  await user.type(restoredForm.getByLabelText(/^手机号/), '{Enter}')
  await screen.findByRole('dialog', { name: '报名成功' })
  expect(ownSignups(service)).toMatchObject([{ contactName: '叶初晴' }])
})

it('the drive activity page offers "重新加载" after a connection failure instead of reporting a missing activity', async () => {
  let connect = () => {}
  const { user } = await openClient(PATH, {
    prepare: ({ network }) => {
      // `disconnect` returns the function that restores the connection, kept here for use in the
      // middle of the test.
      connect = network.disconnect('/api/v1/ec/drive/activity/1')
    },
  })
  const reloadButton = await screen.findByRole('button', { name: '重新加载' })
  expect(screen.queryByText('活动不存在或已取消')).toBeNull()
  connect()
  await user.click(reloadButton)
  await screen.findByRole('heading', { name: '环岛东线追日出' })
})
