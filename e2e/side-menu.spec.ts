/*
 * Checks that folding the menu neither scrolls the current page's link out of view nor breaks the
 * keyboard's path through it.
 */
import { expect, signInAs, test } from './demo'

// Needs a browser, because only there Tab skips hidden elements and the menu scrolls.
test('the folded menu works by keyboard, and keeps the current page in view', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 720 })
  await signInAs(page, 'manager')
  await page.goto('/admin/profile')
  const menu = page.getByRole('navigation', { name: '主菜单' })
  await expect(menu.getByRole('link', { name: '账号与权限' })).toBeInViewport()
  await page.getByRole('button', { name: '收起' }).first().click()
  await expect(menu.getByRole('link', { name: '账号与权限' })).toBeInViewport()

  // Two Tabs lead from the group's button to its second link, so its links must be reachable
  // although the menu is folded.
  await menu.getByRole('button', { name: '售票管理' }).focus()
  await page.keyboard.press('Tab')
  await page.keyboard.press('Tab')
  await expect(menu.getByRole('link', { name: '库存配额' })).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL('/admin/ticket/stock')
})
