import { expect, it } from 'vitest'
import { DEMO_TENANT_ID } from '#demo/core/world'
import { driveSignups } from '#demo/ec/drive/driveBook'
import { loseReply, openClient, screen, within } from '#testing'

it('cancels a confirmed signup after asking, and shows it also when the answer got lost', async () => {
  const { user, network } = await openClient('/ec/h5/drive/my-signups', {
    as: 'tourist01',
    prepare: ({ service, network }) => {
      const signups = driveSignups(service.world.tenant(DEMO_TENANT_ID))
      const [past] = signups.where(({ userId }) => userId === 9)
      signups.change(past!.id, { activityId: 1 })
      signups.add({ ...past!, id: undefined, activityId: 2, status: 0 })
      network.intercept('/api/v1/ec/drive/activity/cancel/', loseReply)
    },
  })
  await screen.findByText('待确认')
  await user.click(screen.getByRole('button', { name: '取消报名' })) // The waiting one has none.
  const question = within(await screen.findByRole('dialog', { name: '取消报名' }))
  await user.click(question.getByRole('button', { name: '确定取消' }))
  await screen.findByText('已取消')
  expect(screen.queryByRole('button', { name: '取消报名' })).toBeNull()
  expect(network.calls.filter((call) => call.includes('/cancel/'))).toEqual([
    'POST /api/v1/ec/drive/activity/cancel/1',
  ])
})
