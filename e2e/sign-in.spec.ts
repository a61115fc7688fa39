/*
 * Covers how pages are reached and left in the built client: the way through the login, the
 * question before a deletion, and a script that fails to load.
 */
import { expect, signInAs, test } from './demo'

test('the requested page opens after signing in, and again after a reload', async ({ page }) => {
  await page.goto('/admin/ticket/type')
  await expect(page).toHaveURL('/login?redirect=/admin/ticket/type')
  await page.getByRole('button', { name: /^manager/ }).click()
  await expect(page).toHaveURL('/admin/ticket/type')
  await expect(page).toHaveTitle('票型设置 · 智慧景区票务系统')
  await page.reload()
  await expect(page).toHaveURL('/admin/ticket/type')
})

// Needs the built client, because only its files can load in an order in which the dialog is missing.
test('a console asks before it deletes a record', async ({ page }) => {
  await signInAs(page, 'manager')
  await page.goto('/admin/ticket/schedule')
  await page.getByRole('button', { name: '删除' }).first().click()
  await page.getByRole('dialog', { name: '删除确认' }).getByRole('button', { name: '取消' }).click()
  await expect(page.getByText('删除确认')).toBeHidden()
})

test('a page whose script can’t be loaded offers to load again', async ({ page }) => {
  // Starts on a page that doesn't need the login's script, so that its first request comes after
  // the block.
  await page.goto('/403')
  const unreachable = /\/assets\/Login-.*\.js/
  await page.route(unreachable, (route) => route.abort())
  await page.getByRole('button', { name: '回到我的工作台' }).waitFor()
  // Changes the address within the running client. A `goto` would load a new document instead.
  await page.evaluate(() => {
    history.pushState({}, '', '/login')
    dispatchEvent(new PopStateEvent('popstate', { state: {} }))
  })
  await expect(page.getByText('页面没有加载成功')).toBeVisible()
  // The block must be lifted first, or loading again would fail in the same way.
  await page.unroute(unreachable)
  await page.getByRole('button', { name: '重新加载' }).click()
  await expect(page.getByText('忘记密码')).toBeVisible()
})
