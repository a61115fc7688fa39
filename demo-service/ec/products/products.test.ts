/*
 * Runs the real client API against the demo service and checks the shop's rules from both sides,
 * office and visitor. Each test signs in with callAs; passing on the service it returned switches
 * the user while keeping the data. Expected numbers and names come from the seed data, so changing
 * the seeds can break these tests.
 */
import { describe, expect, it } from 'vitest'
import { callAs } from '#testing'
import { ecModuleApi } from '@/core/api/ec/appearance'
import { ecNearbyApi } from '@/core/api/ec/nearby'
import { ecProductAdminApi, ecProductApi } from '@/core/api/ec/products'
import { ticketTypeApi } from '@/core/api/tickets'
import { pageRows } from '@/core/lib/paging'
import { products } from './productBook'

/**
 * Product ids follow the seed order, so 1 is the first seed.
 */
const DRIED_FISH = 1
/**
 * Ticket products are numbered 100 plus the type's id, so this is type 1. The same number is the
 * id of the ticket's only SKU.
 */
const ADULT_TICKET = 101
/**
 * Off the shelf (status 0), because a product can't be created on sale before it has a SKU.
 */
const product = {
  productName: '海盐焦糖',
  categoryCode: 'FOOD',
  price: 18,
  sortOrder: 0,
  status: 0,
}
/**
 * Prices are in yuan. The cost of 12 is the limit that the test of a too low price goes just
 * below.
 */
const sku = { skuName: '一罐', price: 26.5, originalPrice: 30, costPrice: 12, stock: 8 }

/**
 * Returns the first match on the office's page. Despite the "!", the result is undefined when
 * nothing matches, which the test of a deleted ticket type relies on.
 */
const findProduct = async (keyword: string) =>
  (await ecProductApi.managePage({ page: 1, size: 10, keyword })).list[0]!

describe('a shop product', () => {
  it('needs a SKU to go on sale, has the SKU’s price, and hides its cost from visitors', async () => {
    const service = await callAs('manager')
    const noSize = '该商品还没有规格，不能上架'
    // The rule must hold on each way to the shelf: creating, updating and the status routes of
    // both screens.
    await expect(ecProductApi.create({ ...product, status: 1 })).rejects.toThrow(noSize)
    await ecProductApi.create(product)
    const { productId, minPriceYuan } = await findProduct('焦糖')
    // Without SKUs, the product's own price of 18 is the minimum.
    expect(minPriceYuan).toBe(18)
    await expect(ecProductApi.update(productId, { ...product, status: 1 })).rejects.toThrow(noSize)
    await expect(ecProductApi.updateStatus(productId, 1)).rejects.toThrow(noSize)
    await expect(ecProductAdminApi.changeStatus(productId, 1)).rejects.toThrow(noSize)

    await ecProductApi.createSku(productId, sku)
    await ecProductApi.createSku(productId, { ...sku, skuName: '三罐', price: 72, originalPrice: null })
    // Once SKUs exist, the product's own 18 no longer counts; the range is that of the SKUs, 26.5
    // to 72.
    expect(await findProduct('焦糖')).toMatchObject({ minPriceYuan: 26.5, maxPriceYuan: 72 })
    const [small, large] = await ecProductApi.skus(productId)
    expect(small).toMatchObject({ costPriceYuan: 12 })
    await ecProductApi.updateStatus(productId, 1)

    await callAs('tourist01', service)
    const seen = await ecProductApi.detail(productId)
    // The original price shown is that of the cheapest SKU: 30 goes with 26.5.
    expect(seen).toMatchObject({ minPriceYuan: 26.5, originalMinPriceYuan: 30 })
    // Searching the whole JSON text catches a cost field at any depth, in the product as well as
    // in its SKU list.
    expect(JSON.stringify([seen, await ecProductApi.skus(productId)])).not.toContain('cost')

    await callAs('manager', service)
    // The product is on sale with two SKUs. The first may go; the second is then the last and must
    // stay.
    await ecProductApi.removeSku(small!.skuId)
    await expect(ecProductApi.removeSku(large!.skuId)).rejects.toThrow('最后一个规格')
  })

  it('shows its merchant with a masked phone number that can be dialled, as the list of shops does', async () => {
    await callAs('tourist01')
    const masked = { contactPhone: '139****0007', phoneCallable: 'tel:13900010007' }
    expect((await ecProductApi.detail(DRIED_FISH)).merchantCard).toMatchObject(masked)
    expect(await ecNearbyApi.detail(1)).toMatchObject(masked)
  })

  it('refuses a price below its cost, and keeps the old price', async () => {
    await callAs('manager')
    const [first] = await ecProductApi.skus(DRIED_FISH)
    // 11.99 is 1199 cents against a cost of 1200, the smallest step below the limit. The name is
    // left out, so the SKU's current one is used.
    const lower = { ...sku, skuName: undefined, price: 11.99 }
    await expect(ecProductApi.updateSku(first!.skuId, lower)).rejects.toThrow('售价不能低于成本价')
    expect((await ecProductApi.skus(DRIED_FISH))[0]).toEqual(first)
  })

  // Both galleries must end up the same: the old cover is dropped if there was one, and /b.jpg
  // stays behind the new cover.
  it.each([
    ['another', '/old.jpg', ['/old.jpg', '/b.jpg']],
    ['none', '', ['/b.jpg']],
  ])('puts a new cover first in its gallery, in place of %s', async (_, coverImage, images) => {
    const { world } = await callAs('manager')
    // Sets the cover and gallery directly in the store, so that the save below is the one step
    // under test.
    products(world.tenant(1)).change(DRIED_FISH, { coverImage, images })
    const whole = await ecProductAdminApi.detail(DRIED_FISH)
    // Sends back the whole detail record, as an edit form does, with the coordinates cleared to
    // empty strings, which must be accepted.
    await ecProductAdminApi.save({ ...whole, coverImage: '/new.jpg', longitude: '', latitude: '' })
    const { imagesJson } = await ecProductApi.detail(DRIED_FISH)
    expect(JSON.parse(imagesJson!)).toEqual(['/new.jpg', '/b.jpg'])
  })

  // "1x" matters because a lenient parse would read it as 1, the merchant the product already has.
  // The final id would then look right, so the test also expects the save to be rejected.
  it.each(['阿婆海味铺', '1x'])(
    'keeps its merchant when "%s" is sent as the merchant’s id',
    async (merchantId) => {
      await callAs('manager')
      const whole = await ecProductAdminApi.detail(DRIED_FISH)
      await expect(ecProductAdminApi.save({ ...whole, merchantId })).rejects.toThrow()
      expect((await ecProductAdminApi.detail(DRIED_FISH)).merchantId).toBe(1)
    },
  )
})

