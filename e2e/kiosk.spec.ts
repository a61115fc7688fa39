/*
 * Buys and collects tickets at a kiosk with a tall screen. The first test follows the tickets on
 * to the gate and to the office's order list, with one payment made to fail. The second clicks
 * twice on buttons that lead to another page, and counts the payment requests. Both start with
 * `choose`, which ends when the visitors' numbers are typed in and leaves the payment to the test.
 */
import type { Page } from '@playwright/test'
import { expect, signInAs, test } from './demo'
import { doubleClick, clickAfterPause } from './clicks'

/**
 * The ID number comes before the phone number, because `type` enters them in the order of the
 * fields.
 */
const ANNA = ['110105199003070025', '13800000001']
const BEN = ['110105198504120014', '13800000002']

test.use({ viewport: { width: 1080, height: 1920 } })

/** Types on the key pad. Each complete number moves the focus to the next field. */
async function type(kiosk: Page, ...numbers: string[]): Promise<void> {
  const pad = kiosk.getByRole('group', { name: '数字键盘' })
  // The numbers are joined without a separator, so two visitors with 18 + 11 digits each make 58
  // clicks. If the kiosk failed to move the focus, the digits would end up in the wrong field.
  for (const digit of numbers.join('')) await pad.getByRole('button', { name: digit, exact: true }).click()
}

/** Activates a new kiosk and chooses tickets, up to the payment. */
async function choose(kiosk: Page, types: RegExp[], holders: string[]): Promise<void> {
  await kiosk.goto('/kiosk')
  await kiosk.getByRole('button', { name: /^购 票/ }).click()
  await kiosk.getByRole('button', { name: '填入演示账号' }).click()
  await kiosk.getByRole('button', { name: '激活', exact: true }).click()
  await clickAfterPause(kiosk, '完成')
  await clickAfterPause(kiosk, '下一步：选票型')
  for (const name of types) await kiosk.getByRole('button', { name }).click()
  await clickAfterPause(kiosk, '下一步：填信息')
  await type(kiosk, ...holders)
}

test('a kiosk sells two ticket types, repeats a failed payment, and the gate admits both visitors', async ({
  browser,
  page: kiosk,
}) => {
  await choose(kiosk, [/^成人票/, /^老人/], [...ANNA, ...BEN])
  await kiosk.getByRole('button', { name: '去支付' }).click()

  let payments = 0
  // The counter rises before the comparison, so the second request is refused while the first and
  // third reach the service.
  await kiosk.route('**/api/v1/order/pay', (route) =>
    ++payments === 2
      ? route.fulfill({ json: { code: 3001, msg: '付款码已失效，请重新出示', data: null } })
      : route.continue(),
  )
  await clickAfterPause(kiosk, '确认支付 ¥180.00')
  await expect(kiosk.getByRole('alert')).toContainText('付款码已失效')
  // Of the ¥180, ¥120 was paid by the first request, and the retry must ask for the remaining ¥60
  // alone. That makes three requests in all.
  await clickAfterPause(kiosk, '重试支付 ¥60.00')
  await expect(kiosk.getByText('共 2 张票 · 实付 ¥180.00')).toBeVisible()
  expect(payments).toBe(3)

  const gate = await (await browser.newContext()).newPage()
  await signInAs(gate, 'gate01', '/login/gate')
  const codes = await kiosk.locator('.ticket-cards .code').allInnerTexts()
  // The card shows the code without the prefix that the scanner field gets here. Waiting for the
  // count, 1 and then 2, keeps the second scan from overtaking the first.
  for (const [index, code] of codes.entries()) {
    const scan = gate.getByPlaceholder(/扫码枪请对准此处/)
    await scan.fill(`TK${code}`)
    await scan.press('Enter')
    await expect(gate.getByText(`通过 ${index + 1}`)).toBeVisible()
  }

  const office = await (await browser.newContext()).newPage()
  await signInAs(office, 'manager')
  await office.goto('/admin/order/list')
  for (const [, phone] of [ANNA, BEN]) {
    await office.getByPlaceholder(/^订单号/).fill(phone!)
    await office.getByPlaceholder(/^订单号/).press('Enter')
    // Exactly one row for each phone number shows that the retry created no second order.
    await expect(office.getByRole('row', { name: /自助/ })).toHaveCount(1)
  }
})

// Needs a browser, because only there the next page's button appears at the position of the last one.
test('double clicks at a kiosk skip no page, and pay and print only once', async ({ page: kiosk }) => {
  // The second click is sent once the next page's heading is visible, so it hits whatever has
  // taken the button's place.
  const clickTwice = (name: string, next: string, apartS: number) =>
    doubleClick(
      kiosk.getByRole('button', { name }),
      () => expect(kiosk.getByRole('heading', { name: next })).toBeVisible(),
      apartS,
    )
  // The time stamp of the second click is ahead of the clock.
  const readPage = () => kiosk.waitForTimeout(2000)
  let payments = 0
  kiosk.on('request', (request) => request.url().endsWith('/order/pay') && payments++)

  await choose(kiosk, [/^老人/], ANNA)
  await clickTwice('去支付', '请选择支付方式', 0.6)
  await readPage()
  // A second click that got through to the payment page's button would already have sent a
  // request.
  expect(payments).toBe(0)
  await clickTwice('确认支付', '购票成功', 1.2)
  expect(payments).toBe(1)
  await kiosk.getByRole('button', { name: '完成' }).click()

  await kiosk.getByRole('button', { name: /^取 票/ }).click()
  await kiosk.getByRole('button', { name: '订票手机号' }).click()
  // This finds the order that was paid for above, so the purchase has to come first.
  await type(kiosk, ANNA[1]!)
  await kiosk.getByRole('button', { name: '查询订单' }).click()
  await readPage()
  await clickTwice('下一步', '请确认取票信息', 0.6)
  await readPage()
  await clickTwice('确认取票', '取票成功', 1.2)
  await kiosk.getByRole('button', { name: '完成' }).click()
})
