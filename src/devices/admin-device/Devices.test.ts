/*
 * Drives the device page as a manager against a demo service, through the list, the activation and
 * module dialogs and the spreadsheet import. The helpers read the service's own tables and its log
 * of calls, so a test can compare the screen with what was really saved or sent. Many tests change
 * a saved record behind the page's back, lose a reply or cut a connection, and then expect the
 * page to look up the real state instead of guessing or repeating a write.
 */
import * as XLSX from '@e965/xlsx'
import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { commands } from '#demo/devices/commands'
import { devices } from '#demo/devices/deviceBook'
import { loseReply, openClient, screen, removePermission, waitFor, within } from '#testing'

const PATH = '/admin/device'

type Opened = Awaited<ReturnType<typeof openClient>>

/**
 * The match is inexact because the serial number or MAC address can be part of a longer text in
 * its cell.
 */
const rowOf = async (sn: string) => within((await screen.findByText(sn, { exact: false })).closest('tr')!)
const button = (name: string | RegExp) => screen.getByRole('button', { name })
const savedDevices = ({ service }: Opened) => devices(service.world.tenant(1))
/**
 * Compares the end of each logged call, so a path followed by a query string isn't counted.
 */
const callsTo = (opened: Opened, path: string) => opened.network.calls.filter((call) => call.endsWith(path))

/** Selects an option of the dropdown opened last. */
const choose = async (user: Opened['user'], type: string) =>
  user.click((await screen.findAllByText(type, { selector: 'li span' })).at(-1)!)

/**
 * Waits for a known row, so that each test starts with a loaded list.
 */
const open = async () => {
  const opened = await openClient(PATH, { as: 'manager' })
  await rowOf('ZJ-E01')
  return opened
}

describe('the device list', () => {
  async function register({ user }: Opened, mac: string) {
    await user.click(screen.getByText('新增设备'))
    await user.click(await screen.findByLabelText('硬件 MAC'))
    await user.paste(mac)
    await user.type(screen.getByLabelText('设备位置'), '西门 3 号通道')
    // The list's filter has the same label, so the selector restricts the search to the dialog.
    await user.click(screen.getByLabelText('设备类型', { selector: '.el-dialog input' }))
    await choose(user, '翼闸')
    await user.click(button('保存'))
  }

  it('accepts a MAC address in any format, and shows the new device', async () => {
    const opened = await open()
    // Lower case, dots, a line break and outer spaces must all disappear: the saved address is
    // A4:83:E7:11:00:01.
    await register(opened, ' a483.e711\n.0001 ')
    const row = await rowOf('A4:83:E7:11:00:01')
    row.getByText('翼闸')
    row.getByText('MAC 未绑定')
    row.getByText('激活')
  })

  it('finds a new device after a lost response instead of registering it twice', async () => {
    const opened = await open()
    // Only the reply to the POST is lost. Other requests to this path pass, so the page can still
    // find out whether the device was saved.
    const isSent = () => opened.network.calls.at(-1)!.startsWith('POST')
    opened.network.intercept('/api/v1/device', (pass) => (isSent() ? loseReply(pass) : pass()))
    await register(opened, 'A483E7110001')
    await screen.findByText('设备已新增')
    await rowOf('A4:83:E7:11:00:01')
    expect(savedDevices(opened).where(({ mac }) => mac === 'A4:83:E7:11:00:01')).toHaveLength(1)
  })

  it('keeps fields that a colleague has changed since the list was loaded', async () => {
    const opened = await open()
    const device = savedDevices(opened).where(({ sn }) => sn === 'ZJ-E01')[0]!
    // Changes the service's record after the list was loaded. The dialog has to fetch the device
    // again, or saving would write the old location and firmware version back.
    Object.assign(device, { location: '东大门 9 号通道', fwVer: '9.9.9' })
    await opened.user.click((await rowOf('ZJ-E01')).getByText('编辑'))
    await screen.findByDisplayValue('东大门 9 号通道')
    await opened.user.type(screen.getByLabelText('品牌'), '二代')
    await opened.user.click(button('保存'))
    await screen.findByText('设备已更新')
    expect(savedDevices(opened).get(device.deviceId)).toMatchObject({
      location: '东大门 9 号通道',
      fwVer: '9.9.9',
      brand: expect.stringMatching(/二代$/),
    })
  })

  it('keeps the rows when a reload fails, but none of another type', async () => {
    const { network, user } = await open()
    // The connection stays cut while the type filter changes. Old rows may remain after a failed
    // refresh, but under a new filter they would be wrong, so they have to go even though no new
    // ones can be loaded.
    const reconnect = network.disconnect('/api/v1/device/onlineStat')
    await user.click(button('刷新'))
    await screen.findByText('无法连接到服务，请确认后端已启动')
    await rowOf('ZJ-E01')
    await user.click(screen.getByLabelText('设备类型', { selector: 'input' }))
    await choose(user, '手持机')
    await waitFor(() => expect(screen.queryByText(/ZJ-E01/)).toBeNull())
    reconnect()
    await user.click(screen.getByLabelText('只看离线'))
    await waitFor(() => expect(screen.queryByText(/SC-001/)).toBeNull())
    await rowOf('SC-002')
  })

  it('allows the activation without the permission to send commands', async () => {
    await openClient(PATH, {
      as: 'manager',
      prepare: ({ service }) => removePermission(service, 'device:cmd'),
    })
    const row = await rowOf('DK-M01')
    // The text is inside the button, so the disabled state has to be read from the enclosing
    // element.
    const isDisabled = (name: string) => row.getByText(name).closest('button')!.disabled
    expect([isDisabled('激活'), isDisabled('远程指令')]).toEqual([false, true])
  })

  it('returns to the previous page after the last row of a page was deleted', async () => {
    const { user, network } = await openClient(PATH, {
      as: 'manager',
      prepare({ service }) {
        const table = devices(service.world.tenant(1))
        const [first] = table.all()
        // Fills the table up to 51 devices, one more than a page holds. The serial number uses the
        // length before the row is added, so the last one is N50, alone on page 2. The copied id
        // is cleared so that the rows don't share it.
        while (table.all().length < 51)
          table.add({ ...first, deviceId: undefined, sn: `N${table.all().length}` })
      },
    })
    await user.click(await screen.findByText('2', { selector: '.number' }))
    // The first round cancels and the second confirms, so exactly one DELETE may be sent. Each
    // round waits until the question has gone, or the next one could find the old dialog.
    for (const answer of ['取消', '确定']) {
      await user.click((await rowOf('N50')).getByText('删除'))
      await screen.findByText('确认删除设备 N50？删除后该设备需重新登记才能接入。')
      await user.click(screen.getByText(answer))
      await waitFor(() => expect(screen.queryByText(/^确认删除设备/)).toBeNull())
    }
    // With 50 devices left there is no second page, and N49 is the last row of the first.
    await rowOf('N49')
    expect(network.calls.filter((call) => call.startsWith('DELETE'))).toHaveLength(1)
  })

  it('sends a heartbeat for a device without consuming its queued commands', async () => {
    const opened = await open()
    const row = await rowOf('SC-002')
    await opened.user.click(row.getByText('远程指令'))
    await opened.user.click(await screen.findByText('下发'))
    await screen.findByText('设备当前离线，指令将在设备上线后送达')
    await opened.user.click(row.getByText('心跳'))
    await waitFor(async () => (await rowOf('SC-002')).getByText('在线'))
    // The queued command must still be there for the device itself to collect.
    expect(commands(opened.service.world.tenant(1)).all()).toHaveLength(1)
  })
})

