/*
 * Runs a seller's and a gate's handheld through a loss of the network, next to a ticket window and
 * an office. One ticket is sold online and one offline, and the gate checks the first of them
 * twice while offline. After both machines have uploaded, the window's orders and cash and the
 * office's list of disputed checks must agree with what happened. The gate has to load its tickets
 * after the first sale and before the network goes.
 */
import type { Page } from '@playwright/test'
import { expect, signInAs, test } from './demo'

const SCREEN = { viewport: { width: 360, height: 640 }, hasTouch: true }

/**
 * Works with and without a network, and returns the ticket's number from the success message, with
 * its TK or HH prefix. The callers use it to check the ticket and to find the order.
 */
async function sell(page: Page, phone: string): Promise<string> {
  await page.getByLabel('票型').selectOption({ label: '老人 / 学生优待票 ¥60.00' })
  await page.getByLabel('手机号').fill(phone)
  // Users in a hurry click twice: an error about the empty form must not replace the success message.
  await page.getByRole('button', { name: '出票' }).dblclick()
  const result = page.getByRole('status').filter({ hasText: '出票成功 · 收款 ¥60.00' })
  await expect(result).toBeInViewport()
  return (await result.innerText()).match(/(TK|HH)\w+/)![0]
}

async function check(page: Page, text: string): Promise<void> {
  await page.getByPlaceholder('扫票面二维码').fill(text)
  await page.keyboard.press('Enter')
}

test('a handheld sells and checks tickets offline, and uploads each of them once', async ({ browser }) => {
  const window = await (await browser.newContext()).newPage()
  await signInAs(window, 'seller01', '/login/seller')
  await window.getByRole('button', { name: '立即开班' }).click()
  await expect(window.getByRole('button', { name: '立即开班' })).toBeHidden()

  const sellersMachine = await browser.newContext(SCREEN)
  let handheld = await sellersMachine.newPage()
  await signInAs(handheld, 'seller01', '/login/handheld')
  await handheld.goto('/handheld')
  await expect(handheld.getByText(/票库已更新/)).toBeVisible()
  const onlineTicket = await sell(handheld, '13800002222')

  const gateMachine = await browser.newContext(SCREEN)
  const gate = await gateMachine.newPage()
  await signInAs(gate, 'gate01', '/login/handheld')
  // The gate opens its page after the online sale, so that ticket is in the store it takes
  // offline.
  await gate.goto('/handheld')
  await expect(gate.getByText(/票库已更新/)).toBeVisible()

  await sellersMachine.setOffline(true)
  await gateMachine.setOffline(true)
  await expect(handheld.getByText('离线作业')).toBeVisible()
  const offlineTicket = await sell(handheld, '13800003333')
  await check(gate, onlineTicket)
  await expect(gate.getByText('离线放行（本地票库命中）')).toBeVisible()
  await gate.waitForTimeout(3500) // Within three seconds, it would count as the same scan.
  // The first check has used the ticket up, so the local store no longer admits it and the second
  // check is left for the office to decide.
  await check(gate, onlineTicket)
  await expect(gate.getByText('未命中本地票库 · 待裁决')).toBeVisible()

  // Without a network, the browser can't open a page.
  await handheld.close()
  await sellersMachine.setOffline(false)
  // The new page belongs to the same context and shares its storage, so the offline sale must have
  // outlived the closed page.
  handheld = await sellersMachine.newPage()
  await handheld.goto('/handheld')
  // The handheld also uploads by itself when the network is back; then the button is disabled.
  const sync = handheld.getByRole('button', { name: '立即同步' })
  // The button can become disabled between the query and the click. The short timeout then ends
  // the attempt, and toPass repeats it. The message may count the sale as stored or as a
  // duplicate, depending on which upload came first.
  await expect(async () => {
    if (await sync.isEnabled()) await sync.click({ timeout: 1000 })
    await expect(
      handheld.getByText(/^补传完成：(入库 1 条 . 重复 0|入库 0 条 . 重复 1) 条 . 待裁决 0 条$/),
    ).toBeVisible({ timeout: 5000 })
  }).toPass()
  await gateMachine.setOffline(false)
  await expect(gate.getByText('补传完成：入库 1 条 / 重复 0 条 / 待裁决 1 条')).toBeVisible()

  await window.getByRole('link', { name: '订单查询' }).click()
  // The online ticket was admitted at the gate, while the offline one was sold but not checked.
  for (const [ticket, state] of [
    [onlineTicket, '已核销'],
    [offlineTicket, '已支付'],
  ] as const) {
    await window.getByRole('textbox').first().fill(ticket)
    await window.keyboard.press('Enter')
    await expect(window.getByText(ticket.replace('TK', '')).first()).toBeVisible()
    await expect(window.getByText(state).first()).toBeVisible()
  }
  await window.getByRole('link', { name: '我的班次' }).click()
  await window.getByRole('button', { name: '交班扎账' }).click()
  // Two sales of ¥60 make ¥120, so the offline sale counts in this shift, and counts once.
  await expect(window.getByText('系统应收现金 ¥120.00，请录入实际清点金额')).toBeVisible()
  await window.getByRole('button', { name: '确认交班' }).click()
  await expect(window.getByText('未开班', { exact: true }).first()).toBeVisible()

  const office = await (await browser.newContext()).newPage()
  await signInAs(office, 'manager')
  await office.goto('/admin/device-offline')
  await office.getByRole('button', { name: '驳回' }).click()
  await office.getByRole('button', { name: '确定' }).click()
  await expect(office.getByText('没有待裁决的流水')).toBeVisible()
})
