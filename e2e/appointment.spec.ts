/*
 * Takes a bookable project from its creation by the office to the admission of a visitor. The
 * office also puts a second visitor on the blacklist, and both then fill in the same booking form
 * on phones of their own. After the booking, the accepted phone is given a later time to bring up
 * its reminder, and the office checks the visitor in. The steps build on each other: slots and
 * blacklist entry must exist before the phones book.
 */
import type { Browser } from '@playwright/test'
import { expect, signInAs, signInBySms, test } from './demo'

const PROJECT = '云海滑索'
const VISITOR = { name: '宋听澜', phone: '13922200451' }
const BLACKLISTED = { name: '万又迟', phone: '13922200452' }

/** Far enough ahead for any hour of the day. The test later moves the phone's time by the date of the replies. */
function inThreeDays() {
  const day = new Date()
  // setDate carries over the end of a month: January 30 becomes February 2.
  day.setDate(day.getDate() + 3)
  return day.toLocaleDateString('sv')
}

async function openOnPhone(browser: Browser, phone: string) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })
  const page = await context.newPage()
  await page.goto('/ec/h5/appointment')
  await page.getByRole('button', { name: '去登录' }).click()
  await signInBySms(page, phone)
  return page
}

test('a visitor books a new project, is reminded and admitted; one on the blacklist is refused', async ({
  browser,
}) => {
  const day = inThreeDays()
  const office = await (await browser.newContext()).newPage()
  const dialog = (name: string) => office.getByRole('dialog', { name })
  await signInAs(office, 'manager')
  await office.goto('/ec/admin/appointment/project')
  await office.getByRole('button', { name: '新增项目' }).click()
  await dialog('新增项目').getByLabel('项目名称').fill(PROJECT)
  await dialog('新增项目').getByRole('button', { name: '保存' }).click()
  await office.getByRole('row', { name: PROJECT }).getByRole('button', { name: '时段' }).click()
  await office.getByRole('button', { name: '批量生成时段' }).click()
  const span = dialog('批量生成时段')
  await span.getByLabel('日期').fill(day)
  await span.getByLabel('日期').press('Enter')
  await span.getByLabel('开始时间').fill('14:00')
  await span.getByLabel('结束时间').fill('16:00')
  await span.getByRole('button', { name: '生成' }).click()
  // An array is compared with the rows in order, so the two hours must give two slots of one hour.
  await expect(office.getByRole('row', { name: day })).toContainText(['14:00 - 15:00', '15:00 - 16:00'])

  await office.goto('/ec/admin/appointment/blacklist')
  await office.getByRole('button', { name: '新增黑名单' }).click()
  await dialog('新增黑名单').getByLabel('姓名').fill(BLACKLISTED.name)
  await dialog('新增黑名单').getByLabel('手机号').fill(BLACKLISTED.phone)
  await dialog('新增黑名单').getByRole('button', { name: '保存' }).click()
  // Waiting for the row makes sure the entry is in place before the second visitor tries to book.
  await expect(office.getByRole('row', { name: BLACKLISTED.name })).toBeVisible()

  const phone = await openOnPhone(browser, VISITOR.phone)
  const other = await openOnPhone(browser, BLACKLISTED.phone)
  for (const [page, { name, phone: number }] of [
    [phone, VISITOR],
    [other, BLACKLISTED],
  ] as const) {
    await page.getByRole('button', { name: PROJECT }).click()
    // The date buttons show month and day: 2027-03-09 is looked up as 03/09.
    await page.getByRole('button', { name: day.slice(5).replace('-', '/') }).click()
    await page.getByRole('button', { name: /^14:00-15:00/ }).click()
    await page.getByLabel('联系人姓名').fill(name)
    await page.getByLabel('预约手机号').fill(number)
    await page.getByRole('button', { name: '提交预约' }).click()
  }
  await expect(phone.getByText(`我的场次 ${day} 14:00 · 提醒 13:30`)).toBeVisible()
  await expect(other.getByText(/已被限制预约/)).toBeVisible()
  // A refusal must leave the form filled in.
  await expect(other.getByLabel('联系人姓名')).toHaveValue(BLACKLISTED.name)

  // Moves the phone to 13:40 on the day of the booking, between the reminder at 13:30 and the
  // start at 14:00. The real reply is fetched and only its date header is replaced, so the service
  // itself keeps its own time.
  await phone.route('**/api/v1/**', async (route) => {
    const response = await route.fetch({ maxRetries: 3 })
    const date = new Date(`${day}T13:40`).toUTCString()
    await route.fulfill({ response, headers: { ...response.headers(), date } })
  })
  // The route affects later requests only, so the page has to load again to get the new time.
  await phone.reload()
  const reminder = phone.getByRole('dialog', { name: '预约提醒' })
  await expect(reminder).toContainText(`您预约的「${PROJECT}」即将开始，场次 ${day} 14:00`)
  await reminder.getByRole('button', { name: '知道了' }).click()

  await office.goto('/ec/admin/appointment/record')
  await office.getByPlaceholder('预约号 / 姓名 / 手机号').fill(VISITOR.phone)
  await office.getByRole('button', { name: '查询' }).click()
  const booking = office.getByRole('row', { name: VISITOR.name })
  await booking.getByRole('button', { name: '核销' }).click()
  await dialog('核销确认').getByRole('button', { name: '核销' }).click()
  await expect(booking).toContainText('已核销')

  // The phone learns of the check-in, which was made in the other browser, when this tab is
  // opened.
  await phone.getByRole('tab', { name: '我的预约' }).click()
  await expect(phone.getByText('已核销')).toBeVisible()
})