describe('the activation dialog', () => {
  // Activation takes two steps, binding and activating. In both cases the binding is saved before
  // the error appears, once with a failed second step and once with a lost reply to the first. The
  // retry must therefore continue after the binding.
  it.each([
    [
      'the activation failed',
      '/api/v1/device/activate',
      () => Promise.reject(new TypeError('no connection')),
    ],
    ['the response was lost', '/api/v1/device/bind', loseReply],
  ])('binds the MAC address only once when %s', async (_, path, act) => {
    const opened = await open()
    const { network, user } = opened
    await user.click((await rowOf('DK-M01')).getByText('激活'))
    await screen.findByText('2 / 9 已开通')
    const reconnect = network.intercept(path, act)
    await user.click(button('激活并开通 2 个模块'))
    await screen.findByText('无法连接到服务，请确认后端已启动')
    reconnect()
    // The address field disappears once the dialog knows that the MAC is bound. Only then is the
    // retry clicked.
    await waitFor(() => expect(screen.queryByPlaceholderText(/^如 A4:83/)).toBeNull())
    await user.click(button('激活并开通 2 个模块'))
    await waitFor(async () => (await rowOf('DK-M01')).getByText('MAC 已绑 · 模块 2 个'))
    expect(callsTo(opened, '/device/bind')).toHaveLength(1)
  })

  it('does not change modules that a colleague has selected meanwhile', async () => {
    const opened = await open()
    await opened.user.click((await rowOf('DK-M01')).getByText('激活'))
    await screen.findByText('2 / 9 已开通')
    const device = savedDevices(opened).where(({ sn }) => sn === 'DK-M01')[0]!
    // A colleague activates the device without any modules while the dialog still offers two.
    // Going on with the old selection would open both.
    Object.assign(device, { macBound: true, activated: true, modules: [] })
    await opened.user.click(button('激活并开通 2 个模块'))
    await screen.findByText(/^设备已经激活/)
    expect(device.modules).toEqual([])
  })

  it('shows the saved state of a module when the response was lost', async () => {
    const { network, user } = await open()
    await user.click((await rowOf('SC-001')).getByText('模块开通'))
    await screen.findByText('2 / 9 已开通')
    network.intercept('/api/v1/device/module/open', loseReply)
    await user.click(screen.getByLabelText('身份证读取'))
    // The click switches one of the two open modules off. The service did so although its reply
    // was lost, hence 1 and not 2.
    await screen.findByText('1 / 9 已开通')
  })

  it('ignores a late response for a device whose dialog was replaced', async () => {
    const { network, user } = await open()
    // Holds the first device's module list back until `sendResponse` is called, which happens
    // after the second device's list is shown.
    let sendResponse = () => {}
    const undo = network.intercept('/api/v1/device/module/list?deviceId=5', async (pass) => {
      await new Promise<void>((resolve) => (sendResponse = resolve))
      return pass()
    })
    await user.click((await rowOf('SC-001')).getByText('模块开通'))
    // Removes the interceptor for later requests. The one already held still waits for
    // `sendResponse`.
    undo()
    await user.click((await rowOf('ZZ-C01')).getByText('模块开通'))
    await screen.findByText('4 / 9 已开通')
    sendResponse()
    // There is no event to wait for when nothing should change, so the late response gets 50 ms to
    // do its damage.
    await new Promise((resolve) => setTimeout(resolve, 50))
    screen.getByText('4 / 9 已开通')
    expect(screen.queryByText('2 / 9 已开通')).toBeNull()
  })
})

