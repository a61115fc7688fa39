/*
 * Follows one fault through three signed-in pages, each in its own context: a checker reports it,
 * a repairer works on it, and the office rejects the first repair and closes the order after the
 * second. The order number in the checker's message links the pages, since the card and the table
 * row are both found by it. The office's count of closed orders is read before and after.
 */
import { expect, signInAs, test } from './demo'

test('a fault that a terminal reports is repaired, rejected, repaired again, and counted once', async ({
  browser,
}) => {
  const open = async (username: string, path: string, viewport = { width: 1440, height: 900 }) => {
    const page = await (await browser.newContext({ viewport })).newPage()
    await signInAs(page, username)
    await page.goto(path)
    return page
  }
  // This moves the office page to the statistics, so the caller has to open its own page again
  // afterwards. It uses `office`, which is declared below, and can be called only once that is
  // assigned.
  const closedOrders = async () => {
    await office.goto('/admin/repair-staff')
    await office.getByRole('tab', { name: '维修统计与报表' }).click()
    const closed = await office.getByText(/^已关闭 \d+ 单$/).innerText()
    return Number(closed.match(/\d+/)![0])
  }

  const office = await open('manager', '/admin/dashboard')
  const before = await closedOrders()

  const checker = await open('gate01', '/checker')
  // Waits until the checker has loaded what it needs to report a fault without a network.
  for (const resource of ['/device/fault/catalog', '/FaultDialog-'])
    await checker.waitForFunction(
      (part) => performance.getEntriesByType('resource').some(({ name }) => name.includes(part)),
      resource,
    )
  // The dialog and its list of fault codes must open without a network. The network returns before
  // the report is sent, because the message has to contain the order number.
  await checker.context().setOffline(true)
  await checker.getByRole('button', { name: '报故障' }).click()
  await checker.getByLabel('故障编码').click()
  await checker.context().setOffline(false)
  await checker.getByRole('option', { name: /^G001/ }).click()
  await checker.getByRole('button', { name: '上报并派单' }).click()
  const message = await checker.getByText(/^故障已上报，工单 JX\d+ 已派给石敢当$/).innerText()
  const orderNo = message.match(/JX\d+/)![0]

  const phone = await open('repair01', '/repair', { width: 390, height: 844 })
  const card = phone.getByRole('article').filter({ hasText: orderNo })
  /** A click that follows too quickly is ignored: the user can't have read the page yet. */
  const readPage = () => phone.waitForTimeout(1000)
  // Runs once after the arrival and again after the rejection. The card must show an order under
  // repair, and afterwards it waits for the office.
  const finish = async (report: string) => {
    await readPage()
    await card.getByRole('button', { name: '完工提交复核' }).click()
    await phone.getByLabel('完工说明').fill(report)
    await phone.getByRole('button', { name: '提交', exact: true }).click()
    await expect(card.getByText('待景区复核')).toBeVisible()
  }
  await card.getByRole('button', { name: '确认收到' }).click()
  await phone.getByRole('button', { name: '提交', exact: true }).click()
  await readPage()
  await card.getByRole('button', { name: '我已到场，开始检修' }).click()
  await finish('已重启闸机')

  await office.goto('/admin/repair-order')
  const order = office.getByRole('row', { name: new RegExp(orderNo) })
  await order.getByRole('button', { name: '详情' }).click()
  await office.getByRole('button', { name: '驳回重修' }).click()
  await office.getByLabel('复核意见').fill('闸门还是关不上')
  await office.getByRole('button', { name: '驳回', exact: true }).click()
  await expect(order.getByText('检修中')).toBeVisible()

  // The phone still shows the order as waiting for the office, so it is reloaded to get the
  // rejected state.
  await phone.reload()
  await finish('已更换闸门电机')
  await office.reload()
  await order.getByRole('button', { name: '复核' }).click()
  await office.getByRole('button', { name: '通过并关闭' }).click()
  await expect(order.getByText('已关闭')).toBeVisible()

  // Two repairs and one rejection still belong to one order, so a count of 7 before must be 8 now.
  expect(await closedOrders()).toBe(before + 1)
  await expect(office.getByText(/^响应 \d+ 分钟 \/ 检修 \d+ 分钟$/)).toBeVisible()
})
