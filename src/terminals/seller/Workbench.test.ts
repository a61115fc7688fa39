/*
 * Tests what surrounds the sellers' pages: the shift status, signing out, the question before a
 * reload, and the dialog for peripherals. The first group compares the page with the cart and
 * shift stores, which must be empty after a sign-out. The second replaces browser features such as
 * the camera and the storage, to reach results that depend on the machine.
 */
import { describe, expect, it, vi } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'
import { shiftApi } from '@/core/api/shifts'
import { useCartStore } from '../shared/cart'
import { useShiftStore } from '../shared/shift'

/**
 * `dispatchEvent` returns false when a listener prevented the default, which is how a page asks
 * for the question. This works only with a cancelable event.
 */
const asksBeforeReload = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))

describe('the page frame of the sellers', () => {
  it('shows the existing shift when opening one fails because of it', async () => {
    const { user } = await openClient('/seller/flow', { as: 'seller01' })
    await waitFor(() => expect(screen.getByRole('status').textContent).toBe('未开班'))
    // Opens the shift behind the page's back, so the button is still there and its request must
    // fail.
    await shiftApi.open()
    await user.click(screen.getByRole('button', { name: '开班' }))
    await screen.findByText('当前已有进行中的班次')
    await screen.findByText('当班中 · 售票 0 张 / ¥0.00')
    expect(screen.queryByRole('button', { name: '开班' })).toBeNull()
  })

  it('removes shift and cart when the seller signs out', async () => {
    const { router, user } = await openClient('/seller/flow', { as: 'seller01' })
    await user.click(await screen.findByRole('button', { name: '开班' }))
    await screen.findByText('开班成功')
    // An open shift alone is no reason to ask; only lines in the cart are.
    expect(asksBeforeReload()).toBe(false)
    const cart = useCartStore()
    const line = cart.add({
      ticketTypeId: 1,
      name: '成人票',
      priceCent: 1,
      qty: 1,
      needRealname: 1,
      bookDate: '',
      slot: '',
    })

    await user.click(screen.getByRole('button', { name: /周小满/ }))
    expect(screen.getByRole('menuitem', { name: '景区管理后台' })).toHaveProperty('disabled', true)
    expect(asksBeforeReload()).toBe(true)
    // After signing out, nobody could find out whether these tickets were sold.
    line.unknown = true
    await user.click(screen.getByRole('menuitem', { name: '退出登录' }))
    await screen.findByText(/^「成人票」结果未知.*仍要退出登录吗？$/)
    // Two dialogs follow each other: this one about the unknown line, then the usual confirmation
    // with the shorter button 「退出」.
    await user.click(screen.getByRole('button', { name: '退出登录' }))
    await user.click(await screen.findByRole('button', { name: '退出' }))
    await waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/login/seller'))
    // The cart's own watcher keeps the lines when the user id becomes null, as after an expired
    // session. A deliberate sign-out therefore has to empty the cart separately.
    expect(cart.isEmpty).toBe(true)
    expect(asksBeforeReload()).toBe(false)
    expect(useShiftStore()).toMatchObject({ onDuty: false, shiftNo: '', loaded: false })
  })
})

describe('the dialog for peripherals', () => {
  async function openDevices() {
    const { user } = await openClient('/seller/flow', { as: 'seller01' })
    await user.click(await screen.findByRole('button', { name: '外设' }))
    await screen.findByText('售票端外设配置')
    // Queries are limited to one row, because the devices share the same button and status texts.
    const row = async (name: RegExp) => within(await screen.findByRole('row', { name }))
    return { user, row }
  }

  it('tests a reader with a scanned code, and stores the result on this machine', async () => {
    const { user, row } = await openDevices()
    const reader = await row(/^二维码阅读器/)
    await user.click(reader.getByRole('button', { name: '检测' }))
    // The reader types like a keyboard and ends with Enter. This code is rejected, while the
    // longer one below passes.
    await user.keyboard('TP1{Enter}')
    await reader.findByText('不可用')

    await user.click(reader.getByRole('button', { name: '检测' }))
    await user.keyboard('TP1.W27{Enter}')
    await screen.findByText('已接收到设备输入，该外设可用')
    await reader.findByText('可用')
    await user.click(screen.getByRole('button', { name: '保存配置' }))
    await screen.findByText('外设配置已保存在本机')
    // Only the tested device changes its status. The printer is stored with its defaults, although
    // nobody touched it.
    expect(JSON.parse(localStorage.getItem('tp_pos_devices')!)).toMatchObject({
      qrReader: { status: 'ok', model: 'USB-HID 扫码枪' },
      printer: { status: 'unknown', model: '系统默认打印机' },
    })
  })

  it('releases the camera when it is closed', async () => {
    const stop = vi.fn()
    // Replaces the tracks by one whose `stop` can be observed.
    const stream = Object.assign(new MediaStream(), { getTracks: () => [{ stop }] })
    vi.stubGlobal('navigator', {
      ...navigator,
      mediaDevices: { enumerateDevices: async () => [], getUserMedia: async () => stream },
    })
    const { user, row } = await openDevices()
    const camera = await row(/^摄像头/)
    await user.click(camera.getByRole('button', { name: '检测' }))
    await camera.findByText('可用')
    // The stream must keep running after a successful test and end only when the dialog closes.
    // Otherwise the camera would stay in use.
    expect(stop).not.toHaveBeenCalled()
    await user.click(screen.getByRole('button', { name: '关闭' }))
    await waitFor(() => expect(stop).toHaveBeenCalled())
  })

  it('stays open with an error when the settings can’t be stored', async () => {
    const { user } = await openDevices()
    // Keeps the real storage, because inside the stub the name `localStorage` would mean the stub,
    // and `getItem` would call itself forever.
    const storage = localStorage
    const full = () => {
      throw new DOMException('full', 'QuotaExceededError')
    }
    // Only writing fails. Reading still works, so the dialog can load its settings as usual.
    vi.stubGlobal('localStorage', { getItem: (key: string) => storage.getItem(key), setItem: full })
    await user.click(screen.getByRole('button', { name: '保存配置' }))
    await screen.findByText(/本机浏览器无法保存配置/)
    vi.stubGlobal('localStorage', storage)
    expect(screen.queryByText('外设配置已保存在本机')).toBeNull()
    // The dialog is still open, so the seller's entries are not lost with the failed attempt.
    screen.getByText('售票端外设配置')
  })
})
