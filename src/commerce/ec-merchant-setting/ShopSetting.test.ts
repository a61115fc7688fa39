/*
 * Checks the shop settings page, from loading the record to saving it, and the conversion between
 * record and form. `open` prepares merchant 1, opens the page and adds two helpers: `shop` reads
 * the service's record, and `sent` counts the save requests. Tests wait for `loaded` before they
 * type, because the fields get their values only when the record has arrived. Lost replies and
 * changes by the platform are simulated at the network and in the record.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { loseReply, openClient, screen, waitFor } from '#testing'
import { merchants } from '#demo/ec/merchants/merchantBook'
import type { Merchant } from '#demo/ec/merchants/merchantBook'
import { formOf, writeOf } from './shopForm'

const PATH = '/api/v1/ec/merchant/ops/shop'

/**
 * `fields` are written to the record before the page opens. With `closed`, each call to the shop's
 * path is rejected, so that already the first load fails.
 */
async function open(fields: Partial<Merchant> = {}, closed = false) {
  const client = await openClient('/ec/merchant/setting', {
    as: 'merchant01',
    prepare: ({ service, network }) => {
      merchants(service.world.tenant(1)).change(1, fields)
      if (closed) network.intercept(PATH, () => Promise.reject(new TypeError('no connection')))
    },
  })
  const shop = () => merchants(client.service.world.tenant(1)).get(1)
  // Counts PUT requests only, since the page uses the same path for other calls too.
  const sent = () => client.network.calls.filter((call) => call === `PUT ${PATH}`).length
  return { ...client, shop, sent }
}

const field = (label: string) => screen.findByLabelText<HTMLInputElement>(label)
const save = () => screen.getByRole('button', { name: '保存设置' })

/** Waits until the record is loaded into the form. */
const loaded = () => waitFor(async () => expect((await field('商家名称')).value).toBe('阿婆海味铺'))

it.each([
  ['both', '121.5', ' 30.25 ', { longitude: 121.5, latitude: 30.25 }],
  ['one', '121.5', '', {}],
])('sends coordinates only when both are filled in: %s (%j and %j)', (_, longitude, latitude, place) => {
  // Spaces around a number are ignored: ' 30.25 ' is sent as 30.25. With 121.5 and an empty
  // latitude, neither coordinate is in the result, so that half a position is never sent.
  const { longitude: x, latitude: y } = writeOf({ ...formOf({}), longitude, latitude })
  expect({ longitude: x, latitude: y }).toEqual({ longitude: undefined, latitude: undefined, ...place })
})

