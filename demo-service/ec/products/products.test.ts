import { describe, expect, it } from 'vitest'
import { callAs } from '#testing'
import { ecModuleApi } from '@/core/api/ec/appearance'
import { ecProductAdminApi, ecProductApi } from '@/core/api/ec/products'
import { pageRows } from '@/core/lib/paging'

const DRIED_FISH = 1
const ADULT_TICKET = 101
const product = {
  productName: '海盐焦糖',
  categoryCode: 'FOOD',
  price: 18,
  sortOrder: 0,
  status: 1,
}
const sku = { skuName: '一罐', price: 26.5, originalPrice: 30, costPrice: 12, stock: 8 }

const found = async (keyword: string) =>
  (await ecProductApi.managePage({ page: 1, size: 10, keyword })).list[0]!

describe('a product of the office', () => {
  it('is sold at its default price, and then at those of its SKUs, whose cost no visitor learns', async () => {
    const service = await callAs('manager')
    await ecProductApi.create(product)
    const { productId } = await found('焦糖')
    expect(await ecProductApi.detail(productId)).toMatchObject({ minPriceYuan: 18, skuList: [] })

    await ecProductApi.createSku(productId, sku)
    await ecProductApi.createSku(productId, { ...sku, skuName: '三罐', price: 72, originalPrice: null })
    expect(await found('焦糖')).toMatchObject({ minPriceYuan: 26.5, maxPriceYuan: 72 })
    expect((await ecProductApi.skus(productId))[0]).toMatchObject({ costPriceYuan: 12 })

    await callAs('tourist01', service)
    const seen = await ecProductApi.detail(productId)
    expect(seen).toMatchObject({ minPriceYuan: 26.5, originalMinPriceYuan: 30 })
    expect(JSON.stringify([seen, await ecProductApi.skus(productId)])).not.toContain('cost')
  })

  it('is never sold below its cost; the old price stays', async () => {
    await callAs('manager')
    const [first] = await ecProductApi.skus(DRIED_FISH)
    const lower = { ...sku, skuName: undefined, price: 11.99 }
    await expect(ecProductApi.updateSku(first!.skuId, lower)).rejects.toThrow('售价不能低于成本价')
    expect((await ecProductApi.skus(DRIED_FISH))[0]).toEqual(first)
  })

  it('shows a new cover in its gallery too', async () => {
    await callAs('manager')
    const whole = await ecProductAdminApi.detail(DRIED_FISH)
    await ecProductAdminApi.save({ ...whole, coverImage: '/new.jpg', longitude: '', latitude: '' })
    const { imagesJson } = await ecProductApi.detail(DRIED_FISH)
    expect(JSON.parse(imagesJson!)[0]).toBe('/new.jpg')
  })
})

it('keeps a ticket as its type has it', async () => {
  await callAs('manager')
  const ticket = await found('成人票')
  const same = { ...product, productName: '成人票', categoryCode: 'TICKET' }
  await ecProductApi.update(ticket.productId, { ...same, subtitle: '刷身份证入园' })
  expect((await found('成人票')).subtitle).toBe('刷身份证入园')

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

it('groups products as the home page does', async () => {
  await callAs('manager')
  const food = (await ecModuleApi.list()).find(({ moduleKey }) => moduleKey === 'food')!
  await ecModuleApi.toggle(food.id, 0)
  const sections = await ecProductAdminApi.sections()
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
  const pending = async () => pageRows(await ecProductAdminApi.comments({ onlyPending: true, size: 50 }))
  const before = await pendingFood()
  const review = (await pending()).find(({ productName }) => productName === '黄鱼鲞礼盒')!
  await ecProductAdminApi.reply(review.id, '谢谢，冰袋已换成加厚的')
  expect(await pendingFood()).toBe(before - 1)
  expect((await pending()).map(({ id }) => id)).not.toContain(review.id)
})

it('tells visitors where a merchant is, and nothing of its account', async () => {
  await callAs('tourist01')
  const [first] = await ecProductApi.withMerchant({ categoryCode: 'FOOD' })
  expect(first!.merchant).toMatchObject({ merchantName: '阿婆海味铺', longitude: 121.9412 })
  expect(JSON.stringify(first)).not.toMatch(/bank|grant|settle|userId/)
})