it('refuses changes to a ticket that its ticket type decides', async () => {
  await callAs('manager')
  const ticket = await findProduct('成人票')
  // Name and category match the ticket type, so changing just the subtitle is allowed.
  const same = { ...product, productName: '成人票', categoryCode: 'TICKET' }
  await ecProductApi.update(ticket.productId, { ...same, subtitle: '刷身份证入园' })
  expect((await findProduct('成人票')).subtitle).toBe('刷身份证入园')

  // Five different handlers refuse these calls, each with its own message, but all the messages
  // mention the ticket type, which is what the pattern looks for.
  for (const refused of [
    ecProductApi.update(ticket.productId, { ...same, productName: '大人票' }),
    ecProductApi.create(same),
    ecProductApi.updateSku(ADULT_TICKET, sku),
    ecProductApi.createSku(ADULT_TICKET, sku),
    ecProductApi.remove(ADULT_TICKET),
  ]) {
    await expect(refused).rejects.toThrow(/票型/)
  }
})

it('removes a ticket from the shop when its type is deleted', async () => {
  await callAs('manager')
  expect(await findProduct('夜游')).toBeDefined()
  // Nothing deletes the product at this moment. The next call of products(), made by the search
  // below, notices that the type is gone and drops its product.
  await ticketTypeApi.remove(6)
  expect(await findProduct('夜游')).toBeUndefined()
})

it('groups products as the home page does', async () => {
  await callAs('manager')
  const food = (await ecModuleApi.list()).find(({ moduleKey }) => moduleKey === 'food')!
  // A module that is switched off must keep its section, with the module's name and moduleEnabled
  // 0.
  await ecModuleApi.toggle(food.id, 0)
  const sections = await ecProductAdminApi.sections()
  // The names after the total are those of the home page modules, not of the categories: the
  // category TICKET is called 门票, its module 门票预约.
  expect(sections.map(({ name }) => name).slice(0, 3)).toEqual(['全部商品', '门票预约', '酒店民宿'])
  expect(sections.find(({ categoryCode }) => categoryCode === 'FOOD')).toMatchObject({
    name: '餐饮美食',
    moduleEnabled: 0,
    total: 6,
    onSale: 4,
  })
  expect(sections.find(({ categoryCode }) => categoryCode === 'TOUR')).toMatchObject({ noModule: true })
})

it('counts a review as pending until it is answered', async () => {
  await callAs('manager')
  const pendingFood = async () =>
    (await ecProductAdminApi.replyOverview()).find(({ categoryCode }) => categoryCode === 'FOOD')!.pending
  // A page size of 50 is meant to bring the pending reviews onto one page, so that a missing id
  // means answered rather than on a later page.
  const pending = async () => pageRows(await ecProductAdminApi.comments({ onlyPending: true, size: 50 }))
  const before = await pendingFood()
  const review = (await pending()).find(({ productName }) => productName === '黄鱼鲞礼盒')!
  await ecProductAdminApi.reply(review.id, '谢谢，冰袋已换成加厚的')
  // The overview and the list decide separately what is pending, so the test checks both after the
  // reply.
  expect(await pendingFood()).toBe(before - 1)
  expect((await pending()).map(({ id }) => id)).not.toContain(review.id)
})

it('shows visitors where a merchant is, but nothing of its account', async () => {
  await callAs('tourist01')
  const [first] = await ecProductApi.withMerchant({ categoryCode: 'FOOD' })
  expect(first!.merchant).toMatchObject({ merchantName: '阿婆海味铺', longitude: 121.9412 })
  // Matches parts of field names anywhere in the JSON, so a merchant record passed on whole would
  // fail here.
  expect(JSON.stringify(first)).not.toMatch(/bank|grant|settle|userId/)
})
