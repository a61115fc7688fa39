/*
 * Books for an adult and a child on a phone-sized touch screen, then uses both ID numbers at the
 * gate from a separate context. The visitor signs in only after filling the first form, so the
 * test also covers that the entries survive the sign-in.
 */
import { expect, goToPay, payAtCashier, signInAs, signInBySms, test } from './demo'

const PHONE = '13812345678'

test('a family books and pays on the phone, and enters with ID cards', async ({ browser }) => {
  const phone = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })
  const page = await phone.newPage()

  await page.goto('/ec/h5/ticket')
  await page
    .getByRole('button', { name: /立即预约/ })
    .first()
    .click()
  const names = page.getByLabel('姓名')
  const numbers = page.getByLabel('证件号')
  await names.fill('李安娜')
  // Typed with a space here, but the gate below accepts the same number without it.
  await numbers.fill('110105 199103180045')
  await goToPay(page)
  await signInBySms(page, PHONE)

  await expect(numbers).toHaveValue('110105 199103180045')
  await page.getByRole('button', { name: /增加一位出行人/ }).click()
  await names.nth(1).fill('李小满')
  // Digits 7 to 14 are the birth date, here 2019-01-01, so this traveller needs a guardian.
  await numbers.nth(1).fill('110105201901010040')
  await goToPay(page)
  await expect(page.getByText(/未满 14 周岁，须填写监护人姓名/)).toBeVisible()
  await page.getByLabel('监护人').fill('李安娜')
  await goToPay(page)

  await payAtCashier(page)
  await expect(page.getByRole('button', { name: '出示核销码' })).toBeVisible()

  const gate = await (await browser.newContext()).newPage()
  await signInAs(gate, 'gate01', '/login/gate')
  const idNumber = gate.getByPlaceholder('证件号 / 手机号 / 卡号')
  for (const idNo of ['110105199103180045', '110105201901010040']) {
    await idNumber.fill(idNo)
    await idNumber.press('Enter')
    await expect(gate.getByRole('status').getByText('核验通过')).toBeVisible()
    // The emptied field is ready for the next number.
    await expect(idNumber).toHaveValue('')
  }
})
