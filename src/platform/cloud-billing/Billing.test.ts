/*
 * Drives the billing page through a test client signed in as admin, and reads the results from the
 * rendered table and figure cards. The first test replaces the service's reply before the page
 * opens, so that its total differs from the sum of its rows. The other two cut the connection,
 * once after statements have been shown and once before the first load, because the page has to
 * treat outdated data and no data differently.
 */
import { expect, it } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'

/**
 * Paid and invoiced statement that the second row copies and overrides. The tenant number is text
 * here but a number in the copy, so the page has to cope with both.
 */
const statement = {
  billingNo: 'JS1',
  tenantId: '3',
  periodStart: '2027-01-01',
  periodEnd: '2027-12-31',
  amountCent: 10_000,
  amountYuan: '100.00',
  payChannel: 'wx',
  status: 1,
  invoiceStatus: 1,
  createTime: '2027-01-01 09:00:00',
}

const cells = (row: HTMLElement) => [...row.children].map(({ textContent }) => textContent?.trim())

it('shows the total of the service beside the sum of the rows, and unknown tenants and channels unchanged', async () => {
  await openClient('/cloud/billing', {
    as: 'admin',
    prepare: ({ network }) => {
      network.intercept('/api/v1/billing/settleStatement', async () =>
        Response.json({
          code: 0,
          data: {
            items: [
              statement,
              {
                ...statement,
                billingNo: 'JS2',
                tenantId: 77,
                amountCent: 20_000,
                amountYuan: '200.00',
                payChannel: 'gold',
                status: 2,
                invoiceStatus: 0,
              },
            ],
            totalCent: 50_000,
          },
        }),
      )
    },
  })
  const first = (await screen.findByText('JS1')).closest('tr')!
  // The tenant's name may be filled in later than the row itself, hence the wait.
  await waitFor(() => expect(cells(first)[1]).toBe('临澜古城'))
  const second = screen.getByText('JS2').closest('tr')!
  expect(cells(second).slice(1, 7)).toEqual([
    '77',
    '2027-01-01 ~ 2027-12-31',
    '¥200.00',
    'gold',
    '待支付',
    '未开票',
  ])
  const card = (label: string) => within(screen.getByText(label, { selector: 'dt' }).parentElement!)
  // 50,000 cents come from `totalCent`, while the two rows add up to 30,000, which is what the
  // table footer shows.
  card('账单合计').getByText('¥500.00')
  card('已支付').getByText('¥100.00')
  card('待支付').getByText('¥200.00')
  card('已开票').getByText('1')
  within(document.querySelector<HTMLElement>('tfoot')!).getByText('¥300.00')
})

it('loads the statements of a selected tenant, and warns when the shown ones are outdated', async () => {
  const { user, network } = await openClient('/cloud/billing', { as: 'admin' })
  await screen.findByText('共 15 张结算单')
  await user.click(screen.getByLabelText('租户', { selector: 'input' }))
  await user.click(await screen.findByText('临澜古城', { selector: '.el-select-dropdown__item span' }))
  await screen.findByText('共 1 张结算单')

  // Cut off only now, so that the page already holds a reply it can keep showing.
  network.disconnect('/api/v1/billing/settleStatement')
  await user.click(screen.getByLabelText('租户', { selector: 'input' }))
  await user.click(await screen.findByText('白鹭洲水乡', { selector: '.el-select-dropdown__item span' }))
  await screen.findByText('没有更新成功，合计与明细仍是之前的数据')
})

it('shows no zeros when the statements could not be loaded', async () => {
  await openClient('/cloud/billing', {
    as: 'admin',
    prepare: ({ network }) => {
      network.disconnect('/api/v1/billing/settleStatement')
    },
  })
  await screen.findByText('重新加载')
  // The text of the whole card is compared, so a hint such as a count of 0 would fail the test
  // too.
  expect(screen.getByText('账单合计', { selector: 'dt' }).parentElement!.textContent).toBe('账单合计—')
})
