import { expect, test } from '@playwright/test'
import { signInAs } from './demo'

const ANNA = ['110105199003070025', '13800000001']
const BEN = ['110105198504120014', '13800000002']

test('a kiosk sells two kinds of ticket, takes a failed payment again, and the gate admits both visitors', async ({
  browser,
}) => {
  const hall = await browser.newContext({ viewport: { width: 1080, height: 1920 } })
  const kiosk = await hall.newPage()
  await kiosk.goto('/kiosk')
  await kiosk.getByRole('button', { name: /^购 票/ }).click()
  await kiosk.getByRole('button', { name: '填入演示账号' }).click()
  await kiosk.getByRole('button', { name: '激活', exact: true }).click()
  await kiosk.getByRole('button', { name: '完成' }).click()

  await kiosk.getByRole('button', { name: '下一步：选票型' }).click()
  await kiosk.getByRole('button', { name: /^成人票/ }).click()
  await kiosk.getByRole('button', { name: /^老人/ }).click()
  await kiosk.getByRole('button', { name: '下一步：填信息' }).click()
  // The key pad types, and each full number leads on to the next field.
  const pad = kiosk.getByRole('group', { name: '数字键盘' })
  for (const number of [...ANNA, ...BEN]) {
    for (const digit of number) await pad.getByRole('button', { name: digit, exact: true }).click()
  }
  await kiosk.getByRole('button', { name: '去支付' }).click()

  let payments = 0
  await kiosk.route('**/api/v1/order/pay', (route) =>
    ++payments === 2
      ? route.fulfill({ json: { code: 3001, msg: '付款码已失效，请重新出示', data: null } })
      : route.continue(),
  )
  await kiosk.getByRole('button', { name: '确认支付 ¥180.00' }).click()
  await expect(kiosk.getByRole('alert')).toContainText('付款码已失效')
  await kiosk.getByRole('button', { name: '重试支付 ¥60.00' }).click()
  await expect(kiosk.getByText('共 2 张票 · 实付 ¥180.00')).toBeVisible()
  expect(payments).toBe(3)

  const gate = await (await browser.newContext()).newPage()
  await signInAs(gate, 'gate01', '/login/gate')
  const codes = await kiosk.locator('.ticket-cards .code').allInnerTexts()
  for (const [place, code] of codes.entries()) {
    const scan = gate.getByPlaceholder(/扫码枪请对准此处/)
    await scan.fill(`TK${code}`)
    await scan.press('Enter')
    await expect(gate.getByText(`通过 ${place + 1}`)).toBeVisible()
  }

  const office = await (await browser.newContext()).newPage()
  await signInAs(office, 'manager')
  await office.goto('/admin/order/list')
  for (const [, phone] of [ANNA, BEN]) {
    await office.getByPlaceholder(/^订单号/).fill(phone!)
    await office.getByPlaceholder(/^订单号/).press('Enter')
    await expect(office.getByRole('row', { name: /自助/ })).toHaveCount(1)
  }
})
