/*
 * Drives the product administration page as a manager, against a demo service whose records the
 * tests reach through `service.world`. Most tests open a dialog, type into it, change the same
 * record behind the page, save, and then check both the screen and the record. `network` cuts off,
 * delays or drops replies on the way. The records read from the world are live objects, so a
 * change to one reaches the service at once, and a save by the page shows up in it. The order
 * matters: a change that stands for a colleague or a sale has to come after the dialog has loaded.
 */
import { describe, expect, it, vi } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { products, skus } from '#demo/ec/products/productBook'
import { reviews } from '#demo/ec/reviewBook'
import { ecProductAdminApi } from '@/core/api/ec/products'

const PATH = '/ec/admin/product/section'
/**
 * Uploaded twice by one test: into a dialog that is closed before the reply, and into one that
 * stays open.
 */
const PNG = new File([new Uint8Array([0x89, 0x50, 0x4e, 0x47, 1, 2])], 'cover.png', { type: 'image/png' })

type Client = Awaited<ReturnType<typeof openClient>>

/**
 * The selector matches the name only in the product cell of the list, and the click is limited to
 * that table row, because other rows have an 编辑 as well.
 */
async function edit({ user }: Client, name: string) {
  const row = within((await screen.findByText(name, { selector: '.product div' })).closest('tr')!)
  await user.click(row.getByText('编辑'))
}

/**
 * Each SKU row repeats the same labels, so the index into the result is the index of the row.
 */
const inputs = (label: string) => screen.getAllByLabelText<HTMLInputElement>(label)
/**
 * `td span` leaves out the 保存 in the footer, which saves the product and not a row.
 */
const rowButton = (row: number) => screen.getAllByText('保存', { selector: 'td span' })[row]!

async function editPrices(client: Client, name: string) {
  await edit(client, name)
  await client.user.click(await screen.findByText('规格与价格'))
  // `getAllByLabelText` throws while there is no match, and `waitFor` retries after that too. The
  // tests index into `inputs` right after this, so the rows must exist.
  await waitFor(() => expect(inputs('售价(元)').length).toBeGreaterThan(0))
}

/**
 * `type` appends to what is there, so the field is emptied first.
 */
async function retype({ user }: Client, input: HTMLInputElement, text: string) {
  await user.clear(input)
  await user.type(input, text)
}

