/*
 * Tests signups for drive activities: places, deadlines, confirmation and the status shown.
 * Visitors and managers act through the client API, while the tests reach into the service's
 * records to set up situations such as a passed deadline. Switching users on the same service
 * keeps the data, so two people can compete for the same places.
 */
import { expect, it } from 'vitest'
import { callAs } from '#testing'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { ecDriveApi } from '@/core/api/ec/drive'
import type { DriveSignupWrite } from '@/core/records/ec/drive'
import { decideSignup, driveActivities, driveSignups, placesTaken } from './driveBook'

const request = { contactName: '叶初晴', contactPhone: '13900010009', peopleCount: 2, carCount: 1 }

/** An activity that is open for signup, with the given number of places left. */
async function openActivity(left: number) {
  const service = await callAs('tourist01')
  const scope = service.world.tenant(DEMO_TENANT_ID)
  const activityId = (await ecDriveApi.activities({ scope: 'upcoming' }))[0]!.id
  // Sets the quota relative to the places already taken, so the seeded signups don't affect the
  // numbers in the tests.
  driveActivities(scope).change(activityId, { quota: placesTaken(scope, activityId) + left })
  const remain = async () => (await ecDriveApi.activityDetail(activityId))!.remain
  const signUp = (more: Partial<DriveSignupWrite> = {}) =>
    ecDriveApi.signup({ activityId, ...request, ...more })
  return { service, scope, activityId, remain, signUp }
}

it('refuses a signup for more places than are left, and frees the places of a cancelled one', async () => {
  const { service, scope, activityId, remain, signUp } = await openActivity(3)
  await signUp()
  // One place would be enough for this request, so it is the earlier signup that gets it refused.
  await expect(signUp({ peopleCount: 1 })).rejects.toThrow('您已报名该活动')
  await callAs('leader01', service)
  // 2 of the 3 places are taken, and this request needs 2 again.
  await expect(signUp()).rejects.toThrow('名额不足，仅剩 1 位')

  await callAs('tourist01', service)
  await ecDriveApi.cancelSignup(activityId)
  // Cancelling twice is accepted and must not free the places twice.
  await ecDriveApi.cancelSignup(activityId)
  expect(await remain()).toBe(3)

  await callAs('leader01', service)
  await signUp()
  // Seeded signups have status 0 or 1, so the one with status 2 is the visitor's. Confirming it
  // would need 2 places again, but the other user's signup has left 1.
  const [cancelled] = driveSignups(scope).where(({ status }) => status === 2)
  expect(() => decideSignup(scope, cancelled!.id, 1)).toThrow('名额不足，仅剩 1 位')
})

it('refuses to confirm signups for a cancelled activity', async () => {
  const { scope, activityId, signUp } = await openActivity(3)
  await signUp()
  driveActivities(scope).change(activityId, { status: 4 })
  const { id } = driveSignups(scope).all().at(-1)!
  expect(() => decideSignup(scope, id, 1)).toThrow('活动已取消')
  // Turning a signup down still works for a cancelled activity; the test fails if this throws.
  decideSignup(scope, id, 2)
})

it('stores ID numbers masked', async () => {
  const { scope, signUp } = await openActivity(3)
  await signUp({ idCard: '11010519491231002X' })
  // The first six and last four characters stay, the eight between them are replaced.
  expect(driveSignups(scope).all().at(-1)!.idCard).toBe('110105********002X')
})

it('refuses signups after the deadline, and cancellations after the start', async () => {
  const { scope, activityId, signUp } = await openActivity(9)
  driveActivities(scope).change(activityId, { signupDeadline: scope.time(-1000) })
  await expect(signUp()).rejects.toThrow('报名已截止')
  // Lifts the deadline so that there is a signup to cancel. The start is moved into the past only
  // afterwards.
  driveActivities(scope).change(activityId, { signupDeadline: '' })
  await signUp()
  driveActivities(scope).change(activityId, { startTime: scope.time(-1000) })
  await expect(ecDriveApi.cancelSignup(activityId)).rejects.toThrow('活动已开始')
})

it('shows an activity as ended after its end time, and as open again once it is postponed', async () => {
  const { service, scope, activityId } = await openActivity(1)
  // Changes just the end time, not the stored status, so "ended" has to be derived from the clock.
  driveActivities(scope).change(activityId, { endTime: scope.time(-1000) })
  expect((await ecDriveApi.activities({ scope: 'past' })).map(({ id }) => id)).toContain(activityId)
  await callAs('manager', service)
  const listedActivity = (await ecDriveApi.adminActivities()).find(({ id }) => id === activityId)
  expect(listedActivity).toMatchObject({ status: 3, statusDesc: '已结束' })

  const nextWeek = [7, 8].map((day) => scope.time(day * 24 * 3600_000))
  // Sends back the activity as listed, including its status 3. This status must not stick, or the
  // postponed activity would stay ended.
  await ecDriveApi.saveActivity({ ...listedActivity!, startTime: nextWeek[0]!, endTime: nextWeek[1]! })
  const postponed = (await ecDriveApi.adminActivities()).find(({ id }) => id === activityId)
  expect(postponed).toMatchObject({ status: 1 })
})
