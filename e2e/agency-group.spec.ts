/*
 * Follows one group booking through three separately signed-in browsers: the agency submits it,
 * the office confirms it and the gate admits the group. The credit used and the agency report are
 * read before and after, so the test depends on differences and not on the seeded amounts. It ends
 * by comparing the exported CSV with the report on screen.
 */
import { readFile } from 'node:fs/promises'
import type { Browser, Page } from '@playwright/test'
import { expect, signInAs, test } from './demo'

const LEADER = { name: '李安娜', certNo: '110105198704050022' }
const MEMBER = { name: '王小明', certNo: '330106201505123411' }

/**
 * A context of its own gives each role separate cookies and storage, so the three sign-ins don't
 * replace each other.
 */
const open = async (browser: Browser): Promise<Page> => (await browser.newContext()).newPage()

test('an agency’s group booking uses its credit, is admitted by its leader’s ID card, and counts in the report', async ({
  browser,
}) => {
  const agency = await open(browser)
  await signInAs(agency, 'agency01')
  await agency.getByRole('button', { name: '提交预约' }).click()
  const form = agency.getByRole('dialog')
  // The Swedish locale writes dates as YYYY-MM-DD, in local time.
  const today = new Date().toLocaleDateString('sv')
  await form.getByPlaceholder('选择入园日期').fill(today)
  await form.getByPlaceholder('选择入园日期').press('Enter')
  await form.getByRole('combobox', { name: '预约票型' }).click()
  await agency.getByRole('option', { name: /^团体票/ }).click()
  await form.getByLabel('领队姓名').fill(LEADER.name)
  await form.getByLabel('领队电话').fill('13800003333')
  await form.getByLabel('领队身份证').fill(LEADER.certNo)
  await form.getByRole('button', { name: '添加成员' }).click()
  // Without exact, this label would also match the leader's name field, 领队姓名.
  await form.getByLabel('姓名', { exact: true }).fill(MEMBER.name)
  await form.getByLabel('身份证号', { exact: true }).fill(MEMBER.certNo)
  await form.getByRole('button', { name: '提交审核' }).click()
  await expect(agency.getByRole('row', { name: new RegExp(LEADER.name) })).toContainText('待审核')

  const office = await open(browser)
  await signInAs(office, 'manager')
  // Reads the amount in front of the slash: a cell with "¥136.00 / ..." gives 136.
  const used = async () => {
    await office.goto('/admin/agency')
    const row = await office.getByRole('row', { name: /agency01/ }).innerText()
    return Number(row.match(/¥([\d.]+) \//)![1])
  }
  const reported = async () => {
    await office.goto('/admin/report')
    await office.getByRole('radiogroup', { name: '报表' }).getByText('旅行社', { exact: true }).click()
    const row = await office.getByRole('row', { name: /agency01/ }).innerText()
    const [, tickets, yuan] = row.match(/agency01\s+([\d,]+)\s+¥([\d.]+)/)!
    // The ticket count may have a thousands separator, so "1,204" is turned into 1204.
    return { tickets: Number(tickets!.replace(',', '')), yuan: Number(yuan) }
  }
  // Read after the group was submitted, so the difference below comes from the confirmation.
  const before = await used()
  const reportBefore = await reported()
  await office.goto('/admin/team-review')
  const group = office.getByRole('row', { name: new RegExp(LEADER.name) })
  await group.getByRole('button', { name: '确认' }).click()
  await office.getByRole('button', { name: '确认预约' }).click()
  await expect(group).toContainText('已确认')
  expect((await used()) - before).toBe(136)

  const gate = await open(browser)
  await signInAs(gate, 'gate01', '/login/gate')
  const scan = gate.getByPlaceholder(/扫码枪请对准此处/)
  // Filling in the ID number and pressing Enter stands in for a scan.
  await scan.fill(LEADER.certNo)
  await scan.press('Enter')
  await expect(gate.getByRole('status').getByText('核验通过')).toBeVisible()

  await agency.getByRole('button', { name: '查询' }).click()
  await expect(agency.getByRole('row', { name: new RegExp(LEADER.name) })).toContainText('已入园')
  const report = await reported()
  // The leader counts as well as the one member, which makes two tickets.
  expect(report.tickets - reportBefore.tickets).toBe(2)
  expect(report.yuan - reportBefore.yuan).toBe(136)

  // The wait begins before the click; otherwise a quick download could be missed.
  const saved = office.waitForEvent('download')
  await office.getByRole('button', { name: '导出 CSV' }).first().click()
  const file = await readFile(await (await saved).path(), 'utf8')
  expect(file).toContain(`agency01,${report.tickets},${report.yuan.toFixed(2)},`)
})
