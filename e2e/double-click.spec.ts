/*
 * Checks that input which comes too soon after a change of the page has no effect. Keys and clicks
 * go through the browser's debugging protocol with chosen time stamps, so a slow machine doesn't
 * turn a quick second press into a slow one. One test covers Enter in a dialog, one covers double
 * clicks on a table, and one covers repeated clicks during slow requests.
 */
import type { Page } from '@playwright/test'
import { expect, signInAs, test } from './demo'
import { doubleClick, timedClicksOn } from './clicks'

/**
 * Returns a function that sends Enter to the focused element. Each Enter has a time stamp `atS` seconds after the start,
 * however slow the machine is.
 */
async function timedEnter(page: Page): Promise<(atS: number) => Promise<void>> {
  // Playwright's own keyboard methods take no time stamp, but the protocol does. It counts in
  // seconds, hence the division by 1000.
  const browser = await page.context().newCDPSession(page)
  const start = Date.now() / 1000
  const enter = { key: 'Enter', code: 'Enter', windowsVirtualKeyCode: 13 }
  return async (atS) => {
    const timestamp = start + atS
    await browser.send('Input.dispatchKeyEvent', { ...enter, type: 'keyDown', text: '\r', timestamp })
    await browser.send('Input.dispatchKeyEvent', { ...enter, type: 'keyUp', timestamp })
  }
}

test('a quick second Enter doesn’t confirm a dialog, but a later one does', async ({ page }) => {
  await signInAs(page, 'manager')
  await page.locator('[aria-haspopup=menu]').last().focus()
  const pressEnter = await timedEnter(page)
  await pressEnter(0)
  await page.getByRole('menuitem', { name: '退出登录' }).focus()
  await pressEnter(2)
  const question = page.getByRole('dialog', { name: /退出/ })
  await expect(question).toBeVisible()
  // This is 0.4 s after the Enter at 2 that opened the dialog, so it must not confirm. The one at
  // 4 comes 2 s after the opening and must.
  await pressEnter(2.4)
  await expect(question.getByRole('button').last()).toBeFocused()
  await pressEnter(4)
  await expect(page).toHaveURL(/login/)
})

// Needs a browser, because only there an element can appear at the position of another one.
test('a double click deletes only one entrance, and starts a plan without pausing it', async ({ page }) => {
  await signInAs(page, 'manager')
  await page.goto('/admin/scenic/profile')
  await page.getByRole('button', { name: '编辑' }).first().click()
  await page.getByRole('tab', { name: /出入口台账/ }).click()
  const gates = page.getByRole('tabpanel', { name: /出入口台账/ }).locator('tbody tr')
  await gates.first().waitFor()
  const names = await gates.locator('td:nth-child(2)').allInnerTexts()
  // The second click waits until the first row is gone, when another row's button can be at the
  // same position. Its time stamp is still 0.2 s after the first.
  await doubleClick(gates.first().getByRole('button', { name: '删除' }), () =>
    expect(gates.filter({ hasText: names[0] })).toHaveCount(0),
  )
  await expect(gates).toHaveCount(names.length - 1)

  await page.goto('/admin/ticket/stock?tab=release')
  const plan = page.locator('tbody tr').filter({ hasText: '草稿' }).first()
  // `plan` looks for a draft and no longer matches this row once the plan has started, so the row
  // is found by its number from then on.
  const number = await plan.locator('td').first().innerText()
  const effective = page.locator('tbody tr').filter({ hasText: number })
  await doubleClick(plan.getByRole('button', { name: '生效' }), () =>
    expect(effective.getByRole('button', { name: '暂停' })).toBeVisible(),
  )
  await page.reload()
  await expect(effective).toContainText('生效中')
})

test('repeated clicks delete only one entrance while the service is slow', async ({ page }) => {
  await signInAs(page, 'manager')
  await page.goto('/admin/scenic/profile')
  await page.getByRole('button', { name: '编辑' }).first().click()
  await page.getByRole('tab', { name: /出入口台账/ }).click()
  // With 900 ms of delay and a click every 250 ms, about three more clicks arrive before the first
  // answer.
  await page.route('**/api/v1/scenic/**', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 900))
    await route.continue()
  })
  const deleted: string[] = []
  page.on('request', (request) => request.method() === 'DELETE' && deleted.push(request.url()))
  const gates = page.getByRole('tabpanel', { name: /出入口台账/ }).locator('tbody tr')
  const click = await timedClicksOn(gates.first().getByRole('button', { name: '删除' }))
  // The time stamps run from 0 to 2.75 s, and the real pause keeps the clock in step with them.
  for (let i = 0; i < 12; i++) {
    await click(i / 4)
    await page.waitForTimeout(250)
  }
  expect(deleted).toHaveLength(1)
})