describe('SKU prices', () => {
  it('are saved per SKU, without restoring sold stock or losing unsaved text in other rows', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    const { user, service } = client
    await editPrices(client, '黄鱼鲞礼盒')
    const [single, double] = skus(service.world.tenant(1)).where(({ productId }) => productId === 1)
    // A sale after the form was loaded. The form still holds the old stock, which the save of the
    // price must not write back.
    single!.stock = 7
    await retype(client, inputs('售价(元)')[0]!, '86.5')
    await retype(client, inputs('售价(元)')[1]!, '160')
    await user.click(rowButton(0))

    // The row shows the sold stock only after it was loaded again, so this also waits for the save
    // to end.
    await waitFor(() => expect(inputs('库存')[0]!.value).toBe('7'))
    // 86.5 yuan are stored as 8650 cents; the original price was not typed and stays.
    expect(single).toMatchObject({ priceCent: 8650, originalCent: 10800, stock: 7 })
    // The reload merges the unsaved 160 back into the second row, while its record keeps 16800.
    expect(inputs('售价(元)')[1]!.value).toBe('160')
    expect(double!.priceCent).toBe(16800)

    // Saving the product doesn't save the rows: the 160 still pending makes the page point to the
    // tab instead.
    await user.click(screen.getByText('保存', { selector: 'footer span' }))
    await screen.findByText(/「规格与价格」里有内容还没有保存/)
  })

  it('keep the new price of the merchant and the stock sold meanwhile when the response is lost', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    const { user, network, service } = client
    await editPrices(client, '听潮海景房')
    const [room] = skus(service.world.tenant(1)).where(({ productId }) => productId === 8)
    // Two changes the page hasn't seen: a new price and one sold room. Only the stock is typed
    // below, so the price must survive the save.
    room!.priceCent = 49_900
    room!.stock -= 1
    await retype(client, inputs('库存')[0]!, '30')
    // The write of 30 gets through, its reply is dropped, and six more are sold before the page
    // reads the record again.
    network.intercept(`/api/v1/ec/sku/${room!.skuId}`, (pass) =>
      loseReply(pass).finally(() => (room!.stock -= 6)),
    )
    await user.click(rowButton(0))
    await screen.findByText('已保存')
    // 30 written minus 6 sold. For a raised stock `isSaved` asks only that it is above the earlier
    // one, so 24 can still count as saved.
    await waitFor(() => expect(inputs('库存')[0]!.value).toBe('24'))
    expect(room).toMatchObject({ stock: 24, priceCent: 49_900 })
  })

  it('show the new price of a colleague before it is overwritten', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    await editPrices(client, '黄鱼鲞礼盒')
    const [single] = skus(client.service.world.tenant(1)).where(({ productId }) => productId === 1)
    await retype(client, inputs('售价(元)')[0]!, '86')
    await retype(client, inputs('原价(元)')[0]!, '120')
    // The colleague changes one of the two edited fields. Only that one is a conflict.
    single!.priceCent = 9900
    await client.user.click(rowButton(0))
    await client.user.click(await screen.findByText('知道了'))
    // The colleague's 99 replaces the typed 86, and the unchanged record below shows that the
    // first click wrote nothing.
    expect(inputs('售价(元)')[0]!.value).toBe('99')
    expect(single!.originalCent).toBe(10_800)
    // The second click finds no conflict any more. It writes the typed original price of 120 and
    // leaves the price at 99.
    await client.user.click(rowButton(0))
    await screen.findByText('已保存')
    expect(single).toMatchObject({ priceCent: 9900, originalCent: 12_000 })
  })

  it('keep text typed into a row while it is being saved', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    const { user, network } = client
    await editPrices(client, '烤虾干')
    await retype(client, inputs('售价(元)')[0]!, '60')
    // Replaced by the resolver once the request is intercepted. Until then a call does nothing.
    let sendResponse = () => {}
    network.intercept('/api/v1/ec/sku/', async (pass) => {
      // Holds the request until the test has typed more, so the typing surely falls into the time
      // of the save.
      await new Promise<void>((resolve) => (sendResponse = resolve))
      return pass()
    })
    await user.click(rowButton(0))
    await user.type(inputs('原价(元)')[0]!, '88')
    sendResponse()
    await screen.findByText('已保存')
    // The 88 was not part of the finished save, so the row must still count as changed.
    await user.click(screen.getByText('保存', { selector: 'footer span' }))
    await screen.findByText(/「规格与价格」里有内容还没有保存/)
    expect(inputs('原价(元)')[0]!.value).toBe('88')
  })

  // Read as a number, "48.4元" would give null and so remove the saved cost price. "99.999" is a
  // number, but has three decimals.
  it.each([
    ['成本价(元)', '48.4元'],
    ['原价(元)', '99.999'],
  ])('are not saved while %s contains %s', async (label, typed) => {
    const client = await openClient(PATH, { as: 'manager' })
    await editPrices(client, '烤虾干')
    await retype(client, inputs(label)[0]!, typed)
    await client.user.click(rowButton(0))
    // Cuts the three characters "(元)" off the label: "成本价(元)" gives "成本价".
    await screen.findByText(`${label.slice(0, -3)}应为数字，最多两位小数`)
    expect(client.network.calls.filter((call) => call.startsWith('PUT'))).toEqual([])
  })

  it('stay as typed when the service refuses them as below cost', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    await editPrices(client, '黄鱼鲞礼盒')
    await retype(client, inputs('售价(元)')[0]!, '20')
    await client.user.click(rowButton(0))
    await screen.findByText('「单条 400g」的售价不能低于成本价')
    // A refused save must not reload the row over the typed text.
    expect(inputs('售价(元)')[0]!.value).toBe('20')
  })

  it('are deleted only with their own SKU', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    await editPrices(client, '黄鱼鲞礼盒')
    const allSkus = skus(client.service.world.tenant(1))
    const [single, double] = allSkus.where(({ productId }) => productId === 1)
    const before = allSkus.all().length
    // Index 1 is the row of `double`, the second SKU of this product.
    await client.user.click(screen.getAllByText('删除', { selector: 'td span' })[1]!)
    await screen.findByText(`删除规格「${double!.skuName}」？已售出的订单不受影响，但该规格将从游客端下架。`)
    await client.user.click(document.querySelector('.el-message-box .el-button--primary')!)
    await screen.findByText('规格已删除')
    // Counting the SKUs of all products shows that no other product lost one.
    expect(allSkus.all()).toHaveLength(before - 1)
    expect(allSkus.where(({ productId }) => productId === 1)).toEqual([single])
  })

  it('are added with the first SKU of a product', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    const { user } = client
    await editPrices(client, '烤虾干')
    // Clicked while the fields are empty, which must give a message and add nothing.
    await user.click(screen.getByText('添加'))
    await screen.findByText('规格名称必填')
    await user.type(screen.getByLabelText('新规格名称'), '500g')
    await user.type(screen.getByLabelText('新规格售价'), '108')
    await user.click(screen.getByText('添加'))
    await screen.findByText('规格已添加')
    // The price range of the product now reaches up to the new SKU.
    await screen.findByText('¥58 ~ 108')
  })
})

