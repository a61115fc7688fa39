/*
 * Operates the checker page through its fields and buttons, in a client opened at a fixed time,
 * and reads the outcome from the status panel, the counters and the requests sent. Valid tickets
 * are sold through the API, after a shift has been opened. Scans are imitated by fast typing,
 * which lands in whatever element has the focus, so the focus has to be right before a code is
 * typed. Lost connections are staged with `network`, and spies on the API either replace a call or
 * just record it.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { openClient, screen, waitFor, within } from '#testing'
import { sellTickets } from '#testing/sales'
import { pretendShell } from '#testing/shell'
import { checkApi } from '@/core/api/checks'
import { deviceApi } from '@/core/api/devices'
import { shiftApi } from '@/core/api/shifts'
import type { VerifyRequest } from '@/core/records/checks'

const NOW = '2027-03-09 10:00'

const open = (as = 'gate01') => openClient('/checker', { as, now: NOW })
const scanField = () => screen.findByLabelText<HTMLInputElement>('二维码')
const panel = () => within(screen.getByRole('status'))
/**
 * Reads the node right after the label, so a figure is found only while its value directly follows
 * its name in the page.
 */
const figure = (name: string) => screen.getByText(name).nextSibling?.textContent

/**
 * Resolves once the page shows its device. Before that, a request could lack the expected
 * `deviceId`.
 */
const isIdentified = () => screen.findAllByText('ZJ-E01 · 东大门 1 号通道')

async function choose(user: { click: (element: Element) => Promise<void> }, label: string, option: RegExp) {
  await user.click(await screen.findByRole('combobox', { name: label }))
  await user.click(await screen.findByRole('option', { name: option }))
}

