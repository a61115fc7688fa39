/*
 * Tests the settlement page, which has a balance card, a list of settlements and a list of
 * withdrawals. One test filters both lists and follows a withdrawal from the form to the reduced
 * balance. The other loses the response to a withdrawal and counts the requests sent.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'

/** The balance on the top card, in cents. */
const balance = () => {
  const card = screen.getByText('可提现金额', { selector: 'dt' }).nextElementSibling!
  // Rounding removes the error of binary fractions: 1.1 * 100 gives 110.00000000000001, which
  // becomes 110.
  return Math.round(Number(card.textContent!.replace('¥', '')) * 100)
}

it("withdraws the park's own money, and filters the settlements by month", async () => {
  const { user } = await openClient('/ec/admin/merchant/settlement', {
    as: 'manager',
    now: '2027-03-09 09:00',
  })
  await screen.findByText('已冻结')
  await user.type(screen.getByLabelText('结算周期'), '2027-03')
  // Both lists have a button with this label. The first one belongs to the settlements, the second
  // to the withdrawals.
  await user.click(screen.getAllByText('查询')[0]!)
  await screen.findByText('2027-03', { selector: 'td *' })
  expect(screen.queryByText('2027-02')).toBeNull()

  // Waits until the card shows a real amount, since `before` is the base for the later comparison.
  await waitFor(() => expect(balance()).toBeGreaterThan(0))
  const before = balance()
  await user.click(screen.getByText('发起提现'))
  // Submitting without an amount only brings up the message, and the dialog stays open for the
  // next step.
  await user.click(await screen.findByText('提交申请'))
  await screen.findByText('请输入提现金额')
  await user.type(screen.getByLabelText('提现金额'), '12.3')
  await user.click(screen.getByText('提交申请'))
  const row = within((await screen.findByText('¥12.30')).closest('tr')!)
  row.getByText('待审核')
  // 12.30 yuan are 1230 cents. They leave the available balance while the withdrawal still awaits
  // its review.
  await waitFor(() => expect(balance()).toBe(before - 1230))

  await user.click(screen.getByLabelText('提现状态'))
  await user.click(await screen.findByRole('option', { name: '已打款' }))
  await user.click(screen.getAllByText('查询')[1]!)
  // The new withdrawal isn't paid out yet, so the filter for paid ones hides it.
  await waitFor(() => expect(screen.queryByText('¥12.30')).toBeNull())
})

it('requests a withdrawal only once when the response is lost and the records have only `amountYuan`', async () => {
  const { user, network } = await openClient('/ec/admin/merchant/settlement', { as: 'manager' })
  const path = '/api/v1/ec/merchant/withdraw'
  network.intercept(path, loseReply)
  network.intercept(`${path}/list`, async (pass) => {
    const reply = await (await pass()).json()
    // Without `amount`, the withdrawal can be recognised in the list only by `amountYuan`.
    for (const row of reply.data.list) delete row.amount
    return Response.json(reply)
  })
  await user.click(await screen.findByText('发起提现'))
  await user.type(await screen.findByLabelText('提现金额'), '12.3')
  await user.click(screen.getByText('提交申请'))
  await screen.findByText('提现申请已提交')
  expect(network.calls.filter((call) => call === `POST ${path}`)).toHaveLength(1)
})