describe('the import', () => {
  beforeEach(() => {
    // Puts the spreadsheet library on `window` for the import. It is removed after each test so
    // that none depends on an earlier one.
    window.XLSX = XLSX
  })
  afterEach(() => {
    delete window.XLSX
  })

  async function preview(opened: Opened, rows: object[]) {
    await opened.user.click(screen.getByText('Excel 批量导入'))
    await opened.user.click(await screen.findByText('我已填好，下一步'))
    await upload(opened, rows)
  }

  // Separate from `preview`, because a second file can be chosen while the dialog is still open.
  async function upload({ user }: Opened, rows: object[]) {
    const book = XLSX.utils.book_new(XLSX.utils.json_to_sheet(rows))
    const bytes = XLSX.write(book, { type: 'array', bookType: 'xlsx' }) as ArrayBuffer
    await screen.findByText('点击选择')
    await user.upload(
      document.querySelector<HTMLInputElement>('input[type=file]')!,
      new File([bytes], 'a.xlsx'),
    )
    await user.click(button('解析并预览'))
    await screen.findByText(/共解析/)
  }

  // Four hex digits complete the eight fixed ones to a MAC address of twelve: row 119 ends in
  // 0077.
  const hex = (number: number) => number.toString(16).padStart(4, '0')
  const sheet = (count: number) =>
    Array.from({ length: count }, (_, i) => ({
      位置: `${i} 号通道`,
      类型: '翼闸',
      MAC: `A483E722${hex(i)}`,
      序列号: `N${i}`,
      上线时间: '2026/10/1',
    }))

  it('imports all valid rows, with columns in any order, and lists the invalid ones', async () => {
    const opened = await open()
    const rows = sheet(120)
    // Three rows become invalid: a repeated serial number, an unknown type and a malformed
    // address. Row 61 stays valid, because a type may also be given as its code.
    rows[3]!.序列号 = 'N2'
    rows[60]!.类型 = '飞闸'
    rows[61]!.类型 = 'flap'
    rows[119]!.MAC = '西门'
    await preview(opened, rows)
    screen.getByText('仅预览前 50 行，导入将提交全部 120 行')
    await opened.user.click(button('确认导入 120 行'))
    await screen.findByText('导入完成，3 行失败')
    const lineOf = (reason: string) => within(screen.getByText(reason).closest('tr')!)
    lineOf('序列号 N2 已被其他设备使用').getByText('5')
    lineOf('设备类型「飞闸」不存在').getByText('62')
    lineOf('MAC 地址「西门」格式不正确，应为 12 位十六进制字符').getByText('121')
    await opened.user.click(button('完成'))
    await screen.findByText('成功导入 117 台设备')
    // 120 rows less the 3 invalid ones leave 117, including the one that gave the code.
    expect(savedDevices(opened).where(({ type }) => type === 'flap')).toHaveLength(117)
    expect(savedDevices(opened).all().at(-1)!.onlineTime).toBe('2026-10-01 00:00:00')
  })

  it('finds the imported devices when the response was lost', async () => {
    const opened = await open()
    await preview(opened, sheet(2))
    opened.network.intercept('/api/v1/device/import', loseReply)
    await opened.user.click(button('确认导入 2 行'))
    await screen.findByText('导入已完成')
    await rowOf('A4:83:E7:22:00:01')
  })

  // The first import saves N0 and rejects the other row. When the second import fails, N0 can
  // still be found in the service, but that proves nothing about this attempt.
  it('does not report a failed import as done because of rows imported before', async () => {
    const opened = await open()
    const rows = sheet(2)
    rows[1]!.类型 = '飞闸'
    await preview(opened, rows)
    await opened.user.click(button('确认导入 2 行'))
    await screen.findByText('导入完成，1 行失败')
    await opened.user.click(button('重新选择文件'))
    await upload(opened, sheet(2))
    opened.network.disconnect('/api/v1/device/import')
    await opened.user.click(button('确认导入 2 行'))
    await screen.findByText(/目前没有查到刚才的操作/)
    await opened.user.click(screen.getByText('知道了'))
    // The button has to be usable again, so that the import can be repeated.
    await waitFor(() => expect(button('确认导入 2 行')).toHaveProperty('disabled', false))
    expect(screen.queryByText('导入已完成')).toBeNull()
  })
})
