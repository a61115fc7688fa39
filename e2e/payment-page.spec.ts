import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from '@playwright/test'
import { expect, signInAs, test as base } from './demo'

const test = base.extend<{ paymentProvider: string }>({
  /** A payment provider on its own host. It allows no frames, and leads to the client's home page after the payment. */
  paymentProvider: async ({ baseURL }, use) => {
    const server = createServer(async ({ url, method }, reply) => {
      reply.setHeader('X-Frame-Options', 'DENY')
      if (method === 'POST') {
        await fetch(`${baseURL}/api/v1/ec/pay/side${url}?result=paid`, { method })
        return reply.writeHead(303, { Location: `${baseURL}/` }).end()
      }
      reply.setHeader('Content-Type', 'text/html; charset=utf-8')
      reply.end(
        '<meta name="viewport" content="width=device-width"><form method="post"><button>付款</button></form>',
      )
    }).listen(0, '127.0.0.1')
    await new Promise((resolve) => server.on('listening', resolve))
    await use(`http://127.0.0.1:${(server.address() as AddressInfo).port}`)
    server.close()
  },
  /** A phone. Its service returns payment numbers, but no address of a payment page. */
  context: async ({ browser, baseURL, paymentProvider }, use) => {
    const context = await browser.newContext({
      baseURL,
      viewport: { width: 390, height: 844 },
      hasTouch: true,
    })
    await context.route('**/settings.json', async (route) => {
      // The server may close an idle connection just as it is used again.
      const reply = await route.fetch({ maxRetries: 3 })
      await route.fulfill({ json: { ...(await reply.json()), paymentPage: `${paymentProvider}/{payNo}` } })
    })
    await context.route(/ec\/pay\/(create|member)$/, async (route) => {
      const { data, ...envelope } = await (await route.fetch({ maxRetries: 3 })).json()
      await route.fulfill({ json: { ...envelope, data: { ...data, payUrl: undefined } } })
    })
    await use(context)
    await context.close()
  },
})

/**
 * Orders three bags of dried fish, which cost more than the member account holds, and opens the payment page. Returns
 * the path of the order's page.
 */
async function order(page: Page, method: string): Promise<string> {
  await page.goto('/ec/h5/product/1')
  for (const _ of [2, 3]) await page.getByRole('button', { name: '增加' }).click()
  await page.getByRole('button', { name: '立即购买' }).click()
  await page.getByText(method, { exact: true }).click()
  const orderPage = new URL(page.url()).pathname.replace('pay', 'order')
  await page.getByRole('button', { name: '确认支付' }).click()
  await expect(page.getByRole('button', { name: '付款' })).toBeVisible()
  return orderPage
}

test('visitors see the result of a payment, however they return from the payment page', async ({
  page,
  context,
}) => {
  await signInAs(page, 'tourist01')
  const paidOrder = await order(page, '微信支付')
  await page.getByRole('button', { name: '付款' }).click()
  await expect(page).toHaveURL(paidOrder)
  await expect(page.getByText('支付成功', { exact: true })).toBeVisible()

  // The visitor goes back without paying.
  const unpaidOrder = await order(page, '会员余额')
  await page.goBack()
  await expect(page.getByText('组合支付未完成，会员扣款已退回')).toBeVisible()
  await page.getByRole('button', { name: '知道了' }).click()
  await expect(page).toHaveURL(unpaidOrder)

  // The visitor closes the payment page, and opens the client again.
  const abandonedOrder = await order(page, '会员余额')
  await page.close()
  const next = await context.newPage()
  await next.goto('/')
  await expect(next.getByText('组合支付未完成，会员扣款已退回')).toBeVisible()
  await next.getByRole('button', { name: '知道了' }).click()
  await expect(next).toHaveURL(abandonedOrder)
  await next.goto('/ec/h5/member-card')
  await expect(
    next.getByRole('region', { name: '会员卡' }).getByText('230.00', { exact: true }),
  ).toBeVisible()
})
