/*
 * Feeds the sales report two copies of an extreme record and measures the result. On the screen
 * the long remark must not stretch its row, and its full text must stay available as a title. The
 * receipt is then copied from the preview into a page as narrow as the paper roll, where nothing
 * may stick out.
 */
import { expect, signInAs, test } from './demo'

const TICKET = {
  ticketTypeName: '景区 + 栈道两日联票',
  orderNo: 'W27030190058',
  ticketNo: 'TKW27030190058-2',
  priceCent: 1234567,
  qty: 1,
  dealTime: '2027-03-01 16:04:26',
  certNoMask: '330106********5749',
  remark: '请在东门接待，行动不便，需要轮椅。'.repeat(12),
}
/** Printable width of a 58 mm roll, in pixels. */
const ROLL_WIDTH = 189

// Needs a browser, because only there texts have a size.
test('a long remark doesn’t stretch its row, and a receipt fits on its roll', async ({ page }) => {
  await page.route('**/api/v1/report/sale-detail?*', (route) =>
    route.fulfill({ json: { code: 0, data: { rows: [TICKET, TICKET], total: 2 } } }),
  )
  await signInAs(page, 'manager')
  await page.goto('/admin/report')
  await page.getByText('售票明细', { exact: true }).click()
  const row = page.getByRole('row', { name: TICKET.ticketNo }).first()
  await expect(row).toBeVisible()
  expect((await row.boundingBox())!.height).toBeLessThan(100)
  await expect(row.getByTitle(TICKET.remark)).toBeAttached()

  await page.getByRole('button', { name: '打印 / 预览' }).click()
  await page.getByText('58mm 小票').click()
  const preview = page.frameLocator('iframe[title="报表预览"]')
  // The service's answer is replaced by two rows, so the preview is complete when the label is
  // there twice.
  await expect(preview.getByText('游客证件号')).toHaveCount(2)
  const roll = await page.context().newPage()
  await roll.emulateMedia({ media: 'print' })
  // At 96 pixels to the inch, 189 pixels are 50 mm. If any content were wider, `scrollWidth` would
  // exceed this value.
  await roll.setViewportSize({ width: ROLL_WIDTH, height: 800 })
  await roll.setContent(await preview.locator('html').evaluate((html) => html.outerHTML))
  expect(await roll.evaluate(() => document.documentElement.scrollWidth)).toBe(ROLL_WIDTH)
  const price = roll.getByText('¥12345.67').first()
  // 1234567 cents appear as ¥12345.67. A height under 30 pixels means that the price hasn't been
  // broken into two lines.
  expect((await price.boundingBox())!.height).toBeLessThan(30)
})