describe('the checker', () => {
  it('accepts a ticket only once', async () => {
    const { user } = await open()
    await shiftApi.open()
    const { qrcode, orderNo } = await sellTickets(2)
    // Finding the field is not enough: `keyboard` types into the focused element, and the focus
    // may arrive later.
    await waitFor(async () => expect(document.activeElement).toBe(await scanField()))
    await user.keyboard(`${qrcode}{Enter}`)
    await waitFor(() => panel().getByText('核验通过'))
    panel().getByText(/^票型：.+ · 2 张 · 剩余 0 次$/)
    screen.getByText(orderNo)

    vi.setSystemTime(new Date('2027-03-09T10:01'))
    await user.keyboard(`${qrcode}{Enter}`)
    await waitFor(() => panel().getByText('重复核验'))
    // The repeated scan adds to the total but to neither of the other figures: 2 checks, 1 passed,
    // 0 refused.
    expect(['今日核验', '放行', '拒绝'].map(figure)).toEqual(['2', '1', '0'])
  })

  it('sends the text of the field in use, and empties the field before the response arrives', async () => {
    const { user } = await open()
    // This promise never settles, so whatever the page does in this test happens without a
    // response.
    const sent = vi.spyOn(checkApi, 'verify').mockReturnValue(new Promise(() => {}))
    onTestFinished(() => sent.mockRestore())
    const code = await scanField()
    const number = screen.getByLabelText<HTMLInputElement>('号码')
    const button = screen.getByRole('button', { name: '核验' })
    await isIdentified()

    /** Pastes the text, because text that is typed as fast as in a test counts as a scan. */
    const fill = async (field: HTMLElement, text: string) => {
      await user.click(field)
      await user.paste(text)
    }
    // Without a text, Enter submits whatever the field still holds.
    const enter = async (field: HTMLElement, text = '') => {
      await (text ? fill(field, text) : user.click(field))
      await user.keyboard('{Enter}')
    }

    // Typed without pauses, so the page takes the number for a scan, unlike the pasted text of
    // `fill`.
    const scanInto = async (field: HTMLElement, idNo: string) => {
      await user.click(field)
      await user.keyboard(`${idNo}{Enter}`)
    }

    // The steps build on each other. 'TK1' is pasted into the code field, stays there while the
    // number field sends a phone number and is then submitted empty, and goes out with the later
    // Enter in the code field. The next Enter there sends nothing, because the field has been
    // emptied. A pasted ID number loses its spaces and gets a capital X. The same number scanned
    // into the code field is sent as a QR code instead.
    const steps: Array<[() => Promise<void>, VerifyRequest | undefined]> = [
      [() => user.click(screen.getByText('手机号')), undefined],
      [() => fill(number, '13900010009'), undefined],
      [() => user.click(button), { method: 'phone', phone: '13900010009' }],
      [() => fill(code, 'TK1'), undefined],
      [() => enter(number, '13900010010'), { method: 'phone', phone: '13900010010' }],
      [() => enter(number), undefined],
      [() => enter(code), { method: 'qrcode', qrcode: 'TK1' }],
      [() => enter(code), undefined],
      [() => user.click(screen.getByText('身份证号')), undefined],
      [() => enter(number, ' 110101 19900307123x'), { method: 'idcard', idNo: '11010119900307123X' }],
      [() => scanInto(number, '11010119900307123X'), { method: 'idcard', idNo: '11010119900307123X' }],
      [() => scanInto(code, '11010119900307123X'), { method: 'qrcode', qrcode: '11010119900307123X' }],
    ]
    for (const [act, request] of steps) {
      // Forgets the calls of earlier steps, so that the comparison also catches a request that is
      // sent twice.
      sent.mockClear()
      await act()
      expect(sent.mock.calls).toEqual(request ? [[{ ...request, offline: false, deviceId: 1 }]] : [])
    }
    expect([code.value, number.value]).toEqual(['', ''])
    expect(screen.getAllByText('请先扫码或输入票号 / 证件号').length).toBeGreaterThan(0)
  })

  it('keeps showing the newer result when an earlier check gets its response late', async () => {
    const { user, network } = await open()
    let release = () => {}
    // Holds the first check until `release` is called, and only then passes it on.
    const undo = network.intercept('/api/v1/check/verify', async (pass) => {
      await new Promise<void>((resolve) => (release = resolve))
      return pass()
    })
    await user.type(await scanField(), 'TP1.slow{Enter}')
    // Removed only after the first scan: that request stays held, while the next one goes through
    // normally.
    undo()
    await shiftApi.open()
    const { qrcode } = await sellTickets(1)
    await user.type(await scanField(), `${qrcode}{Enter}`)
    await waitFor(() => panel().getByText('核验通过'))
    release()
    // The counter proves that the late response was processed. Without this wait, the panel could
    // be read too early.
    await waitFor(() => expect(figure('拒绝')).toBe('1'))
    panel().getByText('核验通过')
    screen.getByText('禁止通行')
  })

  it('switches to offline checks while the service is unreachable', async () => {
    const { user, network } = await open()
    const sent = vi.spyOn(checkApi, 'verify')
    onTestFinished(() => sent.mockRestore())
    const reconnect = network.disconnect('/api/v1/check/verify')
    await user.type(await scanField(), 'https://example.com/not-a-ticket{Enter}')
    await waitFor(() => panel().getByText('核验异常'))
    screen.getByText('离线核验')
    expect(figure('拒绝')).toBe('1')

    reconnect()
    await user.type(await scanField(), 'https://example.com/not-a-ticket{Enter}')
    await waitFor(() => panel().getByText('禁止通行'))
    screen.getByText('网络正常')
    // The first request goes out as online, because the page learns of the lost connection only
    // from its failure. The second is still marked offline although the connection is back, since
    // only its response reveals that.
    expect(sent.mock.calls.map(([request]) => request.offline)).toEqual([false, true])
  })

  it('reports a fault, and shows the reported paper status', async () => {
    const { user, network } = await open()
    await isIdentified()
    await user.click(screen.getByRole('button', { name: '报故障' }))
    const send = await screen.findByRole('button', { name: '上报并派单' })
    await user.click(send)
    await screen.findByText('请选择故障编码')
    await choose(user, '故障编码', /^P001 缺纸/)
    await screen.findByText(/装入新纸卷/)
    await choose(user, '纸张状态', /缺纸/)

    const reconnect = network.disconnect('/api/v1/device/fault/report')
    await user.click(send)
    await screen.findByText(/^上报失败：/)
    reconnect()
    // The failed attempt leaves the form filled in, so the second click needs no new selection.
    await user.click(send)
    await screen.findByText(/^故障已上报，工单 JX\d+ 已派给石敢当$/)
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
    screen.getByText('缺纸', { selector: '.pill' })
  })

  it('can check tickets while it offers an update', async () => {
    // Has to come before the page opens, because `useUpdate` reads the version name as soon as it
    // is set up.
    onTestFinished(pretendShell())
    const { user } = await open('manager')
    // The first check must finish before the new version is published, or it could already find
    // that version.
    await screen.findByText('当前已是最新版本 v1.0.0')
    const update = { line: 'checker', version: '1.1.0', versionCode: 2, apkUrl: null, remark: null } as const
    await deviceApi.versionPublish({ ...update, force: true })

    await choose(user, '本机设备', /ZJ-M01/)
    const notice = within(await screen.findByRole('dialog', { name: '发现新版本' }))
    notice.getByText('当前 v1.0.0 → 最新 v1.1.0')
    expect(notice.queryByText('稍后再说')).toBeNull()
    expect(document.activeElement).toBe(await scanField())
    await user.keyboard('TP1.not-a-ticket{Enter}')
    await waitFor(() => panel().getByText('禁止通行'))

    await user.click(notice.getByText('知道了'))
    // Closing changes only the notice; `hasUpdate` stays true, so the hint remains.
    screen.getByText('有新版本')
    expect(screen.queryByRole('dialog')).toBeNull()
  })

  it('opens its own login page after signing out', async () => {
    const { user, router, auth } = await open()
    await user.click(await screen.findByRole('button', { name: '退出' }))
    await waitFor(() => expect(router.currentRoute.value.path).toBe('/login/checker'))
    expect(auth.isLogin).toBe(false)
  })
})
