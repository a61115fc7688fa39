/*
 * Drives the device monitor page as a manager against a demo service, from the rows of the device
 * and alarm tables to the repair dispatch dialog. Requests are disturbed in two ways: a lost reply
 * means that the service has acted but the page doesn't hear of it, and a disconnected path fails.
 * The tests then compare what the page reports with what the service has stored.
 */
import { expect, it } from 'vitest'
import { loseReply, openClient, screen, waitFor, within } from '#testing'
import { repairOrders } from '#demo/repairs/repairBook'

const PATH = '/admin/device-monitor'
const PAPER_LOW = 'P002'

/**
 * Waits until the code is shown, then limits further queries to its table row, because buttons
 * such as the dispatch button occur in several rows.
 */
const rowOf = async (code: string) => within((await screen.findByText(code)).closest('tr')!)
const alarmTab = () => screen.findByText(/^故障报警 \(/, { selector: '[role=tab]' })

// The alarm of S002 already has a repair order, so the service refuses the dispatch even with a
// phone number. That is why no message to this number may exist at the end.
it('asks for a phone number before it dispatches a repair, and marks an alarm as recovered', async () => {
  const { user, messages } = await openClient(PATH, { as: 'manager' })
  await user.click(await alarmTab())
  await user.click((await rowOf('S002')).getByText('派检修单'))
  await user.click(await screen.findByText('派单并通知'))
  await screen.findByText('请填写检修人员手机号，或先在设备台账登记维护人员手机号')
  await user.type(screen.getByLabelText('手机号'), '13900010021')
  await user.click(screen.getByText('派单并通知'))
  await screen.findByText(/^派单失败：该设备的同一故障已有工单/)
  await user.click(screen.getByText('取消'))

  await user.click((await rowOf('S002')).getByText('标记恢复'))
  await waitFor(async () => (await rowOf('S002')).getByText('已闭环'))
  await user.click(screen.getByLabelText('处理状态'))
  await user.click(await screen.findByRole('option', { name: '未处理' }))
  // The recovered alarm is closed, so the filter for unhandled alarms has to remove its row.
  await waitFor(() => expect(screen.queryByText('S002')).toBeNull())
  expect(messages.filter((line) => line.includes('13900010021'))).toEqual([])
})

it('dispatches a repair to the phone number entered, and only once when the response is lost', async () => {
  const { user, network, service } = await openClient(PATH, { as: 'manager' })
  network.intercept('/api/v1/device/repair/dispatch', loseReply)
  await user.click((await rowOf('DY-C01')).getByText('派检修单'))
  await user.type(await screen.findByLabelText('手机号'), '13900010021')
  await user.click(screen.getByText('派单并通知'))
  await screen.findByText(/已派发并通知检修人员$/)
  const orders = repairOrders(service.world.tenant(1)).where(({ faultCode }) => faultCode === PAPER_LOW)
  // For arrays, `toMatchObject` compares the length too, so a second order for the same fault
  // would fail here.
  expect(orders).toMatchObject([{ maintainerPhone: '13900010021' }])
})

it('shows the existing repair order when a dispatch failed', async () => {
  const { user, network } = await openClient(PATH, { as: 'manager' })
  network.disconnect('/api/v1/device/repair/dispatch')
  await user.click((await rowOf('ZZ-M01')).getByText('派检修单'))
  await user.type(await screen.findByLabelText('手机号'), '13900010021')
  await user.click(screen.getByText('派单并通知'))
  await screen.findByText(/目前没有查到刚才的操作/)
  await user.click(screen.getByText('知道了'))
  await screen.findByText(/^该设备的同一故障已有工单 JX\d+（石敢当，待接单）$/)
  expect(screen.queryByText(/已派发并通知检修人员$/)).toBeNull()
})

it('warns when a phone number is not on the staff list', async () => {
  const { user } = await openClient(PATH, { as: 'manager' })
  await user.click((await rowOf('ZZ-M01')).getByText('派检修单'))
  const phone = await screen.findByLabelText('手机号')
  await user.type(phone, '13900010021')
  expect(screen.queryByText(/不在检修人员台账中/)).toBeNull()
  // Only the last digit changes, from 1 to 9, which turns a listed number into an unknown one.
  await user.type(phone, '{Backspace}9')
  await screen.findByText(/不在检修人员台账中/)
})

it('clears the phone number when the selected repairer is replaced by another name', async () => {
  const { user } = await openClient(PATH, { as: 'manager' })
  await user.click((await rowOf('ZZ-M01')).getByText('派检修单'))
  const phone = await screen.findByLabelText<HTMLInputElement>('手机号')
  const name = screen.getByLabelText('检修人员')
  await user.type(name, '石')
  await user.click(await screen.findByRole('option', { name: '石敢当' }))
  await waitFor(() => expect(phone.value).toBe('13900010010'))
  await user.clear(name)
  await user.type(name, '林一舟')
  // A number left over from the selected repairer would send the message to the wrong person.
  expect(phone.value).toBe('')
})

// An empty table after a failed request must not look like a park without alarms, whichever of the
// two requests failed.
it.each(['/api/v1/device/monitor', '/api/v1/device/fault/list'])(
  'does not report "no alarms" when %s failed',
  async (path) => {
    await openClient(PATH, {
      as: 'manager',
      prepare: ({ network }) => {
        network.disconnect(path)
      },
    })
    await screen.findAllByText('无法连接到服务，请确认后端已启动')
    expect(screen.queryByText('当前没有故障报警')).toBeNull()
    expect(screen.queryByText('当前没有缺纸报警')).toBeNull()
  },
)

// All 120 devices are offline, so the filter removes none of them. With 50 rows a page, the second
// page starts at DY-50, and DY-0 can only reappear if the page number was reset.
it('returns to the first page when only abnormal devices are shown', async () => {
  const devices = Array.from({ length: 120 }, (_, index) => ({
    deviceId: index,
    sn: `DY-${index}`,
    online: false,
  }))
  const { user } = await openClient(PATH, {
    as: 'manager',
    prepare: ({ network }) => {
      network.intercept('/api/v1/device/list', async () => Response.json({ code: 0, data: devices }))
    },
  })
  await rowOf('DY-0')
  await user.click(await screen.findByLabelText('第 2 页'))
  await rowOf('DY-50')
  await user.click(screen.getByLabelText(/^只看异常/))
  await rowOf('DY-0')
})
