import { spawn } from 'node:child_process'
import { test as base, expect, type Page } from '@playwright/test'

export { expect }

/** What the service of the running road has printed, SMS codes among it. */
let printed = ''

/** Every road has a service of its own, so that none meets what another one left behind. */
export const test = base.extend<{ client: string }>({
  /** The folder of the built client. */
  client: ['dist', { option: true }],
  baseURL: async ({ browser, client }, use) => {
    printed = ''
    const server = spawn(
      process.execPath,
      ['node_modules/vite/bin/vite.js', 'preview', '--bypass-lock', '--port', '0', '--outDir', client],
      {
        // Nobody else buys while a road counts.
        env: { ...process.env, FORCE_COLOR: undefined, NO_COLOR: '1', ALONE: '1' },
      },
    )
    server.stderr.pipe(process.stderr)
    const address = await new Promise<string>((resolve, reject) => {
      server.on('exit', (code) => reject(new Error(`The service ended with ${code}:\n${printed}`)))
      server.stdout.on('data', (text) => {
        printed += text
        const found = printed.match(/http:\/\/localhost:\d+/)
        if (found) resolve(found[0])
      })
    })
    await use(address)
    // A page that still calls the service would fail the next road.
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

/** From a ticket's page, whose button waits until the ticket has come. */
export const goToPay = (page: Page) => page.locator('button[aria-busy=false]', { hasText: '去支付' }).click()

/** Confirms at the visitor's cashier, and pays what the payment side's page asks for. */
export async function payAtCashier(page: Page): Promise<void> {
  // A press at once would still be meant for 去支付, at the same place: a visitor looks, and presses again.
  await expect(async () => {
    await page.waitForTimeout(1500)
    if (!(await payButton(page).isVisible())) {
      await page.getByRole('button', { name: '确认支付' }).click({ timeout: 2000 })
    }
    await expect(payButton(page)).toBeVisible({ timeout: 5000 })
  }).toPass()
  await payThere(page)
  await expect(page).toHaveURL(/\/ec\/h5\/order\//)
}

/** On the payment side's page, which takes the client's place. */
const payButton = (page: Page) => page.getByRole('button', { name: '支付', exact: true })

export const payThere = (page: Page) => payButton(page).click()
