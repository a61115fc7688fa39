/*
 * Checks what the visitor's shop does with the browser history and with unsaved text. Dialogs, the
 * sign-in and the payment must not leave extra steps behind, so that going back once leads where a
 * visitor expects. The remaining tests cover the scroll position after a change of category and
 * the question before a guide is discarded.
 */
import { expect, goToPay, payAtCashier, signInAs, test } from './demo'

// Needs a browser, because only there the history has a beginning.
test('"back" on the phone closes an open dialog before it leaves the page', async ({ page }) => {
  await signInAs(page, 'tourist01')
  await page.goto('/ec/h5/visitor')
  const form = page.getByRole('dialog', { name: '新增出行人' })
  const openForm = () => page.getByRole('button', { name: '新增出行人' }).click()

  await openForm()
  await page.goBack()
  await expect(form).toBeHidden()
  await expect(page).toHaveURL('/ec/h5/visitor')

  // A dialog that is closed in another way leaves no step in the history.
  await openForm()
  await form.getByRole('button', { name: '取消' }).click()
  await expect(form).toBeHidden()
  await page.getByRole('link', { name: '会员卡' }).click()
  await expect(page).toHaveURL('/ec/h5/member-card')
  await page.goBack()
  await expect(page).toHaveURL('/ec/h5/visitor')
  // If the cancelled dialog had left a step behind, this would still end on the visitor page.
  await page.goBack()
  await expect(page).not.toHaveURL('/ec/h5/visitor')
})

test('going back once leaves the page for which a visitor had to sign in', async ({ page, request }) => {
  const { demoAccounts } = await (await request.get('/settings.json')).json()
  const { username, password } = demoAccounts.find((account: { role: string }) => account.role === '游客')

  // Gives the history a page before the orders, to which going back can lead.
  await page.goto('/ec/h5/home')
  await page.goto('/ec/h5/orders')
  await page.getByRole('button', { name: '去登录' }).click()
  await page.getByRole('button', { name: '账号密码' }).click()
  await page.getByPlaceholder('用户名').fill(username)
  await page.getByPlaceholder('密码', { exact: true }).fill(password)
  await page.keyboard.press('Enter')
  await expect(page.getByRole('tab', { name: '待支付' })).toBeVisible()
  await expect(page).toHaveURL('/ec/h5/orders')
  await page.goBack()
  await expect(page).toHaveURL('/ec/h5/home')
})

test('going back once leads from a paid order to the page on which it was opened', async ({ page }) => {
  await signInAs(page, 'tourist01')
  // Creates an unpaid order and notes its number from the end of the address. The order is then
  // opened from the list, so the list is the page to return to.
  await page.goto('/ec/h5/product/1')
  await page.getByRole('button', { name: '立即购买' }).click()
  await expect(page).toHaveURL(/\/ec\/h5\/pay\//)
  const orderNo = page.url().split('/').pop()!
  await page.goto('/ec/h5/orders')
  await page.getByText(orderNo).click()
  await goToPay(page)
  await page.getByText('微信支付').click()
  await payAtCashier(page)
  await expect(page.getByText('微信支付')).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL('/ec/h5/orders')
})

test('another category of the shop opens at the top', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await page.goto('/ec/h5/category')
  // Scrolls down first. A position kept from this category would push the top of the next one out
  // of view.
  await page.getByRole('link', { name: /灯塔谜案/ }).scrollIntoViewIfNeeded()
  await page.getByRole('tab', { name: '活动' }).click()
  // A ratio of 1 demands that the whole link is visible, not just an edge of it.
  await expect(page.getByRole('link', { name: /潮间带小课堂/ })).toBeInViewport({ ratio: 1 })
})

test('an unsaved guide is discarded only after a confirmation', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await signInAs(page, 'tourist01')
  await page.goto('/ec/h5/drive?tab=share')
  const question = page.getByRole('dialog', { name: '还没有保存' })
  const text = page.getByLabel(/^正文/)
  const guide = '第一天早上从澄湾镇出发，沿海走到老码头。'.repeat(60)
  const write = async () => {
    await page.getByRole('button', { name: '发布美图 / 攻略' }).click()
    await page.locator('label', { hasText: '自驾攻略' }).click()
    await page.getByLabel(/^标题/).fill('东线环岛两日')
    await text.fill(guide)
  }

  await write()
  await page.getByRole('link', { name: '周边' }).click()
  await question.getByRole('button', { name: '继续填写' }).click()
  await expect(question).toBeHidden()
  // The first step back asks about the unsaved text. The second one closes only that question,
  // like any dialog, and the guide must still be there.
  await page.goBack()
  await expect(question).toBeVisible()
  await page.goBack()
  await expect(question).toBeHidden()
  await expect(text).toHaveValue(guide)
  await page.getByRole('button', { name: '取消' }).click()
  await question.getByRole('button', { name: '放弃内容' }).click()
  await expect(page).toHaveURL('/ec/h5/drive?tab=share')

  await write()
  // Without exact, the name would also match the button 发布美图 / 攻略. Publishing saves the text, so
  // no question may appear.
  await page.getByRole('button', { name: '发布', exact: true }).click()
  await expect(page).toHaveURL('/ec/h5/drive')
  await expect(question).toBeHidden()
})
