/*
 * Drives the merchant's product page in a test client and checks its price changes, text editing,
 * sale status and panel lock. `open` starts a client for each page test and may alter the
 * merchant's grant first. The tests then act through the screen as a user would, and compare what
 * it shows with the recorded network calls or with the demo service's own records. Changing those
 * records directly stands for work done by someone else while the page is open. The tag table
 * alone needs no client.
 */
import { describe, expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { merchants } from '#demo/ec/merchants/merchantBook'
import { products, skus, type Sku } from '#demo/ec/products/productBook'
import type { MerchantGrant } from '@/core/records/ec/merchants'
import { textTags } from './productTexts'

/**
 * The grant is changed in `prepare`, so that the page finds it on its first load. Only the given
 * fields are overwritten; without an argument the demo grant stays as it is.
 */
const open = (grant: Partial<MerchantGrant> = {}) =>
  openClient('/ec/merchant/product', {
    as: 'merchant01',
    prepare: ({ service }) => {
      Object.assign(merchants(service.world.tenant(1)).get(1).grant, grant)
    },
  })

/**
 * Looks the card up anew on each call, so a call inside `waitFor` sees the current list. The name
 * is used as a pattern and may match just a part of the heading.
 */
const cardOf = async (name: string) =>
  within((await screen.findByRole('heading', { name: new RegExp(name) })).closest('li')!)

it.each([
  [{ brief: '鲜', detailContent: '' }, '缺详情'],
  [{ brief: '', detailContent: '' }, '缺卖点 缺详情'],
  [{ brief: '鲜', detailContent: '<p>晒</p>' }, '介绍完整'],
])('shows for the texts %j the tags %s', (texts, tags) => {
  expect(
    textTags(texts)
      .map(({ text }) => text)
      .join(' '),
  ).toBe(tags)
})

describe("a merchant's products", () => {
  it('get the same price for all SKUs only after a confirmation', async () => {
    const { user, network } = await open()
    const sent = () => network.calls.filter((call) => call.includes('/product/price'))
    const card = await cardOf('黄鱼鲞礼盒')
    card.getByText('¥88.00 ~ ¥168.00')
    await user.click(card.getByText('改价'))
    const price = await screen.findByLabelText('新售价（元）')
    const dialog = within(screen.getByRole('dialog'))
    // A refused price leaves the dialog open, so the field is cleared before each try. Otherwise
    // the new digits would be added to the old ones.
    const type = async (typed: string) => {
      await user.clear(price)
      await user.type(price, typed)
      await user.click(dialog.getByRole('button', { name: '改价' }))
    }

    await type('12.345')
    await screen.findByText('请输入大于 0 的价格（最多两位小数）')
    await type('0')
    await screen.findByText('售价必须大于 0')
    await type('99.5')
    await screen.findByText(/各规格的售价不同（¥88.00 ~ ¥168.00）/)
    // The question is on the screen, but nothing may have been sent yet. The request belongs to
    // the click that follows.
    expect(sent()).toEqual([])
    await user.click(screen.getByRole('button', { name: '确定' }))
    await screen.findByText('已改为 ¥99.50')
    await waitFor(async () => (await cardOf('黄鱼鲞礼盒')).getByText('¥99.50'))
  })

  it('get the same price only after a confirmation when a SKU was added meanwhile', async () => {
    const { user, service, network } = await open()
    const card = await cardOf('渔家晒鲞体验')
    const [{ productId }] = skus(service.world.tenant(1)).where(({ priceCent }) => priceCent === 6800) as [
      Sku,
    ]
    // The card is already on the screen when this SKU is added. The upper price in the question,
    // 24,000 cents or ¥240.00, therefore has to come from data read after that.
    skus(service.world.tenant(1)).add({ productId, skuName: '全家', priceCent: 24_000, stock: 4, status: 1 })
    await user.click(card.getByText('改价'))
    // Control+A selects the text in the field, so that 72 replaces it.
    await user.type(await screen.findByLabelText('新售价（元）'), '{Control>}a{/Control}72')
    await user.click(within(screen.getByRole('dialog')).getByRole('button', { name: '改价' }))
    await screen.findByText(/各规格的售价不同（¥68.00 ~ ¥240.00）/)
    expect(network.calls.filter((call) => call.includes('/product/price'))).toEqual([])
  })

  it('get the new price without a confirmation when the first try was saved but its response lost', async () => {
    const { user, network } = await open()
    await user.click((await cardOf('烤虾干')).getByText('改价'))
    await user.type(await screen.findByLabelText('新售价（元）'), '{Control>}a{/Control}72')
    // The service handles this request but the page gets no reply. After `reconnect` the same
    // click has to end in success, with no question in between.
    const reconnect = network.intercept('/api/v1/ec/merchant/ops/product/price', loseReply)
    const change = within(screen.getByRole('dialog')).getByRole('button', { name: '改价' })
    await user.click(change)
    await screen.findByText(/无法连接到服务/)
    reconnect()
    await user.click(change)
    await screen.findByText('已改为 ¥72.00')
  })

  it('keep a text changed by the platform when another one is edited, and ask before unsaved text is lost', async () => {
    const { user, service } = await open()
    await user.click((await cardOf('烤虾干')).getByText('图片与介绍'))
    await user.type(await screen.findByLabelText(/一句话卖点/), '一口一个鲜')
    const product = products(service.world.tenant(1)).get(3)
    // Written straight into the record while the dialog is open, so the form still holds the old
    // detail text.
    product.detailContent = '<p>办公室新写的</p>'
    // Escape would discard the typed text, so the page asks first. The answer chosen here keeps
    // the dialog and its text.
    await user.keyboard('{Escape}')
    await user.click(await screen.findByText('继续填写'))
    // The first save meets the platform's change: it ends in a notice, and the new detail text
    // appears in the form. Only the second save stores both texts.
    await user.click(screen.getByRole('button', { name: '保存' }))
    await user.click(await screen.findByText('知道了'))
    await screen.findByDisplayValue('<p>办公室新写的</p>')
    await user.click(screen.getByRole('button', { name: '保存' }))
    await screen.findByText('商品介绍已保存')
    expect(product).toMatchObject({ brief: '一口一个鲜', detailContent: '<p>办公室新写的</p>' })
  })

  it('show their texts as complete after they were saved', async () => {
    const { user } = await open()
    const card = await cardOf('烤虾干')
    await user.click(card.getByText('图片与介绍'))
    await user.type(await screen.findByLabelText(/一句话卖点/), '一口一个鲜')
    await user.click(screen.getByRole('button', { name: '保存' }))
    await screen.findByText('商品介绍已保存')
    // The lookup is repeated until the tag appears, as the list may be updated later than the
    // message.
    await waitFor(async () => (await cardOf('烤虾干')).getByText('介绍完整'))
  })

  it('are taken off sale after a confirmation', async () => {
    const { user } = await open()
    await user.click((await cardOf('烤虾干')).getByText('下架'))
    await screen.findByText('确定下架「烤虾干」吗？')
    await user.click(screen.getByRole('button', { name: '确定' }))
    await waitFor(async () => (await cardOf('烤虾干')).getByText('上架'))
  })

  it('cannot be priced or taken off sale when the platform controls that', async () => {
    await open({ priceControl: 'PLATFORM', onlineControl: 'PLATFORM' })
    const card = await cardOf('烤虾干')
    card.getByText('上下架 / 定价由平台统一管控')
    for (const name of ['下架', '改价'])
      expect(card.getByRole('button', { name })).toHaveProperty('disabled', true)
  })

  it('are locked until the platform grants the panel, and appear after a refresh', async () => {
    const { user, service } = await open({ panels: [] })
    await screen.findByText('该功能尚未对本店开通')
    // Granting the panel in the record doesn't reach the open page by itself; the click on refresh
    // makes it load again.
    merchants(service.world.tenant(1)).get(1).grant.panels = ['product']
    await user.click(screen.getByText('刷新'))
    await cardOf('烤虾干')
    expect(screen.queryByText('该功能尚未对本店开通')).toBeNull()
  })
})
