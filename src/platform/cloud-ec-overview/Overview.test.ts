/*
 * Opens the sales overview with a fixed reply, then cuts the connection and refreshes, to prove
 * that the old figures stay under a notice. One amount is sent as text and the other as a number,
 * and both must come out with two decimals.
 */
import { expect, it } from 'vitest'
import { openClient, screen } from '#testing'

const card = (label: string) => screen.getByText(label, { selector: 'dt' }).parentElement!.textContent

it('shows total sales and those of today, and a notice when they could not be updated', async () => {
  const { user, network } = await openClient('/cloud/ec/overview', {
    as: 'admin',
    prepare: ({ network }) => {
      network.intercept('/api/v1/ec/platform/overview', async () =>
        Response.json({ code: 0, data: { totalSalesAmount: '12345.6', todaySalesAmount: 78 } }),
      )
    },
  })
  await screen.findByText('¥12345.60')
  network.disconnect('/api/v1/ec/platform/overview')
  await user.click(screen.getByText('刷新'))
  await screen.findByText('没有更新成功，以下仍是之前的数据')
  expect(card('累计交易额')).toBe('累计交易额¥12345.60今日 ¥78.00')
})
