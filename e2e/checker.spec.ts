/*
 * Answers a ticket check with a made-up refusal, and requires that on a 360 × 640 screen both its
 * long message and the replay button are in view. A ratio of 1 means the whole element, so a
 * message that is partly cut off fails.
 */
import { expect, signInAs, test } from './demo'

test.use({ viewport: { width: 360, height: 640 }, hasTouch: true })

test('a checker with a small screen shows the whole reason of a refusal, and the button that repeats it', async ({
  page,
}) => {
  await signInAs(page, 'gate01', '/login/checker')
  await page.goto('/checker')
  const msg = '该票不能从此处入园，请前往东大门、西门索道站入口'
  const data = {
    resultDesc: '禁止通行',
    msg,
    voiceText: msg,
    ticketTypeDesc: '景区大门票 + 索道往返联票',
    qty: 2,
  }
  await page.route('**/check/verify', (route) => route.fulfill({ json: { code: 0, data } }))
  await page.getByLabel('二维码').fill('TK1')
  await page.keyboard.press('Enter')
  await expect(page.getByText(msg, { exact: true }).first()).toBeInViewport({ ratio: 1 })
  await expect(page.getByRole('button', { name: '重播' })).toBeInViewport({ ratio: 1 })
})