describe('the product dialog', () => {
  it('cannot save before the full record is loaded, and keeps fields without an input', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    const { user, network, service } = client
    // A spy without a replacement still calls the real method, so the record is saved as well as
    // the call recorded.
    const save = vi.spyOn(ecProductAdminApi, 'save')
    // Only the request for the full record fails. The list still loads, so the dialog opens with
    // incomplete data, and a save would lose the other fields.
    const reconnect = network.disconnect('/api/v1/ec/admin/product/8')
    await edit(client, '听潮海景房')
    const retry = await screen.findByText('重新加载')
    expect(screen.getByText('保存').closest('button')!.disabled).toBe(true)

    reconnect()
    await user.click(retry)
    // Typed at the end of the loaded subtitle. The result below has both parts, which proves that
    // the loaded text was used.
    await user.type(await screen.findByLabelText('副标题'), '！')
    await user.click(screen.getByText('保存'))
    await screen.findByText('已保存')
    expect(save).toHaveBeenCalledWith(expect.objectContaining({ merchantName: '听潮小筑民宿' }))
    // Apart from the subtitle, these are values nobody typed; they must come through the save as
    // they were.
    expect(products(service.world.tenant(1)).get(8)).toMatchObject({
      subtitle: '躺着看日出，含双早！',
      address: '望潮村 36 号',
      longitude: 121.9467,
      merchantId: 3,
      viewCount: 176,
    })
  })

  it('keeps fields that the merchant has changed since the dialog was opened', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    const { user, service } = client
    await edit(client, '紫菜虾皮汤料')
    await user.type(await screen.findByLabelText('购买须知'), '阴凉处存放')
    const product = products(service.world.tenant(1)).get(2)
    const changed = { status: 2, coverImage: '/new.jpg', brief: '一冲即鲜', detailContent: '<p>新</p>' }
    // Changes four fields the user hasn't touched, after the dialog has loaded the old values.
    Object.assign(product, changed)
    await user.click(screen.getByText('保存'))
    // The first save stops at this message. The form then takes over the new values, and only the
    // second save writes them together with the typed notice.
    await user.click(await screen.findByText('知道了'))
    await screen.findByDisplayValue('一冲即鲜')
    await user.click(screen.getByText('保存'))
    await screen.findByText('已保存')
    expect(product).toMatchObject({ ...changed, notice: '阴凉处存放' })
  })

  it.each([
    ['经度', '东经'],
    ['所属商家', '阿婆海味铺'],
  ])('opens the tab with the field %s when it is not a number', async (label, typed) => {
    const client = await openClient(PATH, { as: 'manager' })
    const { user, network } = client
    await edit(client, '听潮海景房')
    await user.click(await screen.findByText('位置与联系'))
    await retype(client, inputs(label)[0]!, typed)
    // Leaves the tab with the wrong value, so that saving has to open it again before it can focus
    // the field.
    await user.click(screen.getByText('基础与图文'))
    await user.click(screen.getByText('保存'))
    await waitFor(() => expect(document.activeElement).toBe(inputs(label)[0]))
    expect(network.calls.filter((call) => call.includes('/save'))).toEqual([])
  })

  it('cannot save during an upload, and ignores an upload that ends after it was closed', async () => {
    const client = await openClient(PATH, { as: 'manager' })
    const { user, network } = client
    let arrive = () => {}
    let hasArrived = false
    const undo = network.intercept('/api/v1/ec/image/upload', async (pass) => {
      await new Promise<void>((resolve) => (arrive = resolve))
      const reply = await pass()
      // Gives the page 50 ms to handle the reply. Without the delay, the checks that nothing
      // happened could run too early and pass for no reason.
      setTimeout(() => (hasArrived = true), 50)
      return reply
    })
    // Both look up the element on every call, because the dialog is opened for two different
    // products.
    const chooser = () => document.querySelector<HTMLInputElement>('.el-dialog [type=file]')!
    const cover = () => document.querySelector<HTMLImageElement>('.el-dialog img')!.src
    await edit(client, '烤虾干')
    await screen.findByText('上传封面')
    await user.upload(chooser(), PNG)
    expect(screen.getByText('保存').closest('button')!.disabled).toBe(true)
    await user.click(screen.getByText('取消'))
    // The first dialog has to be gone, or the next lookup could find its elements.
    await waitFor(() => expect(screen.queryByText('上传封面')).toBeNull())

    await edit(client, '海苔苔条酥')
    await screen.findByText('上传封面')
    const before = cover()
    // The upload begun for 烤虾干 ends while 海苔苔条酥 is open, and must not change the cover of the
    // latter.
    arrive()
    await waitFor(() => expect(hasArrived).toBe(true))
    expect(cover()).toBe(before)
    expect(screen.queryByText('封面已上传')).toBeNull()

    undo()
    // The counterpart: an upload that ends while its dialog is open does change the cover.
    await user.upload(chooser(), PNG)
    await screen.findByText('封面已上传')
    expect(cover()).not.toBe(before)
  })
})

