/*
 * Moderates the posts and messages of visitors looking for company, as a manager. The tests open a
 * post's dialog from its row and compare what the page shows with the stored posts and messages of
 * tenant 1. Two of them intercept requests: one loses the reply to a status change, the other
 * holds back the details of a post until a second post is open.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { messages, posts } from '#demo/ec/buddies/buddyBook'

const rowOf = async (title: string) => within((await screen.findByText(title)).closest('tr')!)

it('the buddy posts page blocks a message, hides its post, and restores both', async () => {
  const { user, service } = await openClient('/ec/admin/buddy', { as: 'manager' })
  await user.click((await rowOf('带娃赶海，找一家同行')).getByText('查看'))
  const dialog = within(await screen.findByRole('dialog', { name: '带娃赶海，找一家同行' }))
  // Both clicks use this same list item, so the page must update it in place when the message is
  // blocked.
  const spam = within(dialog.getByText(/低价船票加我/).closest('li')!)
  await user.click(spam.getByText('屏蔽'))
  await screen.findByText('已屏蔽该留言')
  // No message of the demo data is blocked at the start, so the one found is the one just clicked.
  expect(messages(service.world.tenant(1)).where(({ status }) => status === 2)).toHaveLength(1)
  await user.click(spam.getByText('恢复'))
  await screen.findByText('已恢复该留言')

  await user.click(dialog.getByText('隐藏'))
  await dialog.findByText('恢复')
  // A hidden post has status 4, and restoring it sets 0.
  expect(posts(service.world.tenant(1)).get(2).status).toBe(4)
  await user.click(dialog.getByText('关闭'))
  const row = await rowOf('带娃赶海，找一家同行')
  row.getByText('已隐藏')
  await user.click(row.getByText('恢复'))
  await waitFor(() => expect(posts(service.world.tenant(1)).get(2).status).toBe(0))
})

it('the buddy posts page filters the current page by the typed text only after a click on "刷新"', async () => {
  const { user, network } = await openClient('/ec/admin/buddy', { as: 'manager' })
  await screen.findByText('写生小环线，副驾还有两个空位')
  await user.type(screen.getByPlaceholderText('搜索标题 / 目的地'), '老码头')
  // All six rows are still there, as typing alone doesn't filter.
  expect(document.querySelectorAll('tbody tr')).toHaveLength(6)
  await user.click(screen.getByText('刷新'))
  await waitFor(() => expect(document.querySelectorAll('tbody tr')).toHaveLength(2))
  // The total still counts all posts, while two rows are shown. Together with the missing
  // `keyword` in the requests, this shows that the page filters the rows itself.
  screen.getByText('共 6 条')
  expect(network.calls.some((call) => call.includes('keyword'))).toBe(false)
})

it('the buddy posts page shows the new status of a message even when the response is lost', async () => {
  const { user, network } = await openClient('/ec/admin/buddy', { as: 'manager' })
  await user.click((await rowOf('带娃赶海，找一家同行')).getByText('查看'))
  const spam = (await screen.findByText(/低价船票加我/)).closest('li')!
  // Stays in place, so every reply from this path is lost and the page must learn the new status
  // in another way.
  network.intercept('/api/v1/ec/buddy/admin/message/status', loseReply)
  await user.click(within(spam).getByText('屏蔽'))
  await within(spam).findByText('恢复')
})

it('the buddy posts page shows the post clicked last when the details of another one arrive late', async () => {
  const { user, network, service } = await openClient('/ec/admin/buddy', { as: 'manager' })
  const [slow, quick] = ['带娃赶海，找一家同行', '写生小环线，副驾还有两个空位'] as const
  const { id } = posts(service.world.tenant(1)).where(({ title }) => title === slow)[0]!
  // Gets its real function only when the intercepted request arrives. Calling it earlier would do
  // nothing, and the request would stay held.
  let respond = () => {}
  network.intercept(`/api/v1/ec/buddy/${id}`, async (pass) => {
    await new Promise<void>((resolve) => (respond = resolve))
    return pass()
  })
  await user.click((await rowOf(slow)).getByText('查看'))
  await user.click((await rowOf(quick)).getByText('查看'))
  await screen.findByRole('dialog', { name: quick })
  respond()
  // Without this wait the last check could pass before the late details have arrived.
  await network.answered()
  screen.getByRole('dialog', { name: quick })
})
