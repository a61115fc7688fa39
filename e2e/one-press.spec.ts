/*
 * Checks that hasty repeated input acts once. The first test sends Enter with time stamps of its
 * own, so that the gaps between presses don't depend on the speed of the machine. The others click
 * repeatedly at one place: first while the list changes under the pointer, then while the service
 * answers slowly.
 */
import type { Page } from '@playwright/test'
import { expect, signInAs, test } from './demo'
import { doubleClick, handOn } from './hand'

/** Enter on what has the focus, `at` seconds after the start, however long the machine takes. */
async function enterKeys(page: Page) {
  // The DevTools protocol accepts a time stamp for each key event, which Playwright's keyboard
  // doesn't offer. It counts in seconds, hence the division by 1000.
  const browser = await page.context().newCDPSession(page)
  const start = Date.now() / 1000
  const enter = { key: 'Enter', code: 'Enter', windowsVirtualKeyCode: 13 }
  return async (at: number) => {
    const timestamp = start + at
    // The carriage return in `text` makes this a key press that produces input, so that it
    // activates the focused element as a real Enter does.
    await browser.send('Input.dispatchKeyEvent', { ...enter, type: 'keyDown', text: '\r', timestamp })
    await browser.send('Input.dispatchKeyEvent', { ...enter, type: 'keyUp', timestamp })
  }
}

test('a second Enter answers no question that nobody has read, and a later one does', async ({ page }) => {
  await signInAs(page, 'manager')
  await page.locator('[aria-haspopup=menu]').last().focus()
  const enter = await enterKeys(page)
  await enter(0)
  await page.getByRole('menuitem', { name: '退出登录' }).focus()
  await enter(2)
  const question = page.getByRole('dialog', { name: /退出/ })
  await expect(question).toBeVisible()
  // Comes 0.4 seconds after the Enter that opened the question, too soon for anyone to have read
  // it. The button keeps its focus, so the question is still open. The press at 4 seconds, two
  // after the opening, does answer it.
  await enter(2.4)
  await expect(question.getByRole('button').last()).toBeFocused()
  await enter(4)
  await expect(page).toHaveURL(/login/)
})

// In a browser, because only there things have a place, and others take it.
test('a double click deletes one entrance and puts a plan into effect without pausing it', async ({
  page,
}) => {
  await signInAs(page, 'manager')
  await page.goto('/admin/scenic/profile')
  await page.getByRole('button', { name: '编辑' }).first().click()
  await page.getByRole('tab', { name: /出入口台账/ }).click()
  const gates = page.getByRole('tabpanel', { name: /出入口台账/ }).locator('tbody tr')
  await gates.first().waitFor()
  const names = await gates.locator('td:nth-child(2)').allInnerTexts()
  // Once the first row is gone, the next one moves up with a delete button of its own. The second
  // click may land there, so the count must drop by exactly one.
  await doubleClick(gates.first().getByRole('button', { name: '删除' }), () =>
    expect(gates.filter({ hasText: names[0] })).toHaveCount(0),
  )
  await expect(gates).toHaveCount(names.length - 1)

  await page.goto('/admin/ticket/stock?tab=release')
  const plan = page.locator('tbody tr').filter({ hasText: '草稿' }).first()
  const number = await plan.locator('td').first().innerText()
  // `plan` looks for "草稿" and stops matching as soon as the plan takes effect. The number from its
  // first cell still finds the row then.
  const effective = page.locator('tbody tr').filter({ hasText: number })
  await doubleClick(plan.getByRole('button', { name: '生效' }), () =>
    expect(effective.getByRole('button', { name: '暂停' })).toBeVisible(),
  )
  // Loading again shows the state that the service has kept, not just what the page displayed
  // after the click.
  await page.reload()
  await expect(effective).toContainText('生效中')
})

test('impatient clicks delete one entrance while the service takes its time', async ({ page }) => {
  await signInAs(page, 'manager')
  await page.goto('/admin/scenic/profile')
  await page.getByRole('button', { name: '编辑' }).first().click()
  await page.getByRole('tab', { name: /出入口台账/ }).click()
  // Set after the page has loaded its data. With 900 ms for each request and a click every 250 ms,
  // several clicks arrive before the first deletion has been answered.
  await page.route('**/api/v1/scenic/**', async (route) => {
    await new Promise((later) => setTimeout(later, 900))
    await route.continue()
  })
  const deleted: string[] = []
  // Counts the requests as they are sent, so a second deletion would show up even if the service
  // refused it.
  page.on('request', (request) => request.method() === 'DELETE' && deleted.push(request.url()))
  const gates = page.getByRole('tabpanel', { name: /出入口台账/ }).locator('tbody tr')
  const click = await handOn(gates.first().getByRole('button', { name: '删除' }))
  for (let i = 0; i < 12; i++) {
    await click(i / 4)
    await page.waitForTimeout(250)
  }
  expect(deleted).toHaveLength(1)
})
