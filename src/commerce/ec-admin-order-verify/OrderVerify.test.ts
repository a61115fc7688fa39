/*
 * Tests the choice of the light for a verification result, and then the page that verifies orders
 * by hand. The page tests share `verifyIn`, which confirms the verification of a virtual product's
 * order. Two of them lose the response, so the page has to find out from the order itself whether
 * it was verified.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import type { EcVerifyResult } from '@/core/records/ec/orders'
import { lightOf } from './verifyLight'

// A given colour decides before `valid` does, and is matched as part of a word in any case:
// "warning" contains "warn" and gives amber. Without a colour, `valid` decides, and a missing
// `valid` counts as a refusal.
it.each<[EcVerifyResult, string]>([
  [{ valid: false, lightColor: 'YELLOW' }, 'amber'],
  [{ valid: false, lightColor: 'warning' }, 'amber'],
  [{ valid: false, lightColor: 'danger' }, 'red'],
  [{ valid: true, lightColor: 'Green' }, 'green'],
  [{ valid: true }, 'green'],
  [{ valid: false }, 'red'],
  [{}, 'red'],
])('shows for the result %j the light %s', (result, light) => {
  expect(lightOf(result)).toBe(light)
})

const open = () => openClient('/ec/admin/order/verify', { as: 'manager', now: '2027-03-10 15:00' })

/** The row of a virtual product: it is not used yet, and no gate can verify it. */
const virtualOrderRow = async () => (await screen.findAllByText('虚拟'))[0]!.closest('tr')!

async function verifyIn(user: Awaited<ReturnType<typeof open>>['user']): Promise<string> {
  const row = await virtualOrderRow()
  // The number is read before the click, because the order leaves the list once it is verified.
  const orderNo = /EC\d+/.exec(row.textContent!)![0]
  await user.click(within(row).getByRole('button', { name: '核销' }))
  await screen.findByText(`确定核销订单「${orderNo}」吗？核销后订单将置为已核销。`)
  await user.click(screen.getByRole('button', { name: '确认核销' }))
  return orderNo
}

it('shows the result until it is closed, and removes the order from the list', async () => {
  const { user } = await open()
  const orderNo = await verifyIn(user)
  const result = within(await screen.findByRole('dialog', { name: '核销结果' }))
  result.getByText('指示灯：green')
  // The list drops the order while the result is still open, and the result closes only on the
  // click below.
  await waitFor(() => expect(screen.queryByText(orderNo)).toBeNull())
  await user.click(result.getByText('知道了'))
})

it('finds the order verified after a lost response, and verifies it only once', async () => {
  const { user, network } = await open()
  await virtualOrderRow()
  network.intercept('/api/v1/ec/order/EC', async (pass) => {
    // The last recorded call is the one being handled. Only the POST loses its response, so the
    // GET that reads the order afterwards gets through.
    return network.calls.at(-1)!.startsWith('POST') ? loseReply(pass) : pass()
  })
  await verifyIn(user)
  await screen.findByText('订单已核销')
  expect(network.calls.filter((call) => call.endsWith('/verify'))).toHaveLength(1)
})

// In the first case the order's own status stays 0 and only one detail changes. In the second
// there are no details, so only `verifyStatus` can tell.
it.each([
  ['one of several items', { verifyStatus: 0, details: [{ detailId: 1, verified: true }, { detailId: 2 }] }],
  ['an order without details', { verifyStatus: 1, details: [] }],
])('recognises after a lost response that %s was verified', async (_, verifiedOrder) => {
  const { user, network } = await open()
  await virtualOrderRow()
  let data: object = { verifyStatus: 0, details: [{ detailId: 1 }, { detailId: 2 }] }
  network.intercept('/api/v1/ec/order/EC', async () => {
    if (!network.calls.at(-1)!.startsWith('POST')) return Response.json({ code: 0, data })
    // The POST changes what later reads return and then fails, as if the service had acted and its
    // response were lost.
    data = verifiedOrder
    throw new TypeError('lost on the way back')
  })
  await verifyIn(user)
  await screen.findByText('订单已核销')
})