it('lowers the number of open reviews after a reply', async () => {
  const { user } = await openClient(PATH, { as: 'manager' })
  // Waits for the first count, so that the 6 below is known to come from the reply.
  await screen.findByText('7', { selector: '.el-badge__content' })
  await user.click(screen.getByText('评论回复'))
  await user.type(await screen.findByLabelText('回复 老吴'), '谢谢，周末房已加装隔音帘')
  const reviewItem = within(screen.getByLabelText('回复 老吴').closest('li')!)
  await user.click(reviewItem.getByText('回复'))
  await screen.findByText('已回复')
  await screen.findByText('6', { selector: '.el-badge__content' })
  await screen.findByText('谢谢，周末房已加装隔音帘')
})

it('asks before an unfinished reply is lost, and before the reply of a colleague is overwritten', async () => {
  const { user, service } = await openClient(PATH, { as: 'manager' })
  await user.click(await screen.findByText('评论回复'))
  await user.type(await screen.findByLabelText('回复 老吴'), '抱歉')
  // Tries to close the panel with text in the field. 继续填写 keeps it open and the text in place.
  await user.keyboard('{Escape}')
  await user.click(await screen.findByText('继续填写'))
  const [review] = reviews(service.world.tenant(1)).where(
    ({ bizType, userName }) => bizType === 'PRODUCT' && userName === '老吴',
  )
  // Set after the reviews were loaded, so the page learns of it only when it reads them again.
  review!.replyContent = '已为您退还房费'
  const reviewItem = within(screen.getByLabelText('回复 老吴').closest('li')!)
  await user.click(reviewItem.getByText('回复'))
  await user.click(await screen.findByText('知道了'))
  await screen.findByText('已为您退还房费')
  expect(review!.replyContent).toBe('已为您退还房费')
  // The typed text stays in the field, so the user can still decide to send it.
  expect(screen.getByLabelText<HTMLInputElement>('回复 老吴').value).toBe('抱歉')
})

it('sends no reply when the current one can’t be read', async () => {
  const { user, network, service } = await openClient(PATH, { as: 'manager' })
  await user.click(await screen.findByText('评论回复'))
  await user.type(await screen.findByLabelText('回复 老吴'), '抱歉')
  const [review] = reviews(service.world.tenant(1)).where(
    ({ bizType, userName }) => bizType === 'PRODUCT' && userName === '老吴',
  )
  review!.replyContent = '已为您退还房费'
  // Fails the read of the current reply. Without it the page can't tell whether it would overwrite
  // one, so it must not send.
  network.disconnect('/api/v1/ec/admin/product/comments?')
  const reviewItem = within(screen.getByLabelText('回复 老吴').closest('li')!)
  await user.click(reviewItem.getByText('回复'))
  await screen.findAllByText(/无法连接到服务/)
  await network.answered()
  expect(review!.replyContent).toBe('已为您退还房费')
})

it('does not put a product on sale that went into review since the list was loaded', async () => {
  const { user, service } = await openClient(PATH, {
    as: 'manager',
    // Runs before the page loads, so that the list offers 上架 for this product.
    prepare: ({ service }) => {
      products(service.world.tenant(1)).get(3).status = 2
    },
  })
  const product = products(service.world.tenant(1)).get(3)
  const row = within((await screen.findByText('烤虾干', { selector: '.product div' })).closest('tr')!)
  const offer = row.getByRole('button', { name: '上架' })
  // The button found above belongs to the old status, and clicking it must not act on the new one.
  product.status = 4
  await user.click(offer)
  await screen.findByText(/^这条资料刚被别人修改，本次操作没有执行/)
  expect(product.status).toBe(4)
})
