/*
 * Publishes a drive buddy post through the page and checks what the demo service stored. The first
 * test walks through the form's messages and then loses the response; the second sends a guest to
 * the login page and back.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, signInTo, waitFor } from '#testing'
import { posts } from '#demo/ec/buddies/buddyBook'

it('the drive buddy form publishes a post once when the response is lost, and shows it in the list', async () => {
  const { user, service, network } = await openClient('/ec/h5/drive/buddy-publish', { as: 'tourist01' })
  await user.type(await screen.findByLabelText(/^标题/), '周末走东线，寻两车')
  await user.click(screen.getByText('发布'))
  await screen.findByText('请填写标题与目的地')
  await user.type(screen.getByLabelText(/^目的地/), '澄湾镇到灯塔村')
  await user.type(screen.getByLabelText('联系电话'), '12900010009')
  await user.click(screen.getByText('发布'))
  await screen.findByText('请填写正确的手机号')
  // The phone number is optional, so clearing the wrong one is enough to make the form valid.
  await user.clear(screen.getByLabelText('联系电话'))

  network.intercept('/api/v1/ec/drive/buddy/publish', loseReply)
  await user.click(screen.getByText('发布'))
  await user.click(await screen.findByRole('tab', { name: '自驾搭子' }))
  await screen.findByText('周末走东线，寻两车')
  const mine = posts(service.world.tenant(1)).where(({ title }) => title === '周末走东线，寻两车')
  // The title is unique to this test, so a repeated publish would show up as a second post.
  expect(mine).toHaveLength(1)
  // None of these fields was touched: 2 people and 1 day are the form's defaults, and an empty
  // date is stored as undefined.
  expect(mine[0]).toMatchObject({ kind: 'DRIVE', expectNum: 2, days: 1, goDate: undefined })
})

it('the drive buddy form asks a guest to sign in, and restores the form afterwards', async () => {
  const { user, router, auth, service } = await openClient('/ec/h5/drive/buddy-publish')
  await user.type(await screen.findByLabelText(/^标题/), '周末走东线')
  await user.type(screen.getByLabelText(/^目的地/), '灯塔村')
  await user.click(screen.getByText('发布'))
  await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/h5'))
  // The form has to be gone before the return, or the last check could read the old input instead
  // of the restored one.
  await waitFor(() => expect(screen.queryByText('发布')).toBeNull())
  auth.persist(await signInTo(service, 'tourist01'))
  // Returns by the address that the login page was given, which checks that address as well.
  await router.replace(String(router.currentRoute.value.query.redirect))
  expect((await screen.findByLabelText<HTMLInputElement>(/^标题/)).value).toBe('周末走东线')
})
