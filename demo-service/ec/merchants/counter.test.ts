/*
 * Runs a merchant's calls against the demo service and looks at what visitors, the merchant and
 * the stored records show afterwards. Each test signs in as merchant01, whose shop is the record
 * with id 1, and may first change stored data through the helpers. Refusals are recognised in two
 * ways: by a part of the message where a rule for products stops the call, and by the code 30001
 * where the panel is closed.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { callAs } from '#testing'
import { ecMerchantApi, ecMerchantOpsApi as counter } from '@/core/api/ec/merchants'
import { ecProductApi } from '@/core/api/ec/products'
import type { MerchantGrant, MerchantShopWrite } from '@/core/records/ec/merchants'
import type { DemoService } from '../../index'
import { products, skus } from '../products/productBook'
import { merchants } from './merchantBook'

const GIFT_BOX = 1
/**
 * Belongs to another merchant, so a call for it must fail as if it didn't exist.
 */
const SOMEBODY_ELSES = 5

let service: DemoService
const scope = () => service.world.tenant(1)
const shop = () => merchants(scope()).get(1)
const grant = (fields: Partial<MerchantGrant>) => Object.assign(shop().grant, fields)
const prices = async () => (await ecProductApi.skus(GIFT_BOX)).map(({ priceYuan }) => priceYuan)

beforeEach(async () => {
  service = await callAs('merchant01')
})

describe("a merchant's products", () => {
  it('cost on the phone what the counter asks, all sizes the same', async () => {
    // null stands for all SKUs; an id, as in the second call, changes just that one.
    await counter.updatePrice(GIFT_BOX, null, 99.9)
    expect(await prices()).toEqual([99.9, 99.9])
    await counter.updatePrice(GIFT_BOX, (await ecProductApi.skus(GIFT_BOX))[1]!.skuId, 188)
    expect(await prices()).toEqual([99.9, 188])
  })

  it('show their new pictures and words on the phone', async () => {
    const [cover, ofOffice] = ['/api/v1/files/new', 'https://office.example/b.jpg']
    // Puts the office's picture on the product first, so that the merchant's call below sends back
    // an address that is already there.
    products(scope()).change(GIFT_BOX, { images: [ofOffice] })
    const words = { subtitle: '码头现晒', brief: '蒸十分钟上桌', detailContent: '<p>整条去内脏</p>' }
    await counter.updateProductContent(GIFT_BOX, { ...words, coverImage: cover, images: [ofOffice] })
    const { imagesJson, ...shown } = await ecProductApi.detail(GIFT_BOX)
    expect(shown).toMatchObject({
      subtitle: '码头现晒',
      coverImage: cover,
      detailContent: '<p>整条去内脏</p>',
    })
    expect(JSON.parse(imagesJson!)).toEqual([cover, ofOffice])
    const { sections } = (await counter.productsGrouped('黄鱼鲞'))!
    expect(sections![0]!.items![0]).toMatchObject({ ...words, images: [ofOffice] })
  })

  it('go from the shelf, and from the phone', async () => {
    // Read before the change, so that the test needs no fixed number of products: it only expects
    // one fewer.
    const { productOnline } = (await counter.overview())!.stats!
    // 2 takes the product off sale, 1 puts it on.
    await counter.toggleOnline(GIFT_BOX, 2)
    await expect(ecProductApi.detail(GIFT_BOX)).rejects.toMatchObject({ msg: '商品不存在或已下架' })
    expect(await counter.overview()).toMatchObject({ stats: { productOnline: productOnline - 1 } })
  })

  it.each<[string, string, () => void, () => Promise<unknown>]>([
    ['a price below cost', '成本价', () => {}, () => counter.updatePrice(GIFT_BOX, null, 60)],
    ['a price of nothing', '大于 0', () => {}, () => counter.updatePrice(GIFT_BOX, null, 0)],
    [
      "another merchant's product",
      '商品不存在',
      () => {},
      () => counter.updatePrice(SOMEBODY_ELSES, null, 500),
    ],
    [
      'a price that is the platform’s to set',
      '定价权',
      () => grant({ priceControl: 'PLATFORM' }),
      () => counter.updatePrice(GIFT_BOX, null, 99),
    ],
    [
      'a shelf that is the platform’s',
      '上下架',
      () => grant({ onlineControl: 'PLATFORM' }),
      () => counter.toggleOnline(GIFT_BOX, 2),
    ],
    [
      'a product without any size on the shelf',
      '还没有规格',
      () =>
        skus(scope())
          .where(({ productId }) => productId === GIFT_BOX)
          .forEach(({ skuId }) => skus(scope()).remove(skuId)),
      () => counter.toggleOnline(GIFT_BOX, 1),
    ],
    [
      'a picture that every visitor’s phone would ask a stranger for',
      '图片地址无效',
      () => {},
      () => {
        // With no texts and no images, only the cover can be the cause of the refusal.
        const words = { subtitle: null, brief: null, detailContent: null }
        return counter.updateProductContent(GIFT_BOX, {
          ...words,
          coverImage: 'https://a.example/b.png',
          images: [],
        })
      },
    ],
    [
      'a product that is still being audited',
      '审核',
      () => products(scope()).change(GIFT_BOX, { status: 4 }),
      () => counter.toggleOnline(GIFT_BOX, 1),
    ],
  ])('refuses %s', async (_, sentence, prepare, call) => {
    // Runs after beforeEach, so the change reaches the records of the current service. The rows
    // pass functions because service has no value yet when the table is built.
    prepare()
    await expect(call()).rejects.toMatchObject({ msg: expect.stringContaining(sentence) })
  })
})

describe('the back office', () => {
  it.each([
    ['products', () => counter.productsGrouped()],
    ['a price', () => counter.updatePrice(GIFT_BOX, null, 99)],
    ['the shop', () => counter.shop()],
    ['the recommendation', () => counter.applyHot()],
  ])('is closed for %s that the platform did not open', async (_, call) => {
    // Leaves open one panel that none of the four calls belongs to.
    grant({ panels: ['order'] })
    await expect(call()).rejects.toMatchObject({ code: 30001 })
  })
})

describe('the shop', () => {
  it('keeps what only the platform decides, whatever is sent, and its position when none is', async () => {
    // Keeps the number from before the call; reading shop() only afterwards would compare the new
    // value with itself.
    const { longitude } = shop()
    const body = { merchantName: '阿婆海味', images: [], settleRate: 0, hotRecommend: 0, userId: 9 }
    const saved = await counter.updateShop(body as unknown as MerchantShopWrite)
    // 8 and 1 are the stored values, which the zeros in the body must not replace.
    expect(saved).toMatchObject({ merchantName: '阿婆海味', longitude, settleRate: 8, hotRecommend: 1 })
    grant({ opsRemark: '常被投诉，下月复查' })
    const read = [await counter.shop(), await ecMerchantApi.me(), await counter.overview()]
    expect(JSON.stringify(read)).not.toContain('投诉')
    // The account in the store must still be 7, though the body sent 9.
    expect(shop().userId).toBe(7)
  })
})
