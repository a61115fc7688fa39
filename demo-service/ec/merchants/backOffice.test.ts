/*
 * Checks what a merchant may do in the back office by calling the client APIs against the demo
 * service as merchant01. Changes go in through backOffice, and results are read through the APIs
 * of visitors and merchant or from the stored records. The helpers reach into the world of the
 * running service, so a test can prepare a grant or a product status that only the platform
 * controls.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { callAs } from '#testing'
import { ecMerchantApi, ecMerchantOpsApi as backOffice } from '@/core/api/ec/merchants'
import { ecProductApi } from '@/core/api/ec/products'
import type { MerchantGrant, MerchantShopWrite } from '@/core/records/ec/merchants'
import type { DemoService } from '../../index'
import { products, skus } from '../products/productBook'
import { merchants } from './merchantBook'

const GIFT_BOX = 1
const OTHER_SHOPS_PRODUCT = 5

let service: DemoService
const scope = () => service.world.tenant(1)
const shop = () => merchants(scope()).get(1)
/**
 * Writes to the stored grant itself, so the next call already sees it. A list such as panels is
 * replaced, not merged.
 */
const grant = (fields: Partial<MerchantGrant>) => Object.assign(shop().grant, fields)
const prices = async () => (await ecProductApi.skus(GIFT_BOX)).map(({ priceYuan }) => priceYuan)

beforeEach(async () => {
  // The helpers read service only when called, so they work on the one set here. Tests below
  // change prices, SKUs and grants and count on starting from the seeded ones.
  service = await callAs('merchant01')
})

describe("a merchant's products", () => {
  it('get the price that the merchant sets, for all SKUs or for one', async () => {
    await backOffice.updatePrice(GIFT_BOX, null, 99.9)
    expect(await prices()).toEqual([99.9, 99.9])
    await backOffice.updatePrice(GIFT_BOX, (await ecProductApi.skus(GIFT_BOX))[1]!.skuId, 188)
    expect(await prices()).toEqual([99.9, 188])
  })

  it('show visitors the merchant’s new pictures and texts', async () => {
    const cover = '/api/v1/files/new'
    const ofOffice = 'https://office.example/b.jpg'
    // Gives the product a picture from another server, as if the office had set it. Sending the
    // same address back is accepted, while a cover from a.example is refused in the table below.
    products(scope()).change(GIFT_BOX, { images: [ofOffice] })
    const words = { subtitle: '码头现晒', brief: '蒸十分钟上桌', detailContent: '<p>整条去内脏</p>' }
    await backOffice.updateProductContent(GIFT_BOX, { ...words, coverImage: cover, images: [ofOffice] })
    const { imagesJson, ...shown } = await ecProductApi.detail(GIFT_BOX)
    expect(shown).toMatchObject({
      subtitle: '码头现晒',
      coverImage: cover,
      detailContent: '<p>整条去内脏</p>',
    })
    // Visitors get one list with the cover in front; the merchant's own view, checked next, keeps
    // images without it.
    expect(JSON.parse(imagesJson!)).toEqual([cover, ofOffice])
    const { sections } = (await backOffice.productsGrouped('黄鱼鲞'))!
    expect(sections![0]!.items![0]).toMatchObject({ ...words, images: [ofOffice] })
  })

  it('are hidden from visitors when the merchant takes them off sale', async () => {
    const { productOnline } = (await backOffice.overview())!.stats!
    await backOffice.toggleOnline(GIFT_BOX, 2)
    await expect(ecProductApi.detail(GIFT_BOX)).rejects.toMatchObject({ msg: '商品不存在或已下架' })
    expect(await backOffice.overview()).toMatchObject({ stats: { productOnline: productOnline - 1 } })
  })

  // Each row has the refused act, a part of the expected message, a preparation and the call. The
  // last two are functions because service is set only in beforeEach, after this table is built.
  it.each<[string, string, () => void, () => Promise<unknown>]>([
    ['a price below cost', '成本价', () => {}, () => backOffice.updatePrice(GIFT_BOX, null, 60)],
    ['a price of 0', '大于 0', () => {}, () => backOffice.updatePrice(GIFT_BOX, null, 0)],
    [
      "another merchant's product",
      '商品不存在',
      () => {},
      () => backOffice.updatePrice(OTHER_SHOPS_PRODUCT, null, 500),
    ],
    [
      'a price that only the platform can set',
      '定价权',
      () => grant({ priceControl: 'PLATFORM' }),
      () => backOffice.updatePrice(GIFT_BOX, null, 99),
    ],
    [
      'a change of status that only the platform can make',
      '上下架',
      () => grant({ onlineControl: 'PLATFORM' }),
      () => backOffice.toggleOnline(GIFT_BOX, 2),
    ],
    [
      'to put a product without a SKU on sale',
      '还没有规格',
      () =>
        skus(scope())
          .where(({ productId }) => productId === GIFT_BOX)
          .forEach(({ skuId }) => skus(scope()).remove(skuId)),
      () => backOffice.toggleOnline(GIFT_BOX, 1),
    ],
    [
      'a picture from a foreign server',
      '图片地址无效',
      () => {},
      () => {
        const words = { subtitle: null, brief: null, detailContent: null }
        return backOffice.updateProductContent(GIFT_BOX, {
          ...words,
          coverImage: 'https://a.example/b.png',
          images: [],
        })
      },
    ],
    [
      'to put a product on sale that is still being audited',
      '审核',
      () => products(scope()).change(GIFT_BOX, { status: 4 }),
      () => backOffice.toggleOnline(GIFT_BOX, 1),
    ],
  ])('are protected: the service refuses %s', async (_, sentence, prepare, call) => {
    prepare()
    await expect(call()).rejects.toMatchObject({ msg: expect.stringContaining(sentence) })
  })
})

describe('the back office', () => {
  it.each([
    ['products', () => backOffice.productsGrouped()],
    ['prices', () => backOffice.updatePrice(GIFT_BOX, null, 99)],
    ['the shop', () => backOffice.shop()],
    ['the recommendation', () => backOffice.applyHot()],
  ])('is closed for %s without the permission of the platform', async (_, call) => {
    grant({ panels: ['order'] })
    await expect(call()).rejects.toMatchObject({ code: 30001 })
  })
})

describe('the shop', () => {
  it('ignores fields that only the platform sets, and keeps its position if none is sent', async () => {
    const { longitude } = shop()
    // The last three fields aren't part of what a merchant may write, hence the cast below. No
    // coordinates are sent, so the longitude read above must come back.
    const body = { merchantName: '阿婆海味', images: [], settleRate: 0, hotRecommend: 0, userId: 9 }
    const saved = await backOffice.updateShop(body as unknown as MerchantShopWrite)
    expect(saved).toMatchObject({ merchantName: '阿婆海味', longitude, settleRate: 8, hotRecommend: 1 })
    grant({ opsRemark: '常被投诉，下月复查' })
    const read = [await backOffice.shop(), await ecMerchantApi.me(), await backOffice.overview()]
    // Searches the whole text of the three answers, so the office's remark would be found in any
    // field, however deep.
    expect(JSON.stringify(read)).not.toContain('投诉')
    expect(shop().userId).toBe(7)
  })
})