describe('shop settings', () => {
  it('show changes made by the platform before saving, and keep all other fields', async () => {
    const { user, shop } = await open()
    await loaded()
    const { intro, longitude, contactPhone } = shop()
    await user.type(await field('店铺公告'), '雨天照常')
    shop().openTime = '07:00-12:00' // Changed by the platform meanwhile.
    await user.click(save())
    // The first save stops at a notice and puts the platform's opening hours into the form. The
    // second one then saves them together with the typed notice.
    await user.click(await screen.findByText('知道了'))
    expect((await field('营业时间')).value).toBe('07:00-12:00')
    await user.click(save())
    await screen.findByText(/^上次保存：/)
    expect(shop()).toMatchObject({
      notice: '雨天照常',
      openTime: '07:00-12:00',
      intro,
      longitude,
      contactPhone,
    })
  })

  it('stay on the screen after a save whose response was lost', async () => {
    const { user, network, shop } = await open()
    await loaded()
    await user.type(await field('店铺公告'), '雨天照常')
    // Loses the reply to the PUT only. Other calls to this path pass, so the page can still read
    // the record and find its text saved.
    network.intercept(PATH, (pass) => (network.calls.at(-1)!.startsWith('PUT') ? loseReply(pass) : pass()))
    await user.click(save())
    await screen.findByText(/^上次保存：/)
    await loaded()
    expect(shop().notice).toContain('雨天照常')
  })

  it('ask before a menu or a reload discards unsaved text', async () => {
    const { user, router } = await open()
    await loaded()
    await user.type(await field('店铺公告'), '雨天照常')
    // Both ways of leaving must ask. The question has to be gone before the next round, or its old
    // button could be found again.
    for (const way of ['订单管理', '刷新']) {
      await user.click(screen.getByText(way))
      await user.click(await screen.findByText('继续填写'))
      await waitFor(() => expect(screen.queryByText('继续填写')).toBeNull())
      expect((await field('店铺公告')).value).toContain('雨天照常')
    }
    await user.click(save())
    await screen.findByText(/^上次保存：/)
    await user.click(screen.getByText('订单管理'))
    await waitFor(() => expect(router.currentRoute.value.name).toBe('ec-merchant-order'))
  })

  it('accept no picture during a save, because it would be lost', async () => {
    const { user, network } = await open()
    await loaded()
    // The page opens the file chooser by a click on an input. The mock counts these clicks without
    // opening anything, and is removed even if the test fails.
    const chosen = vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(() => {})
    onTestFinished(() => chosen.mockRestore())
    const frame = document.querySelector('.picture-field .frame')!
    await user.click(frame)
    expect(chosen).toHaveBeenCalledTimes(1)

    let sendResponse = () => {}
    // Holds the save back until `sendResponse` is called, which gives the test time to click the
    // picture during the save.
    const reconnect = network.intercept(PATH, async (pass) => {
      await new Promise<void>((resolve) => (sendResponse = resolve))
      return pass()
    })
    await user.click(save())
    await user.click(frame)
    // Still the one click from before the save, so the second click on the frame had no effect.
    expect(chosen).toHaveBeenCalledTimes(1)
    reconnect()
    sendResponse()
    await screen.findByText('店铺资料已保存')
  })

  it.each([
    ['经度', '东经一百二十一', '经度应为 -180 到 180 的数字'],
    ['联系电话', '139****000', '请输入正确的联系电话'],
  ])('are not sent while %s contains %s', async (label, typed, message) => {
    const { user, sent } = await open()
    await loaded()
    await user.clear(await field(label))
    await user.type(await field(label), typed)
    await user.click(save())
    await screen.findByText(message)
    // The message comes from the form's own check, so no PUT may have been sent.
    expect(sent()).toBe(0)
  })

  it('cannot be saved before the record is loaded', async () => {
    await open({}, true)
    await screen.findByText('重新加载')
    // Without a record there is only the button to load again. Saving an empty form would
    // overwrite the shop's data.
    expect(screen.queryByRole('button', { name: '保存设置' })).toBeNull()
  })

  it('apply for the recommendation when the response is lost, and keep unsaved text', async () => {
    const { user, network } = await open({ hotRecommend: 0 })
    await loaded()
    await user.type(await field('店铺公告'), '还没写完')
    // The application reaches the service, but its reply is lost. The button must show the pending
    // state all the same, without the form losing its unsaved text.
    network.intercept('/api/v1/ec/merchant/ops/hot-apply', loseReply)
    await user.click(screen.getByRole('button', { name: '申请热度推荐' }))
    expect(await screen.findByRole('button', { name: '申请审核中' })).toHaveProperty('disabled', true)
    expect((await field('店铺公告')).value).toBe('还没写完')
  })

  it('take the position from the device, with six decimals', async () => {
    const { user } = await open()
    await loaded()
    // Answers at once with a fixed place. Its longitude 100.987654321 is cut to 100.987654, while
    // 30.5 gets no extra zeros.
    const getCurrentPosition = (found: (place: object) => void) =>
      found({ coords: { longitude: 100.987654321, latitude: 30.5 } })
    vi.stubGlobal('navigator', { ...navigator, geolocation: { getCurrentPosition } })
    await user.click(screen.getByText('获取定位'))
    await waitFor(async () => expect((await field('经度')).value).toBe('100.987654'))
    expect((await field('纬度')).value).toBe('30.5')
  })
})
