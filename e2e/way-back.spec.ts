import { expect, test } from '@playwright/test'
import { signInAs } from './demo'

// In a browser, because only there a page has a history that can end.
test('"back" on the phone closes what is open before it leaves the page', async ({ page }) => {
  await signInAs(page, 'tourist01')
  await page.goto('/ec/h5/visitor')
  const form = page.getByRole('dialog', { name: '新增出行人' })
  const openForm = () => page.getByRole('button', { name: '新增出行人' }).click()

  await openForm()
  await page.goBack()
  await expect(form).toBeHidden()
  await expect(page).toHaveURL('/ec/h5/visitor')

  // Closed in another way, it leaves no step behind.
  await openForm()
  await form.getByRole('button', { name: '取消' }).click()
  await expect(form).toBeHidden()
  await page.getByRole('link', { name: '会员卡' }).click()
  await expect(page).toHaveURL('/ec/h5/member-card')
  await page.goBack()
  await expect(page).toHaveURL('/ec/h5/visitor')
  await page.goBack()
  await expect(page).not.toHaveURL('/ec/h5/visitor')
})
