import type { Page } from '@playwright/test'

/** Signs a demo account in on a login page, with one click on its card. */
export async function signInAs(page: Page, username: string, at = '/login'): Promise<void> {
  await page.goto(at)
  await page.getByRole('button', { name: new RegExp(`^${username}`) }).click()
  await page.waitForURL((url) => !url.pathname.startsWith('/login'))
}
