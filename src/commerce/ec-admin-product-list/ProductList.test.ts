/*
 * Tests the product list from creating a product to putting it on and off sale, and the editing of
 * existing products. Several tests change the demo service's data directly, which stands for a
 * colleague or merchant acting while the page still shows older values. They then check both the
 * message on the page and the stored product. Putting on sale and taking off need a confirmation
 * whose button has the same label as the row's, so selectors tell the two apart.
 */
import { describe, expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { products, skus, type Product } from '#demo/ec/products/productBook'

const PATH = '/ec/admin/product/list'

async function rowOf(name: string) {
  return within((await screen.findByText(name, { selector: '.cell' })).closest('tr')!)
}

describe('the catalogue', () => {
  it('creates a product only once when the response is lost, and puts it on sale once it has a SKU', async () => {
    const { user, network, service } = await openClient(PATH, { as: 'manager' })
    await user.click(await screen.findByText('新建商品'))
    // Saving the empty form brings up the message about the name and leaves the dialog open.
    await user.click(await screen.findByText('保存'))
    await screen.findByText('请输入商品名称')
    await user.type(screen.getByLabelText('商品名称'), '海盐焦糖')
    await user.click(screen.getByLabelText('商品分类', { selector: '.el-dialog input' }))
    // The filter above the list may offer the same category, so the last match is taken, which
    // belongs to the select opened last.
    await user.click(
      (await screen.findAllByText('海味美食', { selector: '.el-select-dropdown__item span' })).at(-1)!,
    )
    const undo = network.intercept('/api/v1/ec/product', async (pass) => {
      // The path also matches other product requests, which pass unchanged. The interceptor
      // removes itself at the first creation, so only that response is lost.
      if (network.calls.at(-1) !== 'POST /api/v1/ec/product') return pass()
      undo()
      return loseReply(pass)
    })
    await user.click(screen.getByText('保存'))
    await screen.findByText('商品已创建')

    await user.type(screen.getByPlaceholderText('商品名称 / 副标题'), '焦糖{Enter}')
    // Exactly one match also proves that the product wasn't created twice.
    await screen.findByText('共 1 项')
    const row = await rowOf('海盐焦糖')
    row.getByText('草稿')
    const putOnSale = async () => {
      await user.click(row.getByText('上架'))
      await user.click(await screen.findByText('上架', { selector: '.el-message-box__btns span' }))
    }
    await putOnSale()
    await screen.findByText('该商品还没有规格，不能上架')
    const scope = service.world.tenant(1)
    const [{ productId }] = products(scope).where(({ productName }) => productName === '海盐焦糖') as [
      Product,
    ]
    // Adds the missing SKU directly to the service's data, so the same action that was refused
    // above now succeeds.
    skus(scope).add({ productId, skuName: '一罐', priceCent: 2600, stock: 8, status: 1 })
    await putOnSale()
    await screen.findByText('上架成功')
    await waitFor(async () => (await rowOf('海盐焦糖')).getByText('下架'))
    await user.click(row.getByText('下架'))
    await user.click(await screen.findByText('下架', { selector: '.el-message-box__btns span' }))
    // The button had this text too. Looking inside the tag makes sure that the status has changed.
    await row.findByText('下架', { selector: '.el-tag *' })
  })

  it('keeps a product off sale that its merchant has taken off meanwhile, and reports the change', async () => {
    const { user, service } = await openClient(PATH, { as: 'manager' })
    await user.click((await rowOf('紫菜虾皮汤料')).getByText('编辑'))
    await user.type(await screen.findByLabelText('封面图 URL'), '?v=2')
    const product = products(service.world.tenant(1)).get(2)
    // Changes status, subtitle and name in the service while the dialog still holds the earlier
    // values.
    Object.assign(product, { status: 2, subtitle: '新采头水紫菜', productName: '紫菜汤料' })
    await user.click(screen.getByText('保存'))
    await user.click(await screen.findByText('知道了'))
    // After the notice, the form shows the merchant's new subtitle, so the second save doesn't
    // bring the old one back.
    await screen.findByDisplayValue('新采头水紫菜')
    await user.click(screen.getByText('保存'))
    await screen.findByText('商品已更新')
    // The merchant's status and subtitle survive, and the cover keeps the "?v=2" that was typed
    // before the notice.
    expect(product).toMatchObject({
      status: 2,
      subtitle: '新采头水紫菜',
      coverImage: expect.stringMatching(/v=2$/),
    })
  })

  it('does not put a product on sale that went into review since the list was loaded', async () => {
    const { user, service } = await openClient(PATH, { as: 'manager' })
    const product = products(service.world.tenant(1)).get(2)
    // The list is loaded again with this status, so that the row offers to put the product on
    // sale.
    product.status = 2
    await user.click(await screen.findByText('查询'))
    const row = await rowOf('紫菜虾皮汤料')
    const offer = await row.findByRole('button', { name: '上架' })
    // The product goes into review after the button was rendered, so the click rests on an
    // outdated status.
    product.status = 4
    await user.click(offer)
    await user.click(await screen.findByText('上架', { selector: '.el-message-box__btns span' }))
    await screen.findByText(/^这条资料刚被别人修改，本次操作没有执行/)
    await user.click(screen.getByText('知道了'))
    expect(product.status).toBe(4)
    // The row shows the review status without another search, so the page has updated it after the
    // refusal.
    await row.findByText('审核中')
  })

  it('keeps the dialog open when the service refuses the product', async () => {
    const { user } = await openClient(PATH, { as: 'manager' })
    await user.type(await screen.findByPlaceholderText('商品名称 / 副标题'), '夜游{Enter}')
    await screen.findByText('共 1 项')
    await user.click((await rowOf('夜游潮音')).getByText('编辑'))
    // The text is appended to the existing name, which the service refuses to change for this
    // product.
    await user.type(await screen.findByLabelText('商品名称'), '（夏季）')
    await user.click(screen.getByText('保存'))
    await screen.findByText(/名称与分类取自票型/)
    // The typed name is still there after the refusal, so nothing has to be entered again.
    expect(screen.getByLabelText<HTMLInputElement>('商品名称').value).toBe('夜游潮音（夏季）')
  })
})
