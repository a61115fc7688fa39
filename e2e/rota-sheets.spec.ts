/*
 * Compares the page numbers in the preview of a rota with the pages that a real print has. The
 * service's answer is replaced by a crew of chosen size, first 15 and then 40 people.
 * `printedSheets` reads the numbers from the preview, prints the same HTML to a PDF and counts its
 * pages.
 */
import type { Page } from '@playwright/test'
import { expect, signInAs, test } from './demo'

const DATES = [
  '2027-03-01',
  '2027-03-02',
  '2027-03-03',
  '2027-03-04',
  '2027-03-05',
  '2027-03-06',
  '2027-03-07',
]

const crewOf = (size: number) =>
  Array.from({ length: size }, (_, person) => ({
    staffName: `周小满${person}`,
    staffNo: `PW-${person}`,
    shiftName: '白班',
    workStartTime: '08:00',
    workEndTime: '18:00',
    ticketScope: 'CUSTOM',
    ticketTypeNames: '成人票、儿童票',
  }))

/** The page numbers in the preview, and how many pages the printer makes of it. */
async function printedSheets(page: Page) {
  const preview = page.frameLocator('iframe[title="排班表预览"]')
  const feet = preview.getByText(/^第 \d 页$/)
  await feet.first().waitFor()
  const numbers = await feet.allInnerTexts()
  const printer = await page.context().newPage()
  await printer.setContent(await preview.locator('html').evaluate((html) => html.outerHTML))
  // In latin1 each byte becomes one character, so the file can be searched as text. The `\b` in
  // the pattern below keeps out "/Pages", the node that lists the pages. `preferCSSPageSize` takes
  // the paper size from the rota's own style.
  const file = (await printer.pdf({ preferCSSPageSize: true })).toString('latin1')
  await printer.close()
  return { numbers, printed: file.match(/\/Type\s*\/Page\b/g)?.length }
}

// Needs a browser, because only there rows have a height.
test('a rota for 15 people fits on one page, and a longer one has the page numbers of its print', async ({
  page,
}) => {
  // The route reads this variable at each request, so assigning a larger crew changes the next
  // answer. Fifteen people on seven days make 105 entries, forty make 280.
  let crew = crewOf(15)
  await page.route('**/api/v1/schedule/range?*', (route) => {
    const items = DATES.flatMap((scheduleDate) => crew.map((entry) => ({ ...entry, scheduleDate })))
    return route.fulfill({ json: { code: 0, data: { dates: DATES, items } } })
  })
  await signInAs(page, 'manager')
  await page.goto('/admin/ticket/schedule')
  await page.getByRole('button', { name: '排班表打印' }).click()
  await expect(page.getByText('共 15 人 · 7 天')).toBeVisible()
  expect(await printedSheets(page)).toEqual({ numbers: ['第 1 页'], printed: 1 })

  await page.getByRole('button', { name: '关闭', exact: true }).click()
  crew = crewOf(40)
  await page.getByRole('button', { name: '排班表打印' }).click()
  // `printedSheets` waits for the first page number only, so the third must be there before it
  // collects them.
  await expect(page.frameLocator('iframe[title="排班表预览"]').getByText('第 3 页')).toBeVisible()
  expect(await printedSheets(page)).toEqual({ numbers: ['第 1 页', '第 2 页', '第 3 页'], printed: 3 })
})
