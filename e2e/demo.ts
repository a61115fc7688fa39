import { spawn } from 'node:child_process'
import { test as base, expect, type Page } from '@playwright/test'

export { expect }

/** Output of the running test's service, which contains the SMS codes. */
let printed = ''

/** Each test has its own service, so that no test finds the changes of another. */
export const test = base.extend<{ client: string }>({
  /** The folder of the built client. */
  client: ['dist', { option: true }],
  baseURL: async ({ browser, client }, use) => {
    printed = ''
    const server = spawn(
      process.execPath,
      ['node_modules/vite/bin/vite.js', 'preview', '--bypass-lock', '--port', '0', '--outDir', client],
      {
        // No simulated visitors: they would change the figures that a test counts.
        env: { ...process.env, FORCE_COLOR: undefined, NO_COLOR: '1', ALONE: '1' },
      },
    )
    server.stderr.pipe(process.stderr)
    const address = await new Promise<string>((resolve, reject) => {
      server.on('exit', (code) => reject(new Error(`The service ended with ${code}:\n${printed}`)))
      server.stdout.on('data', (text) => {
        printed += text
        const match = printed.match(/http:\/\/localhost:\d+/)
        if (match) resolve(match[0])
      })
    })
    await use(address)
    // A page that still calls the service would make the next test fail.
    const contexts = browser.contexts()
    const pages = contexts.flatMap((context) => context.pages())
    await Promise.all(pages.map((page) => page.unrouteAll({ behavior: 'ignoreErrors' })))
    await Promise.all(contexts.map((context) => context.close()))
    server.kill()
  },
})

/** Signs a demo account in on a login page, with one click on its card. */
export async function signInAs(page: Page, username: string, at = '/login'): Promise<void> {
  await page.goto(at)
  await page.getByRole('button', { name: new RegExp(`^${username}`) }).click()
  await page.waitForURL((url) => !url.pathname.startsWith('/login'))
}

/** Signs a visitor in on the login page that is open, with the code that the server prints. */
export async function signInBySms(page: Page, phone: string): Promise<void> {
  const codeSent = () => printed.match(`→ ${phone}：.*验证码 (\\d{6})`)?.[1]
  await expect(page.getByText('忘记密码')).toBeVisible()
  await page.getByRole('textbox', { name: '手机号' }).fill(phone)
  await page.getByRole('button', { name: '获取验证码' }).click()
  await expect.poll(codeSent).toBeDefined()
  await page.getByRole('textbox', { name: '短信验证码' }).fill(codeSent()!)
  await page.keyboard.press('Enter')
}

/** Clicks "去支付" on a ticket's page, as soon as the ticket has loaded. */
export const goToPay = (page: Page) => page.locator('button[aria-busy=false]', { hasText: '去支付' }).click()

/** Confirms the order on the visitor's payment page, and pays on the provider's page. */
export async function payAtCashier(page: Page): Promise<void> {
  // An immediate click is ignored, because "去支付" was at the same position. So this waits first, and clicks again if
  // needed.
  await expect(async () => {
    await page.waitForTimeout(1500)
    if (!(await payButton(page).isVisible())) {
      await page.getByRole('button', { name: '确认支付' }).click({ timeout: 2000 })
    }
    await expect(payButton(page)).toBeVisible({ timeout: 5000 })
  }).toPass()
  await payOnProviderPage(page)
  await expect(page).toHaveURL(/\/ec\/h5\/order\//)
}

/** The button on the payment provider's page, which replaces the client. */
const payButton = (page: Page) => page.getByRole('button', { name: '支付', exact: true })

export const payOnProviderPage = (page: Page) => payButton(page).click()
