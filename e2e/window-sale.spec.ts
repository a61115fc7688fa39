/*
 * Follows one cash sale through three accounts, each in its own context: the seller sells two
 * tickets, the gate checks one of them twice, and the finance user sees the shift's total. The
 * ticket number read from the printout links the sale to the gate, and ¥180.00 links it to the
 * shift. The seller must open a shift before selling.
 */
import { expect, signInAs, test } from './demo'

test('a ticket sold at the window opens the gate once, and counts in the shift’s cash', async ({
  browser,
}) => {
  const window = await browser.newContext()
  const seller = await window.newPage()
  await signInAs(seller, 'seller01', '/login/seller')

  await seller.getByRole('button', { name: '立即开班' }).click()
  await seller.getByRole('button', { name: /^成人票/ }).click()
  await seller.getByRole('button', { name: /优待票/ }).click()
  await seller.getByRole('button', { name: /结算出票/ }).click()
  await seller.getByPlaceholder('姓名').fill('李安娜')
  await seller.getByPlaceholder('身份证号').fill('110105199307220061')
  await seller.getByText('现金', { exact: true }).click()
  await seller.getByRole('button', { name: '¥200' }).click()
  // The change: ¥200 received for tickets of ¥180.
  await expect(seller.getByText('¥20.00')).toBeVisible()
  await seller.getByRole('button', { name: '确认收款并出票' }).click()
  await expect(seller.getByText('收款成功，共出票 2 张')).toBeVisible()

  // Starts listening before the click, because a popup that opens earlier than the wait would be
  // missed.
  const printed = seller.waitForEvent('popup')
  await seller.getByRole('button', { name: '打印票面' }).click()
  const paper = await printed
  // Without the `g` flag, `match` gives the first number on the paper, so one of the two tickets
  // is checked.
  const ticketNo = (await paper.locator('body').innerText()).match(/TKW\d+/)![0]
  await paper.close()

  const gate = await (await browser.newContext()).newPage()
  await signInAs(gate, 'gate01', '/login/gate')
  const scan = gate.getByPlaceholder(/扫码枪请对准此处/)
  await scan.fill(ticketNo)
  await scan.press('Enter')
  await expect(gate.getByRole('status').getByText('核验通过')).toBeVisible()
  await gate.waitForTimeout(3100) // Within three seconds, it would count as the same scan.
  await scan.fill(ticketNo)
  await scan.press('Enter')
  await expect(gate.getByRole('status').getByText('重复核验')).toBeVisible()

  await seller.getByRole('button', { name: '继续售票' }).click()
  await seller.getByRole('link', { name: '我的班次' }).click()
  await expect(seller.getByText('¥180.00').first()).toBeVisible()
  await seller.getByRole('button', { name: '交班扎账' }).click()
  await expect(seller.getByText('系统应收现金 ¥180.00，请录入实际清点金额')).toBeVisible()
  const counted = seller.getByLabel('点钞金额（元）')
  await counted.fill('180')
  // Puts the cursor behind 180, so that the next keys continue the number: 180.50 counted, less
  // 180.00 expected, is 0.50 too much.
  await counted.press('End')
  await seller.keyboard.insertText('。') // As a Chinese keyboard types the decimal point.
  await counted.pressSequentially('50')
  await counted.blur()
  await expect(seller.getByText('长款 ¥0.50')).toBeVisible()

  const office = await (await browser.newContext()).newPage()
  await signInAs(office, 'finance01')
  await office.goto('/admin/ticket/shift')
  // The count was entered but not confirmed, so the shift is still listed as open.
  const shift = office.getByRole('row', { name: /当班中/ })
  await expect(shift).toContainText('¥180.00')
})
