/*
 * Opens the list of a user's drive signups with one signup of a cancelled activity and one that is
 * still pending. It then cancels the pending one through the dialog while the response gets lost.
 */
import { expect, it } from 'vitest'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { driveActivities, driveSignups } from '#demo/ec/drive/driveBook'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

it('the signups page marks the signup of a cancelled activity, and cancels a pending one even when the response is lost', async () => {
  const { user, network } = await openClient('/ec/h5/drive/my-signups', {
    as: 'tourist01',
    prepare: ({ service, network }) => {
      const scope = service.world.tenant(DEMO_TENANT_ID)
      const signups = driveSignups(scope)
      const [past] = signups.where(({ userId }) => userId === 9)
      // Moves an existing signup to activity 1, which the next line puts into the state the page
      // shows as "活动已取消".
      signups.change(past!.id, { activityId: 1 })
      driveActivities(scope).change(1, { status: 4 })
      // A copy without an id, so that it doesn't share the id of the signup it comes from.
      signups.add({ ...past!, id: undefined, activityId: 2, status: 0 })
      network.intercept('/api/v1/ec/drive/activity/cancel/', loseReply)
    },
  })
  await screen.findByText('待确认')
  screen.getByText('活动已取消')
  // The activity's cancellation replaces the signup's own state on the page.
  expect(screen.queryByText('已确认')).toBeNull()
  // The first round backs out of the dialog and the second confirms. The single request expected
  // at the end proves that backing out sent nothing.
  for (const choice of ['再想想', '确定取消']) {
    await user.click(screen.getByRole('button', { name: '取消报名' }))
    const question = within(await screen.findByRole('dialog', { name: '取消报名' }))
    await user.click(question.getByRole('button', { name: choice }))
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  }
  await screen.findByText('已取消')
  expect(screen.queryByRole('button', { name: '取消报名' })).toBeNull()
  expect(network.calls.filter((call) => call.includes('/cancel/'))).toEqual([
    'POST /api/v1/ec/drive/activity/cancel/2',
  ])
})
