/*
 * Follows a visitor's money from a top-up through a ticket purchase, and compares it with the
 * office's sales figure and ledger. The top-up goes to the member's balance, and the purchase uses
 * that balance up and takes the rest from the payment provider. The sales figure is read before,
 * between and after the two.
 */
import type { Page } from '@playwright/test'
import { expect, goToPay, payAtCashier, payOnProviderPage, signInAs, signInBySms, test } from './demo'

const PHONE = '13812345679'
/**
 * Has to be less than a ticket's price, so that the purchase needs both the balance and the
 * provider.
 */
const TOP_UP = 50
const ID_NUMBER = '110105198806120036'

/**
 * Keeps digits and dots, so "¥1,250.50" becomes 1250.5. A missing text gives NaN, which fails the
 * comparisons below.
 */
const yuanIn = (text: string | null | undefined) => Number(text?.replace(/[^\d.]/g, ''))

async function salesToday(office: Page): Promise<number> {
  await office.goto('/admin/dashboard')
  const figure = office.locator('.figures > div', { hasText: '今日销售额' }).locator('.value')
  // Waits for a digit, so that the figure isn't read before it has loaded.
  await expect(figure).toHaveText(/¥\d/)
  return yuanIn(await figure.textContent())
}

test('a visitor’s top-up and payment appear in the office’s figures and ledger', async ({ browser }) => {
  const office = await (await browser.newContext()).newPage()
  await signInAs(office, 'manager')
  const before = await salesToday(office)

  const page = await (
    await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })
  ).newPage()
  await page.goto('/ec/h5/member-card')
  await page.getByRole('button', { name: '去登录' }).click()
  await signInBySms(page, PHONE)
  const card = page.getByRole('region', { name: '会员卡' })
  await expect(card.getByText('0.00', { exact: true })).toBeVisible()

  await page.getByRole('button', { name: '充值', exact: true }).click()
  await page.getByRole('button', { name: `¥${TOP_UP}`, exact: true }).click()
  await page.getByRole('button', { name: '确认充值' }).click()
  await payOnProviderPage(page)
  await expect(card.getByText('50.00', { exact: true })).toBeVisible()
  // A top-up isn't a sale yet, so the figure must not move.
  expect(await salesToday(office)).toBe(before)

  await page.goto('/ec/h5/ticket')
  await page
    .getByRole('button', { name: /立即预约/ })
    .first()
    .click()
  await page.getByLabel('姓名').fill('李安娜')
  await page.getByLabel('证件号').fill(ID_NUMBER)
  await goToPay(page)
  const price = yuanIn(await page.locator('.due strong').textContent())
  expect(price).toBeGreaterThan(TOP_UP)
  // With a price of ¥120, for example, ¥70.00 would remain.
  await expect(page.getByText(`还差¥${(price - TOP_UP).toFixed(2)}`)).toBeVisible()
  await payAtCashier(page)
  const orderNo = page.url().split('/').pop()!

  // The whole price counts as a sale, including the part paid from the balance. The tolerance
  // allows for rounding in the floating-point sum.
  expect(await salesToday(office)).toBeCloseTo(before + price, 2)
  await office.goto('/ec/admin/member-account')
  await office.getByPlaceholder('姓名 / 手机号').fill(PHONE)
  await office.keyboard.press('Enter')
  const row = office.getByRole('row', { name: /正常/ })
  await expect(row).toHaveCount(1)
  await row.click()
  const entries = office.getByRole('row', { name: /BALANCE/ })
  await expect(entries).toHaveCount(2)
  // The newest entry comes first: the payment, then the top-up.
  await expect(entries.first()).toContainText(orderNo)
  await expect(entries.first()).toContainText('支出¥50.00')
  await expect(entries.last()).toContainText('收入¥50.00')

  await page.goto('/ec/h5/member-card')
  await expect(page.getByText('-¥50.00')).toBeVisible()
  await expect(card.getByText('0.00', { exact: true })).toBeVisible()
})
