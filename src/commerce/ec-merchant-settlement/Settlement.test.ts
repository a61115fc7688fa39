/*
 * Checks the merchant's settlement page: requesting a withdrawal, showing the balance and masking
 * account numbers. The page tests share a fixed time, and most of them use `fillIn` to complete
 * the withdrawal form, then compare the summary cards before and after. Lost, refused or
 * incomplete replies must neither repeat a withdrawal nor show a wrong balance.
 */
import { expect, it, vi } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { ecMerchantApi } from '@/core/api/ec/merchants'
import { maskAccount } from './maskAccount'

const PATH = '/ec/merchant/settlement'
const WITHDRAW = '/api/v1/ec/merchant/withdraw'
const NOW = '2027-03-09 09:00'

const open = (options: Parameters<typeof openClient>[1] = {}) =>
  openClient(PATH, { as: 'merchant01', now: NOW, ...options })
type Client = Awaited<ReturnType<typeof open>>

/**
 * Reads the value that follows a label in the summary, waiting until the label is there.
 */
const card = async (label: string) =>
  (await screen.findByText(label, { selector: 'dt' })).nextElementSibling!.textContent

/**
 * Opens the form and fills it in without sending it, so that each test can set up the network
 * first.
 */
async function fillIn(user: Client['user'], amount: string): Promise<void> {
  await user.click(await screen.findByText('发起提现'))
  await user.clear(await screen.findByLabelText('提现金额'))
  await user.type(screen.getByLabelText('提现金额'), amount)
  await user.type(screen.getByLabelText('收款账号'), '6228480310012345678')
}

it('requests a withdrawal only once when the response is lost, and shows the amount as being withdrawn', async () => {
  const { user, network } = await open()
  await screen.findAllByText('已结算')
  const balance = async () => Number((await card('可提现余额'))!.replace('¥', ''))
  const before = await balance()
  await fillIn(user, '120.5')
  // The spy only records the arguments; the request is still made.
  const withdraw = vi.spyOn(ecMerchantApi, 'withdraw')
  network.intercept(WITHDRAW, loseReply)
  // The list of withdrawals passes unchanged, while the reply to the request itself is lost.
  network.intercept(`${WITHDRAW}/list`, (pass) => pass())
  await user.click(screen.getByText('提交申请'))
  await screen.findByText('提现申请已提交')
  // The page reports success although it got no reply, and it must not have sent a second request
  // to find out.
  expect(network.calls.filter((call) => call === `POST ${WITHDRAW}`)).toHaveLength(1)
  expect(withdraw).toHaveBeenCalledWith({ amount: 120.5, accountNo: '6228480310012345678' })
  await waitFor(async () => expect(await card('提现中')).toBe('¥120.50'))
  // Compared to two decimals, because subtracting amounts as floating-point numbers may leave a
  // tiny difference.
  expect(await balance()).toBeCloseTo(before - 120.5, 2)

  await user.click(screen.getByText('提现记录'))
  const row = within((await screen.findByText('¥120.50', { selector: 'td b' })).closest('tr')!)
  row.getByText('待审核')
  row.getByText('—（6228****5678）')
})

it('keeps the form when the service refuses the amount', async () => {
  const { user } = await open()
  await fillIn(user, '99999')
  await user.click(screen.getByText('提交申请'))
  await screen.findByText(/可提现余额不足/)
  expect(screen.getByLabelText<HTMLInputElement>('收款账号').value).toBe('6228480310012345678')
})

it('keeps the balance when a later summary has none', async () => {
  const { user, network } = await open()
  await screen.findAllByText('已结算')
  const before = await card('可提现余额')
  expect(before).not.toBe('¥0.00')
  // This reply has an amount being withdrawn but no balance.
  network.intercept('/api/v1/ec/merchant/settlement/summary', async () =>
    Response.json({ code: 0, data: { withdrawingAmount: 120.5 } }),
  )
  await fillIn(user, '120.5')
  await user.click(screen.getByText('提交申请'))
  // Once ¥120.50 is shown, the incomplete summary has arrived. Only then does comparing the
  // balance prove anything.
  await waitFor(async () => expect(await card('提现中')).toBe('¥120.50'))
  expect(await card('可提现余额')).toBe(before)
})

it('shows "—" instead of a balance that could not be loaded', async () => {
  const { user } = await open({
    prepare: ({ network }) => {
      // Gives the path of the settlement summary, which stays unreachable for the whole test.
      // Loading again therefore fails too.
      network.disconnect(`${WITHDRAW.replace('withdraw', 'settlement')}/summary`)
    },
  })
  await user.click(within((await screen.findAllByRole('alert'))[0]!).getByText('重新加载'))
  expect(screen.queryByText('可提现余额')).toBeNull()
  await user.click(screen.getByText('发起提现'))
  expect((await screen.findByText(/可提现余额：/)).textContent).toBe('可提现余额：—')
})

// The cases lie around the limits: 8 characters show one at each end, while 9 show four at each
// end and hide just the one in the middle.
it.each([
  [undefined, '—'],
  ['1234', '1234'],
  ['ABCDEFG', 'A****G'],
  ['12345678', '1****8'],
  ['123456789', '1234****6789'],
])('masks the account number %s as %s', (account, shown) => expect(maskAccount(account)).toBe(shown))
