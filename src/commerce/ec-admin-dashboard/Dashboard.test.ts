/*
 * Checks which period the dashboard asks for and what its figures show when a refresh fails or a
 * value is missing. Figures are read from the page by their label and compared with the recorded
 * or replaced responses.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor } from '#testing'

const REVENUE = '/api/v1/ec/ticket/report/revenue-compare'
const FUNNEL = 'GET /api/v1/ec/ticket/report/conversion-funnel'

const valueOf = (label: string) =>
  screen.getByText(label, { selector: 'dt' }).parentElement!.querySelector('.value')!.textContent

it('loads the last week, and keeps its figures when a refresh fails', async () => {
  const { user, network } = await openClient('/ec/admin/dashboard', {
    as: 'manager',
    now: '2027-03-05 14:30',
  })
  await screen.findByText('二销支付')
  // The week counts both ends: 27 and 28 February and 1 to 5 March make seven days.
  expect(network.calls).toContain(`GET ${REVENUE}?from=2027-02-27&to=2027-03-05`)
  const total = valueOf('总收入')
  // Without this check, comparing the total before and after the failure could pass on an empty
  // figure.
  expect(total).not.toBe('¥0.00')

  network.disconnect(REVENUE)
  const funnels = () => network.calls.filter((call) => call === FUNNEL).length
  const before = funnels()
  await user.click(screen.getByText('刷新'))
  await screen.findByText('没有更新成功，以下仍是 2027-02-27 至 2027-03-05 的数据')
  // The unchanged count shows that the funnel is not requested again when the revenue request
  // fails.
  expect([valueOf('总收入'), funnels()]).toEqual([total, before])
})

it('shows "—" when the service sends no conversion rate', async () => {
  await openClient('/ec/admin/dashboard', {
    as: 'manager',
    prepare: ({ network }) => {
      // The summary holds nothing but the ticket amount, so the rate is missing, not zero.
      network.intercept(REVENUE, async () =>
        Response.json({ code: 0, data: { summary: { ticketAmountYuan: '12.5' } } }),
      )
    },
  })
  await waitFor(() => expect(valueOf('门票收入')).toBe('¥12.50'))
  expect(valueOf('二销转化率')).toBe('—')
})
