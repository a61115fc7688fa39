/*
 * Feeds the dashboard of a merchant one reply after another and reads the cards back from the
 * page, to show that figures are replaced as a whole and survive a failed refresh.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor } from '#testing'

const STAT = '/api/v1/ec/merchant/me/stat'

/**
 * Builds a new `Response` for each request, because a body can be read only once.
 */
const reply = (data: object) => () =>
  Promise.resolve(Response.json({ code: 0, message: 'ok', data, traceId: 't' }))
/**
 * Maps the label of each card to its value and hint, in that order.
 */
const cards = () =>
  Object.fromEntries(
    [...document.querySelectorAll('dt')].map((label) => [
      label.textContent,
      [...label.parentElement!.querySelectorAll('dd')].map((line) => line.textContent),
    ]),
  )

it('shows only the figures of the last reply, and keeps them when the next one fails', async () => {
  const { user, network } = await openClient('/ec/merchant/dashboard', {
    as: 'merchant01',
    prepare: ({ network }) => {
      network.intercept(
        STAT,
        reply({ merchantName: '阿婆海味铺', salesAmount: '12.5', orderCount: 12345, pendingShipCount: 3 }),
      )
    },
  })
  await screen.findByText('阿婆海味铺 实时经营数据')
  expect(cards()).toMatchObject({
    累计销售额: ['¥12.50', '今日 ¥0.00'],
    累计订单: ['12,345', '今日 —'],
    在售商品: ['—', '待发货 3'],
    待发货订单: ['3', '待使用 —'],
  })

  network.intercept(STAT, reply({ shopName: '码头分店', refundCount: 1 }))
  await user.click(screen.getByText('刷新'))
  await screen.findByText('码头分店 实时经营数据')
  // The second reply has no sales or orders. The cards must fall back to their defaults, not keep
  // 12.50 and 12,345.
  expect(cards()).toMatchObject({ 累计销售额: ['¥0.00', '今日 ¥0.00'], 累计订单: ['—', '今日 —'] })

  network.disconnect(STAT)
  await user.click(screen.getByText('刷新'))
  await waitFor(() => screen.getByText(/无法连接到服务/))
  expect(cards()).toMatchObject({ 退款中: ['1', '已退款 —'] })
})
