/*
 * Tests the self-drive page in the rendered app, with the demo service answering its calls. Some
 * tests change the demo data or the network before the page opens, because the page loads its
 * lists at once. The last one also reads the signups back from the demo data, to see what the
 * service has stored.
 */
import { expect, it } from 'vitest'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { driveActivities, driveSignups, placesTaken } from '#demo/ec/drive/driveBook'
import { openClient, screen, signInTo, waitFor, within } from '#testing'

const PATH = '/ec/h5/drive'
const FULL = '渔村慢行 · 亲子赶海'

/**
 * Limits the queries to one activity's card, and waits for the list to load, because the heading
 * only appears then.
 */
const cardOf = async (title: string) =>
  within((await screen.findByRole('heading', { name: title })).closest('article')!)

it('the drive page opens the tab given in the URL, and shows the counts of all lists', async () => {
  await openClient(`${PATH}?tab=activity`)
  await screen.findByText(/^3 条线路 · 3 场活动/)
  await screen.findByRole('tab', { name: '自驾活动', selected: true })
  ;(await cardOf(FULL)).getByText('免费')
})

it('the drive page shows "—" instead of the counts until the lists are loaded', async () => {
  await openClient(PATH, {
    prepare({ network }) {
      // This promise never settles, so the lists stay in the loading state for the whole test.
      network.intercept('/api/v1/ec/drive/', () => new Promise(() => {}))
    },
  })
  await screen.findByText(/^— 条线路 · — 场活动 · — 篇内容/)
})

it('the drive page filters the activities by meeting point while typing', async () => {
  const { user } = await openClient(`${PATH}?tab=activity`)
  await cardOf(FULL)
  // The text begins with a blank and matches a meeting point, though the field's label speaks of
  // the title.
  await user.type(screen.getByRole('searchbox', { name: '搜活动标题' }), ' 老码头')
  await waitFor(() => expect(screen.getAllByText(/^报名截止/)).toHaveLength(1))
  await cardOf(FULL)
  // The head of the page still counts all activities, not only the one that matches.
  screen.getByText(/3 场活动/)
})

it('the drive page keeps the form of a full activity through the sign-in, and signs up once a place is free', async () => {
  const { user, router, auth, service } = await openClient(PATH, {
    prepare: ({ service: { world } }) => {
      const scope = world.tenant(DEMO_TENANT_ID)
      // A quota equal to the places already taken leaves none free, whatever the demo data
      // contains.
      driveActivities(scope).change(2, { quota: placesTaken(scope, 2) })
    },
  })
  await user.click(await screen.findByRole('tab', { name: '自驾活动' }))
  await user.click((await cardOf(FULL)).getByRole('button', { name: '名额已满' }))
  const dialog = async () => within(await screen.findByRole('dialog', { name: `报名 · ${FULL}` }))
  let form = await dialog()
  form.getByText(/本活动免费/)
  await user.type(form.getByLabelText(/^联系人/), '林小满')
  await user.type(form.getByLabelText(/^联系电话/), '12900010009')
  await user.click(form.getByRole('button', { name: '确认报名' }))
  await form.findByText('请填写正确的手机号')
  await user.clear(form.getByLabelText(/^联系电话/))
  await user.type(form.getByLabelText(/^联系电话/), '13900010009')
  await user.click(form.getByRole('button', { name: '确认报名' }))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())

  auth.persist(await signInTo(service, 'tourist01'))
  // The address to return to comes from the login page's query, and has to open the dialog again.
  await router.replace(String(router.currentRoute.value.query.redirect))
  form = await dialog()
  const cars = within(form.getByRole('group', { name: '车辆数' }))
  await user.click(cars.getByRole('button', { name: '增加' }))
  // The activity is still full, so this attempt is refused. The dialog stays open for the next
  // one.
  await user.type(form.getByLabelText(/^联系电话/), '{Enter}')
  await screen.findByText('名额已满，请选择其他活动')

  const signups = driveSignups(service.world.tenant(DEMO_TENANT_ID))
  signups.where(({ activityId }) => activityId === 2)[0]!.status = 2
  await user.click(form.getByRole('button', { name: '确认报名' }))
  await screen.findByText(/^报名成功/)
  // The name was typed only before the sign-in, so it has survived it. Two cars are the initial 1
  // plus one click.
  expect(signups.all().at(-1)).toMatchObject({ activityId: 2, contactName: '林小满', carCount: 2 })
})
