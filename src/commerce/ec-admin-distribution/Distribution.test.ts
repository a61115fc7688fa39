/*
 * Takes distributors through approval, rejection, a new commission rate and settlement on the
 * admin page. Settlement gets the closest look, since it must be booked once even if the answer is
 * lost, and must not be reported as done when it failed. Rows are found by distributor name, and
 * amounts are read back from the displayed text and compared before and after.
 */
import { expect, it } from 'vitest'
import { distributors } from '#demo/ec/distribution/distributionBook'
import { waitAfterScan, loseReply, openClient, screen, waitFor, within } from '#testing'
import { ecDistributionApi } from '@/core/api/ec/orders'
import { UNSEEN_MS } from '@/core/use/clickGuard'

const PATH = '/ec/admin/distribution'
const rowOf = async (name: string) => within((await screen.findByText(name)).closest('tr')!)
/**
 * Takes the first amount in the text, so "¥12.50" gives 12.5. A text without an amount makes the
 * test fail here with an exception instead of yielding NaN.
 */
const yuanIn = (text: string | null | undefined) => Number(/¥([\d.]+)/.exec(text ?? '')![1])

it('approves a distributor, changes its commission rate and shows its empty commission list', async () => {
  const { user } = await openClient(PATH, { as: 'manager', now: '2027-03-09 09:00' })
  await user.click((await rowOf('蓝湾自驾营地')).getByText('通过'))
  // The row has a button with the same text, so the search is limited to the dialog.
  await user.click(within(await screen.findByRole('dialog')).getByText('通过'))
  await screen.findByText('已通过审核')

  await user.click(await (await rowOf('蓝湾自驾营地')).findByText('比例'))
  const rate = await screen.findByLabelText('佣金比例(%)')
  // The selection covers the first four characters of the field, so the new rate replaces them
  // instead of being added to them.
  await user.type(rate, '7.25', { initialSelectionStart: 0, initialSelectionEnd: 4 })
  await user.click(screen.getByText('保存'))
  await screen.findByText('佣金比例已更新')
  await screen.findByText('7.25%')

  await user.click((await rowOf('蓝湾自驾营地')).getByText('明细'))
  await screen.findByText('暂无佣金明细')
})

it('rejects a distributor', async () => {
  const { user } = await openClient(PATH, { as: 'manager', now: '2027-03-09 09:00' })
  await user.click((await rowOf('蓝湾自驾营地')).getByText('拒绝'))
  await user.click(within(await screen.findByRole('dialog')).getByText('拒绝'))
  // The row is looked up again on each attempt, because an element found before the list reloads
  // may no longer be on the page.
  await waitFor(async () => (await rowOf('蓝湾自驾营地')).getByText('已拒绝'))
})

it('settles a commission only once when the response is lost', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager', now: '2027-03-09 09:00' })
  const row = await rowOf('渔火民宿联盟')
  // The first amount in the row is what was earned, the second what is still due.
  const [earned, due] = row.getAllByText(/^¥/).map(({ textContent }) => yuanIn(textContent))
  expect(due).toBeGreaterThan(0)
  const dueOfAll = yuanIn((await screen.findByText(/^待结算 ¥\d/)).textContent)

  network.intercept('/api/v1/ec/distribution/1002/settle', loseReply)
  await user.click(row.getByText('结算'))
  const question = within(await screen.findByRole('dialog'))
  const payments = () => network.calls.filter((call) => call.endsWith('/settle'))
  // An impatient Enter must not confirm the dialog.
  await new Promise((resolve) => setTimeout(resolve, UNSEEN_MS + 100))
  // The wait above is longer than UNSEEN_MS, so a delay of that length cannot be what holds back
  // this key press.
  await user.keyboard('{Enter}')
  await waitAfterScan()
  expect(payments()).toEqual([])
  await user.click(question.getByText('结算'))
  await screen.findByText('结算成功')
  await waitFor(() => {
    // The total over all distributors must drop by exactly the settled amount. It is compared as a
    // rounded value because subtracting fractions of a yuan is not exact.
    expect(yuanIn(screen.getByText(/^待结算 ¥\d/).textContent)).toBeCloseTo(dueOfAll - due!)
  })
  const after = (await rowOf('渔火民宿联盟')).getAllByText(/^¥/).map(({ textContent }) => yuanIn(textContent))
  // Settling clears the amount due but leaves the earned amount as it was.
  expect(after).toEqual([earned, 0])
  expect(payments()).toHaveLength(1)
})

it('shows the current amount in the question after a colleague has settled the commission', async () => {
  const { user } = await openClient(PATH, { as: 'manager', now: '2027-03-09 09:00' })
  const row = await rowOf('渔火民宿联盟')
  // Settling through the API leaves the loaded list out of date. The question can name ¥0.00 only
  // if the amount is read anew after the click.
  await ecDistributionApi.settle(1002)
  await user.click(row.getByText('结算'))
  await screen.findByText('确定为「渔火民宿联盟」结算佣金 ¥0.00 吗？')
})

it('does not report a failed settlement as done when the distributor was renamed', async () => {
  const { user, network, service } = await openClient(PATH, { as: 'manager', now: '2027-03-09 09:00' })
  const row = await rowOf('渔火民宿联盟')
  // The record now differs from the loaded row for a reason that has nothing to do with money. The
  // page must not take this difference as a sign that the settlement went through.
  distributors(service.world.tenant(1)).change(1002, { name: '渔火客栈联盟' })
  network.disconnect('/api/v1/ec/distribution/1002/settle')
  await user.click(row.getByText('结算'))
  await user.click(within(await screen.findByRole('dialog')).getByText('结算'))
  await screen.findByText(/目前没有查到刚才的操作/)
  expect(screen.queryByText('结算成功')).toBeNull()
})
