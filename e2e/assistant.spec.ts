/*
 * Adds an entry to the knowledge base, tries it out in the office and then asks the same question
 * as a visitor on a phone. The entry's hit counter tells the two apart: the office's trial leaves
 * it at 0, the visitor's question raises it to 1. The log must then name the entry as the source.
 */
import { expect, signInAs, test } from './demo'

const QUESTION = '蓝眼泪几点能看到'
const TITLE = '蓝眼泪观赏时间'
const ANSWER = '五月到八月无月光的夜晚，20:30 后在盐田草坪最容易看到蓝眼泪。'

test('the assistant answers visitors with a new entry of the office, and logs the entry as its source', async ({
  browser,
  page: office,
}) => {
  await signInAs(office, 'manager')
  await office.goto('/ec/admin/ai')
  await office.getByRole('tab', { name: /^知识库/ }).click()
  await office.getByRole('textbox', { name: '标题', exact: true }).fill(TITLE)
  await office.getByLabel('正文内容').fill(ANSWER)
  await office.getByRole('button', { name: '投喂', exact: true }).click()
  const entry = office.getByRole('row', { name: new RegExp(TITLE) })
  // Counting starts at 0, so this is the sixth cell of the row.
  const hits = entry.getByRole('cell').nth(5)
  await expect(hits).toHaveText('0')

  await office.getByLabel('测试问题').fill(QUESTION)
  await office.getByLabel('测试问题').press('Enter')
  await expect(office.getByRole('list', { name: '命中的知识' }).getByText(TITLE)).toBeVisible()
  await expect(hits).toHaveText('0')

  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })
  const phone = await context.newPage()
  await phone.goto('/ec/h5/ai')
  await phone.getByLabel('问题').fill(QUESTION)
  await phone.getByRole('button', { name: '发送' }).click()
  await expect(phone.getByText(ANSWER)).toBeVisible()

  // The office page was loaded before the visitor asked, so the counter needs a refresh.
  await office.getByRole('button', { name: '刷新' }).first().click()
  await expect(hits).toHaveText('1')
  await office.getByRole('tab', { name: '对话体验' }).click()
  const logged = office.getByRole('listitem').filter({ hasText: QUESTION })
  await expect(logged).toContainText(`知识库条目 ${TITLE}`)
})
