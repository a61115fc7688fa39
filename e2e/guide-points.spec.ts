/*
 * Opens the guide on a phone, imports a sheet of points in the office, and reloads the phone to
 * find them.
 */
import { expect, signInAs, test } from './demo'

const SHEET = `点位名称,点位类型,经度,纬度,点位介绍
海豹湾,景点,121.9515,30.1301,退潮后在礁石上晒太阳
海豹湾,景区,121.9515,30.1301,
海豹湾观景台,休息区,121.9512,30.1303,备有望远镜`

test('points that the office imports appear in the visitors’ guide after a reload', async ({
  browser,
  page,
}) => {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })
  const phone = await context.newPage()
  await phone.goto('/ec/h5/guide')
  const points = phone.getByRole('button', { name: /海豹湾/ })
  // A known point shows that the list has loaded. Without this wait, the count of 0 below would
  // also pass on an empty page.
  await expect(phone.getByRole('button', { name: /千层岩崖/ }).first()).toBeVisible()
  await expect(points).toHaveCount(0)

  await signInAs(page, 'manager')
  await page.goto('/ec/admin/guide/poi')
  await page.getByRole('button', { name: '表格导入' }).click()
  await page.getByRole('button', { name: '我已填好，下一步' }).click()
  await page
    .locator('input[type=file]')
    .setInputFiles({ name: '点位.csv', mimeType: 'text/csv', buffer: Buffer.from(SHEET) })
  await page.getByRole('button', { name: '解析并自检' }).click()
  await expect(page.getByText('第 3 行 · 点位类型「景区」无法识别')).toBeVisible()
  await page.getByRole('button', { name: '确认导入 2 行' }).click()
  await page.getByRole('button', { name: '完成' }).click()
  await expect(page.getByText('成功导入 2 个点位')).toBeVisible()

  await phone.reload()
  // The name pattern matches both imported points, so the description selects the one to open.
  await points.filter({ hasText: '退潮后在礁石上晒太阳' }).click()
  await expect(phone.getByRole('dialog', { name: '海豹湾' })).toContainText('景点')
})
