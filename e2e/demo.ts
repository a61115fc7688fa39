import { readFileSync } from 'node:fs'
import { expect, type Page } from '@playwright/test'
import { serverLog } from '../playwright.config'

/*
 * All roads share one service and one day. A person may buy only so many tickets a day, so each road has ID
 * numbers and phones of its own.
 */

/** Signs a demo account in on a login page, with one click on its card. */
export async function signInAs(page: Page, username: string, at = '/login'): Promise<void> {
  await page.goto(at)
  await page.getByRole('button', { name: new RegExp(`^${username}`) }).click()
  await page.waitForURL((url) => !url.pathname.startsWith('/login'))
}

/** Signs a visitor in on the login page that is open, with the code that the server prints. */
export async function signInBySms(page: Page, phone: string): Promise<void> {
  const codeSent = () => readFileSync(serverLog, 'utf8').match(`→ ${phone}：.*验证码 (\\d{6})`)?.[1]
  await expect(page.getByText('忘记密码')).toBeVisible()
  await page.getByRole('textbox', { name: '手机号' }).fill(phone)
  await page.getByRole('button', { name: '获取验证码' }).click()
  await expect.poll(codeSent).toBeDefined()
  await page.getByRole('textbox', { name: '短信验证码' }).fill(codeSent()!)
  await page.keyboard.press('Enter')
}

/** Confirms at the visitor's cashier, and pays what the payment side's page asks for. */
export async function payAtCashier(page: Page): Promise<void> {
  const cashier = page.locator('iframe')
  // A press at once would still be meant for 去支付, at the same place: a visitor looks, and presses again.
  await expect(async () => {
    await page.waitForTimeout(1500)
    if (!(await cashier.isVisible())) {
      await page.getByRole('button', { name: '确认支付' }).click({ timeout: 2000 })
    }
    await expect(cashier).toBeVisible({ timeout: 5000 })
  }).toPass()
  await payThere(page)
  await expect(page).toHaveURL(/\/ec\/h5\/order\//)
}

export const payThere = (page: Page) =>
  page.frameLocator('iframe').getByRole('button', { name: '支付', exact: true }).click()
