import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from '@playwright/test'
import { expect, signInAs, test as base } from './demo'

const test = base.extend<{ paymentSide: string }>({
  /** The payment side on a host of its own. It refuses frames, and leads whoever has paid to the client's first page. */
  paymentSide: async ({ baseURL }, use) => {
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
  /** A phone, in front of a service that gives payments a number and no page. */
  context: async ({ browser, baseURL, paymentSide }, use) => {
    const context = await browser.newContext({
      baseURL,
      viewport: { width: 390, height: 844 },
      hasTouch: true,
    })
    await context.route('**/settings.json', async (route) => {
      // The server may close an idle connection just as it is used again.
      const reply = await route.fetch({ maxRetries: 3 })
      await route.fulfill({ json: { ...(await reply.json()), paymentPage: `${paymentSide}/{payNo}` } })
    })
    await context.route(/ec\/pay\/(create|member)$/, async (route) => {
      const { data, ...envelope } = await (await route.fetch({ maxRetries: 3 })).json()
      await route.fulfill({ json: { ...envelope, data: { ...data, payUrl: undefined } } })
    })
    await use(context)
    await context.close()
  },
})

/** Three bags of dried fish cost more than the member account holds. */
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

test('whoever comes back from the payment side in any way finds out what became of the payment', async ({
  page,
  context,
}) => {
  await signInAs(page, 'tourist01')
  const paid = await order(page, '微信支付')
  await page.getByRole('button', { name: '付款' }).click()
  await expect(page).toHaveURL(paid)
  await expect(page.getByText('支付成功', { exact: true })).toBeVisible()

  const left = await order(page, '会员余额')
  await page.goBack()
  await expect(page.getByText('组合支付未完成，会员扣款已退回')).toBeVisible()
  await page.getByRole('button', { name: '知道了' }).click()
  await expect(page).toHaveURL(left)

  const closed = await order(page, '会员余额')
  await page.close()
  const next = await context.newPage()
  await next.goto('/')
  await expect(next.getByText('组合支付未完成，会员扣款已退回')).toBeVisible()
  await next.getByRole('button', { name: '知道了' }).click()
  await expect(next).toHaveURL(closed)
  await next.goto('/ec/h5/member-card')
  await expect(
    next.getByRole('region', { name: '会员卡' }).getByText('230.00', { exact: true }),
  ).toBeVisible()
})
