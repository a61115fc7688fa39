/*
 * Plays one shop's whole life in three separate browser sessions: the office in the page given to
 * the test, the merchant and the visitor on phones of their own. Each stage hands something to a
 * later one. The ID read from the application goes into the product form, the issued account signs
 * the merchant in, the order number in the visitor's address finds the order to ship, and the
 * waybill must turn up on the visitor's page. The stages therefore can't change places, and a
 * failure early on stops everything after it.
 */
import type { Browser, Page } from '@playwright/test'
import { expect, signInAs, test } from './demo'

const SHOP = '海燕虾干铺'
const GOODS = '码头烤虾干'
const WAYBILL = 'HX2027-0101'

/**
 * A new context for each phone has its own cookies and storage, so merchant and visitor can be
 * signed in side by side without replacing each other's session.
 */
const onPhone = async (browser: Browser): Promise<Page> =>
  (await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })).newPage()

test('a merchant opens a shop, sells and ships a product, and withdraws the money', async ({
  browser,
  page: office,
}) => {
  const merchant = await onPhone(browser)
  await merchant.goto('/ec/h5/merchant-apply')
  await merchant.getByText('土特产').click()
  await merchant.getByLabel('商家名称').fill(SHOP)
  await merchant.getByLabel('联系人姓名').fill('林海燕')
  await merchant.getByLabel('联系电话').fill('13700112233')
  await merchant.getByLabel('特色产品').fill('烤虾干、虾皮')
  await merchant.getByLabel('店铺地址').fill('码头街 20 号')
  await merchant.getByLabel('我确认所填信息真实有效').check()
  await merchant.getByRole('button', { name: '提交入驻申请' }).click()
  await expect(merchant.getByText('入驻申请已提交')).toBeVisible()

  await signInAs(office, 'manager')
  await office.goto('/ec/admin/merchant/list')
  const applicant = office.getByRole('row', { name: SHOP })
  // From a row text with "ID 12" the group captures "12". A row without an ID makes the match
  // null, and the test ends here with a TypeError instead of filling in a wrong merchant later.
  const merchantId = (await applicant.innerText()).match(/ID (\d+)/)![1]!
  await applicant.getByRole('button', { name: '审核' }).click()
  await office.getByRole('button', { name: '提交审核' }).click()
  // The first `b` holds the account and the second the password. Both are read while the dialog is
  // open, because the next `goto` leaves this page.
  const issued = office.getByRole('dialog', { name: '商家入驻审核' }).locator('.issued-account b')
  const [account, password] = [issued.first(), issued.nth(1)]
  await expect(password).toBeVisible()
  const signIn = { account: await account.innerText(), password: await password.innerText() }

  await office.goto('/ec/admin/merchant/ops')
  await office.getByRole('row', { name: SHOP }).getByRole('button', { name: '开通/授权' }).click()
  const grant = office.getByRole('dialog', { name: `开通与授权 · ${SHOP}` })
  // `getByText` also matches parts of longer texts, and a click fails when several elements match.
  // The name of this dialog contains "开通" as well, hence `exact`.
  await grant.getByText('开通', { exact: true }).click()
  // These three rights belong to what the merchant does below: putting the product on sale,
  // shipping the order and withdrawing the balance.
  for (const panel of ['商品管理', '订单管理', '结算提现']) await grant.getByText(panel).click()
  await grant.getByText('商家自主定价').click()
  await grant.getByText('商家自主调整').click()
  await grant.getByRole('button', { name: '保存' }).click()
  // Waits until the dialog has closed after saving, because the `goto` that follows could cut off
  // a request that is still running.
  await expect(grant).toBeHidden()

  await office.goto('/ec/admin/product/section')
  await office.getByRole('button', { name: '新增商品' }).click()
  const product = office.getByRole('dialog', { name: '新增商品' })
  await product.getByText('选择板块').click()
  await office.getByRole('option', { name: '土特产' }).click()
  await product.getByLabel('商品名称').fill(GOODS)
  await product.getByRole('tab', { name: '位置与联系' }).click()
  // Ties the product to the new shop by the ID from the list. The merchant's own product page is
  // expected to show it further down.
  await product.getByLabel('所属商家').fill(merchantId)
  await product.getByRole('button', { name: '保存' }).click()
  await expect(product).toBeHidden()
  // The product is saved first and then opened again for editing, where its size is added with a
  // price of 50 and a stock of 20.
  await office.getByRole('row', { name: GOODS }).getByRole('button', { name: '编辑' }).click()
  const sizes = office.getByRole('dialog', { name: '编辑商品' })
  await sizes.getByRole('tab', { name: '规格与价格' }).click()
  await sizes.getByLabel('新规格名称').fill('250g')
  await sizes.getByLabel('新规格售价').fill('50')
  await sizes.getByLabel('新规格库存').fill('20')
  await sizes.getByRole('button', { name: '添加' }).click()
  // `exact` keeps out the field "新规格名称", whose label contains this one. The value shows that the
  // size has moved from the entry fields into the list.
  await expect(sizes.getByLabel('规格名称', { exact: true })).toHaveValue('250g')

  await merchant.goto('/login/ec-merchant')
  await merchant.getByPlaceholder('用户名').fill(signIn.account)
  await merchant.getByPlaceholder('密码').fill(signIn.password)
  await merchant.getByPlaceholder('密码').press('Enter')
  await expect(merchant.getByText(`${SHOP} 实时经营数据`)).toBeVisible()
  await merchant.goto('/ec/merchant/product')
  const goods = merchant.getByRole('listitem').filter({ hasText: GOODS })
  await goods.getByRole('button', { name: '改价' }).click()
  await merchant.getByLabel('新售价（元）').fill('66.6')
  // The button in the list has the same name as the one that confirms, so the search is limited to
  // the dialog.
  await merchant.getByRole('dialog').getByRole('button', { name: '改价' }).click()
  // The input 66.6 is shown with two decimals, and has replaced the 50 that the office entered.
  // The visitor's order and the settlement below build on this price.
  await expect(goods).toContainText('¥66.60')
  await goods.getByRole('button', { name: '上架' }).click()
  await merchant.getByRole('button', { name: '确定' }).click()
  await expect(goods).toContainText('已上架')

  const visitor = await onPhone(browser)
  await signInAs(visitor, 'tourist01')
  await visitor.goto('/ec/h5/category')
  await visitor.getByText(GOODS).click()
  await visitor.getByRole('button', { name: '立即购买' }).click()
  await expect(visitor).toHaveURL(/\/ec\/h5\/pay\//)
  // The last part of the path is the order number: "/ec/h5/pay/123" gives "123". The preceding
  // check makes sure that the address is already that of the payment page.
  const orderNo = visitor.url().split('/').at(-1)!
  await expect(async () => {
    // An immediate click is ignored, because "立即购买" was at the same position.
    await visitor.waitForTimeout(1500)
    // The short timeouts let a failed attempt end soon, so that `toPass` can start the next one.
    // With the default for a click, one attempt could use up the test's time.
    await visitor.getByRole('button', { name: '确认支付' }).click({ timeout: 2000 })
    await expect(visitor).toHaveURL(`/ec/h5/order/${orderNo}`, { timeout: 5000 })
  }).toPass()

  // The merchant's page is loaded only after the payment, so that the new order is in its list.
  // The order number then singles out the right entry.
  await merchant.goto('/ec/merchant/order')
  await merchant
    .getByRole('listitem')
    .filter({ hasText: orderNo })
    .getByRole('button', { name: '发货' })
    .click()
  const parcel = merchant.getByRole('dialog', { name: '订单发货' })
  await expect(parcel).toContainText('浙江')
  await parcel.getByRole('combobox', { name: '物流公司' }).click()
  await merchant.getByRole('option', { name: '海星速运' }).click()
  await parcel.getByLabel('快递单号').fill(WAYBILL)
  await parcel.getByRole('button', { name: '确认发货' }).click()
  await expect(parcel).toBeHidden()

  // The visitor's page was loaded before the order was shipped, so it is loaded again to fetch the
  // parcel's data.
  await visitor.reload()
  await expect(visitor.getByText(`海星速运 ${WAYBILL}`)).toBeVisible()
  await expect(visitor.getByText('已揽收')).toBeVisible()

  // 66.60 less 5 % commission, settled some seconds after shipping.
  await merchant.goto('/ec/merchant/settlement')
  // The label must stand at the start of the entry's text. Without `^`, an entry that mentions the
  // label further on would match too.
  const figure = (label: string) => merchant.locator('dl > div').filter({ hasText: new RegExp(`^${label}`) })
  // Commission is 3.33 on 66.60, which leaves 63.27. The settlement comes with a delay, so every
  // attempt loads the page again before it looks at the balance.
  await expect(async () => {
    await merchant.reload()
    await expect(figure('可提现余额')).toContainText('¥63.27', { timeout: 5000 })
  }).toPass()
  await merchant.getByRole('button', { name: '发起提现' }).click()
  // Withdraws the full balance, so the same amount identifies the entry among the withdrawals
  // below.
  await merchant.getByLabel('提现金额').fill('63.27')
  await merchant.getByLabel('收款账号').fill('6228480310087654321')
  await merchant.getByRole('button', { name: '提交申请' }).click()
  await expect(merchant.getByText('提现申请已提交')).toBeVisible()
  await expect(async () => {
    await merchant.reload()
    // The tab is chosen anew in each attempt, after the reload that fetches the current state of
    // the withdrawal.
    await merchant.getByRole('tab', { name: '提现记录' }).click()
    await expect(merchant.getByRole('listitem').filter({ hasText: '¥63.27' })).toContainText('已打款', {
      timeout: 5000,
    })
  }).toPass()
})
