/*
 * Runs the back office of one merchant against the demo service. `open` sets the merchant's rights
 * before the page loads, and the tests then work in a product or review row, checking the screen
 * and the stored record. Prices, stock and rights can change behind the page, so several tests
 * alter a record after loading and look at what the next click does.
 */
import { describe, expect, it } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'
import { merchants } from '#demo/ec/merchants/merchantBook'
import { skus } from '#demo/ec/products/productBook'
import { reviews } from '#demo/ec/reviewBook'
import type { MerchantGrant } from '@/core/records/ec/merchants'

const open = (grant: Partial<MerchantGrant> = {}) =>
  openClient('/ec/merchant/ops', {
    as: 'merchant01',
    prepare: ({ service }) => {
      // Changes only the given rights of merchant 1; the others keep their demo values.
      Object.assign(merchants(service.world.tenant(1)).get(1).grant, grant)
    },
  })

/**
 * Product names are in a `b` element, which keeps the same text elsewhere from matching.
 */
const rowOf = async (name: string) =>
  within((await screen.findByText(name, { selector: 'b' })).closest('tr')!)

describe("the merchant's back office", () => {
  it('changes a price in the row, but not to 0 or below cost', async () => {
    const { user, network } = await open()
    const row = await rowOf('烤虾干')
    const type = async (typed: string) => {
      const price = row.getByRole('spinbutton')
      await user.clear(price)
      await user.type(price, typed)
      await user.click(row.getByText('改价'))
    }
    await type('0')
    await screen.findByText('售价必须大于 0')
    // The 0 is stopped on the page, before any request for a price is sent.
    expect(network.calls.some((call) => call.includes('/product/price'))).toBe(false)
    await type('1')
    await screen.findByText(/售价不能低于成本价/)
    await type('61.5')
    await screen.findByText('已改为 ¥61.50')
  })

  it('asks before it overwrites a price that the platform has just changed', async () => {
    const { user, service } = await open()
    const row = await rowOf('烤虾干')
    const [sku] = skus(service.world.tenant(1)).where(({ productId }) => productId === 3)
    sku!.priceCent = 7200
    // Clicked without typing: the field still holds the old price, so sending it would undo the
    // 72.00.
    await user.click(row.getByText('改价'))
    await screen.findByText(/的售价刚被改为 ¥72.00/)
    await user.click(screen.getByText('取消'))
    // After cancelling, the field takes over the new price, so the next click starts from it.
    await waitFor(() => expect(row.getByRole<HTMLInputElement>('spinbutton').value).toBe('72.00'))
    expect(sku!.priceCent).toBe(7200)
  })

  it('updates the counts when a product is taken off sale', async () => {
    const { user } = await open()
    // The count is the element right after its label, and is read anew on each call.
    const online = async () => (await screen.findByText('在售')).nextElementSibling!.textContent
    const before = Number(await online())
    await user.click((await rowOf('烤虾干')).getByText('下架'))
    await screen.findByText('已下架', { selector: '.el-message__content' })
    await waitFor(async () => expect(Number(await online())).toBe(before - 1))
  })

  it('shows prices and rights that are controlled by the platform', async () => {
    await open({ priceControl: 'PLATFORM', onlineControl: 'PLATFORM', panels: ['product'] })
    const row = await rowOf('黄鱼鲞礼盒')
    // The anchors make the text the whole content of its element, so the price is shown plainly
    // and not as part of a longer text.
    row.getByText(/^88\.00 ~ 168\.00$/)
    row.getByRole('img', { name: '定价权归平台，如需调价请提交申请' })
    screen.getByText('平台统一定价')
    expect(row.getByRole('button', { name: '下架' })).toHaveProperty('disabled', true)
    // The reviews panel was not granted, so a message replaces the list.
    await screen.findByText('该功能尚未对本店开通')
  })

  it('shows that no panel was granted, and a locked page after the back office was disabled', async () => {
    const { user, service } = await open({ panels: [] })
    await screen.findByText(/尚未分配面板/)
    screen.getByText('未分配')
    // Withdraws access while the page is open. The refresh must lock it and remove the products.
    merchants(service.world.tenant(1)).get(1).grant.opsEnabled = 0
    await user.click(screen.getByText('刷新'))
    await screen.findByText('商家运营管理后台尚未开通')
    expect(screen.queryByText('我的商品')).toBeNull()
  })

  it('shows the photos of a review and its markup as plain text, and sends a reply', async () => {
    const { user, service } = await open()
    const content = '<img src=x onerror=alert(1)>好吃'
    // `Object.assign` returns the stored review itself, so `written` later shows the reply.
    // Without a score the row shows five stars.
    const written = Object.assign(reviews(service.world.tenant(1)).all()[0]!, {
      content,
      images: ['/files/dish.png'],
      score: undefined,
    })
    await user.click(await screen.findByText('商品评价'))
    // The review was changed after the page had begun to load, so the list is loaded again.
    await user.click(screen.getByText('刷新'))
    // Finds the tag as literal text. Rendered as markup, it would be an image and this text would
    // not exist.
    const review = within((await screen.findByText(content)).closest('tr')!)
    review.getByText('★★★★★')
    review.getByRole('img', { name: /评价图片/ })
    await user.click(review.getByText('回复'))
    await user.type(await screen.findByLabelText('回复内容'), '谢谢惠顾')
    await user.click(screen.getByText('发布回复'))
    await review.findByText('修改回复')
    expect(written).toMatchObject({
      replyContent: '谢谢惠顾',
      replyName: '阿婆海味铺',
    })
  })
})
