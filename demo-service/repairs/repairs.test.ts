/*
 * Runs the demo service through the app's own API clients and checks what happens to repair orders
 * and to the faults, devices, staff records and text messages tied to them. Before each test a new
 * service is created and the manager signs in; `signInAs` then switches the user on whose behalf
 * the following calls run. The service takes its time from the shared variable `now`, so a test
 * lets minutes or days pass by raising it. Steps within a test build on each other, because a
 * repair order accepts an action only in the right status.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { callAs, passwordOf } from '#testing'
import { deviceApi } from '@/core/api/devices'
import { repairOrderApi, repairStaffApi } from '@/core/api/repairs'
import { createDemoService, type DemoService } from '../index'

const MINUTE = 60_000
const KIOSK = 9
const DAY = 24 * 60 * MINUTE

let now: number
let service: DemoService
/**
 * Reads `service` when it is called, not when it is defined, so it also signs in to the service
 * that a nested `beforeEach` puts in place of the first one.
 */
const signInAs = (username: string) => callAs(username, service)
/**
 * Names no repairer, so the service has to find the one responsible for the device by itself.
 */
const dispatchWith = (faultCode: string | null) =>
  repairOrderApi.dispatch({
    deviceId: KIOSK,
    faultCode,
    faultId: null,
    maintainerName: null,
    maintainerPhone: null,
    remark: null,
  })

beforeEach(async () => {
  now = new Date('2027-03-09T22:00:00').getTime()
  // The clock is passed as a function over `now`. Passing the number itself would freeze the time,
  // and raising `now` later would have no effect.
  service = createDemoService({ password: passwordOf, now: () => now })
  await signInAs('manager')
})

/**
 * In these tests a fault has status 0 while it is open without an order, 1 once an order is
 * dispatched, 2 after a failed review and 3 when it is over.
 */
const faultOf = async (code: string) =>
  (await deviceApi.faultList()).find((fault) => fault.deviceId === KIOSK && fault.faultCode === code)

const kiosk = async () => (await deviceApi.list()).find(({ deviceId }) => deviceId === KIOSK)

/** Reports a fault of the kiosk and returns the id of its repair order. */
async function reportPaperFault() {
  await deviceApi.faultReport({
    deviceId: KIOSK,
    faultCode: 'P001',
    detail: '纸仓已空',
    paperStatus: 2,
    autoDispatch: true,
  })
  // The id comes from the list of waiting orders (status 0) that match the kiosk's serial number
  // or location. The list is sorted newest first, so the first entry is the order just dispatched.
  // The signed-in user must be allowed to see that list, which is why tests call this as the
  // manager.
  const [order] = await repairOrderApi.list({ status: 0, keyword: 'ZZ-C01' })
  return order!.orderId
}

describe('a repair', () => {
  it('updates the status of its fault, is closed by staff only, and counts once in the figures', async () => {
    await repairOrderApi.board() // Seeds the past orders before the clock moves on.
    // The figures at the end cover 10 March alone. Moving from the evening of 9 March to the next
    // one leaves the new order as the only one of that day.
    now += DAY
    await signInAs('manager')
    const orderId = await reportPaperFault()
    expect((await faultOf('P001'))?.status).toBe(1)

    await signInAs('repair01')
    now += 6 * MINUTE
    await repairOrderApi.confirm(orderId, { remark: '收到' })
    now += 10 * MINUTE
    await repairOrderApi.report(orderId, { stage: 'START', content: '已到场，开始检修' })
    const finish = { stage: 'FINISH', content: '已补纸', repairResult: 'FIXED' } as const
    now += 10 * MINUTE
    await repairOrderApi.report(orderId, finish)
    // Finishing with the result FIXED resets the device at once, before anybody has reviewed the
    // repair.
    expect((await kiosk())?.paperStatus).toBe(0)

    await signInAs('manager')
    await repairOrderApi.verify(orderId, { pass: false, remark: '仍卡纸' })
    expect((await faultOf('P001'))?.status).toBe(2)
    await signInAs('repair01')
    now += 10 * MINUTE
    // A failed review puts the order back into repair, so the repairer can finish it a second time
    // without confirming or starting again.
    await repairOrderApi.report(orderId, finish)
    await signInAs('manager')
    await repairOrderApi.verify(orderId, { pass: true, remark: null })
    // The order is closed by now, so another review is refused. The message names the user and the
    // status of the last step in the order's log.
    await expect(repairOrderApi.verify(orderId, { pass: false, remark: null })).rejects.toThrow(
      '工单已由沈知远更新为「已关闭」',
    )

    expect((await faultOf('P001'))?.status).toBe(3)
    expect((await kiosk())?.faultCode).toBeUndefined()
    // Dispatched at 22:00 and confirmed at 22:06, which gives 6 minutes of response. Started at
    // 22:16 and finished for good at 22:36, which gives 20 minutes of repair, including the failed
    // attempt. That failed review also makes the first fix rate 0, although the order is closed
    // and the finish rate is 100.
    const stats = await repairStaffApi.stats({ from: '2027-03-10', to: '2027-03-10' })
    expect(stats?.rows).toMatchObject([
      {
        name: '石敢当',
        registered: true,
        totalCount: 1,
        closedCount: 1,
        finishRate: 100,
        firstFixRate: 0,
        avgResponseMin: 6,
        avgRepairMin: 20,
      },
    ])
  })

  it('doesn’t hide that the device has run out of paper again before the review', async () => {
    const orderId = await reportPaperFault()
    await signInAs('repair01')
    await repairOrderApi.confirm(orderId, { remark: null })
    await repairOrderApi.report(orderId, { stage: 'START', content: null })
    await repairOrderApi.report(orderId, { stage: 'FINISH', content: null, repairResult: 'FIXED' })
    // The paper runs out after the repair has reset the status but before the review. If passing
    // the review reset the device again, the 2 expected below would turn into 0.
    await deviceApi.statusReport({ deviceId: KIOSK, paperStatus: 2, paperRemain: 0, printerStatus: 1 })
    await signInAs('manager')
    await repairOrderApi.verify(orderId, { pass: true, remark: null })
    expect((await kiosk())?.paperStatus).toBe(2)
  })

  it('is open only to its own repairer, who can’t skip a step', async () => {
    const orderId = await reportPaperFault()
    await signInAs('repair01')
    const finish = { stage: 'FINISH', content: null, repairResult: 'FIXED' } as const
    // FINISH needs an order under repair, but this one still waits to be confirmed, and the
    // refusal names that status.
    await expect(repairOrderApi.report(orderId, finish)).rejects.toThrow('「待接单」')

    await signInAs('manager')
    // The first order must be cancelled, since a second one for the same device and fault would be
    // refused as a duplicate.
    await repairOrderApi.cancel(orderId)
    const { orderNo } = (await repairOrderApi.dispatch({
      deviceId: KIOSK,
      faultCode: 'P001',
      faultId: null,
      remark: null,
      maintainerName: '罗半山',
      maintainerPhone: null,
    }))!
    const [order] = await repairOrderApi.list({ keyword: orderNo })
    // The dispatch gave only a name. Staff number and phone number were filled in from the staff
    // list.
    expect(order).toMatchObject({ maintainerNo: 'JX002', maintainerPhone: '13900010021' })
    await signInAs('repair01')
    expect((await repairOrderApi.mine()).map((one) => one.orderNo)).not.toContain(orderNo)
    // To another repairer the order seems not to exist, so the message doesn't give away its
    // status.
    await expect(repairOrderApi.confirm(order!.orderId)).rejects.toThrow('工单不存在')
  })

  it('can be urged only every five minutes', async () => {
    const orderId = await reportPaperFault()
    expect(await repairStaffApi.urge(orderId)).toMatchObject({ urged: true, urgeCount: 1 })
    now += 4 * MINUTE
    expect(await repairStaffApi.urge(orderId)).toMatchObject({ urged: false, urgeCount: 1 })
    // Six minutes after the first accepted call, but only two after the refused one. It succeeds
    // because a refused call doesn't restart the five minutes.
    now += 2 * MINUTE
    expect(await repairStaffApi.urge(orderId)).toMatchObject({ urged: true, urgeCount: 2 })
  })

  it('is ordered only once for a device and fault, and adds a fault that staff have noticed', async () => {
    await dispatchWith('S001')
    expect(await faultOf('S001')).toMatchObject({ source: 'MANUAL', status: 1 })
    await expect(dispatchWith('S001')).rejects.toThrow('无需重复派单')
    // An order without a fault code doesn't count as a duplicate of the one for S001, so two
    // waiting orders are expected.
    await dispatchWith(null)
    expect(await repairOrderApi.list({ keyword: 'ZZ-C01', status: 0 })).toHaveLength(2)
  })
})

it('gives every repair order a unique number', async () => {
  await dispatchWith('S001')
  // The list holds the seeded past orders as well, so the new number is compared with theirs, too.
  const numbers = (await repairOrderApi.list()).map(({ orderNo }) => orderNo)
  expect(new Set(numbers).size).toBe(numbers.length)
})

describe('the repairer of an automatic order', () => {
  const messages: string[] = []
  beforeEach(async () => {
    // Empties the array in place, because the `sendSms` callback and the tests share this one
    // array.
    messages.length = 0
    // Runs after the outer `beforeEach` and replaces its service with one that records text
    // messages. The new service has no signed-in user yet, hence the second sign-in.
    service = createDemoService({
      password: passwordOf,
      now: () => now,
      sendSms: (line) => messages.push(line),
    })
    await signInAs('manager')
  })

  const assign = async (maintainer: string) => {
    const { type, mac, sn, location } = (await deviceApi.list()).find(({ deviceId }) => deviceId === KIOSK)!
    // Saving takes the whole device, so the current values are read first and sent back with only
    // the maintainer replaced.
    await deviceApi.save({ id: KIOSK, type, mac: mac!, sn, location: location!, maintainer })
  }
  const change = async (name: string, changes: { phone?: string; status?: number }) => {
    const member = (await repairStaffApi.staffList()).find((one) => one.name === name)!
    const { id, staffNo, duty, phone, status } = member
    // `changes` is spread last so that it overrides the current values of the member.
    await repairStaffApi.staffSave({
      id,
      staffNo: staffNo!,
      name,
      duty: duty!,
      phone: phone!,
      remark: '',
      status: status!,
      ...changes,
    })
  }

  it.each([
    ['is the one who was assigned to the device last', () => assign('罗半山'), '13900010021'],
    [
      'is notified on the phone number of the staff list',
      () => change('石敢当', { phone: '13900010077' }),
      '13900010077',
    ],
  ])('%s', async (_, prepare, phone) => {
    // Must happen before the fault is reported, because the repairer is chosen when the order is
    // dispatched.
    await prepare()
    await reportPaperFault()
    // Comparing with a list of one entry also proves that nobody else was told about the new
    // order.
    expect(messages.filter((line) => line.includes('新的检修工单'))).toEqual([
      expect.stringContaining(`短信 → ${phone}：`),
    ])
  })

  it.each([
    ['has left', () => change('石敢当', { status: 0 })],
    ['is not in the staff list', () => assign('林一舟')],
  ])('is missing when the assigned person %s, and the fault stays open', async (_, prepare) => {
    await prepare()
    const reply = await deviceApi.faultReport({
      deviceId: KIOSK,
      faultCode: 'P001',
      detail: '纸仓已空',
      paperStatus: 2,
      autoDispatch: true,
    })
    // The report itself succeeds and the fault is recorded. Only the order is left out, and the
    // tip in the reply says so.
    expect(reply?.tip).toContain('没有找到在职的维护人员')
    expect((await faultOf('P001'))?.status).toBe(0)
    expect(messages).toEqual([])
  })
})

it('resets the paper status of a printer only when its last paper fault is recovered', async () => {
  await reportPaperFault()
  await deviceApi.faultReport({
    deviceId: KIOSK,
    faultCode: 'P003',
    detail: null,
    paperStatus: 3,
    autoDispatch: true,
  })
  const recover = (faultCode: string) =>
    deviceApi.faultRecover({ deviceId: KIOSK, faultCode, note: '后台标记恢复' })
  await recover('P001')
  // P003 is still open, so the kiosk keeps the paper status 3 that this fault reported.
  expect((await kiosk())?.paperStatus).toBe(3)
  await recover('P003')
  expect((await kiosk())?.paperStatus).toBe(0)
})

it('cancels the repair order of a fault that staff mark as recovered', async () => {
  const orderId = await reportPaperFault()
  await deviceApi.faultRecover({ deviceId: KIOSK, faultCode: 'P001', note: '后台标记恢复' })
  expect((await faultOf('P001'))?.status).toBe(3)
  expect((await repairOrderApi.detail(orderId)).status).toBe(5)
})

it('adds one fault for an offline device, and ends it when the device is online again', async () => {
  await deviceApi.heartbeat({ deviceId: KIOSK })
  now += 2 * MINUTE
  await deviceApi.scanOffline()
  // The second scan finds the device still offline and must not add another alarm; the list below
  // may hold exactly one.
  await deviceApi.scanOffline()
  const alarms = (await deviceApi.faultList()).filter(({ deviceId }) => deviceId === KIOSK)
  expect(alarms).toMatchObject([{ faultCode: 'N001', source: 'SYSTEM', status: 0 }])
  await deviceApi.heartbeat({ deviceId: KIOSK })
  await deviceApi.scanOffline()
  expect((await faultOf('N001'))?.status).toBe(3)
})

it('refuses duplicate staff and phone numbers, and to delete a repairer with open orders', async () => {
  const [first] = await repairStaffApi.staffList()
  const member = { id: null, staffNo: 'JX009', name: '林一舟', duty: '', remark: '', status: 1 }
  await expect(repairStaffApi.staffSave({ ...member, phone: first!.phone! })).rejects.toThrow(
    '该手机号已登记',
  )
  await expect(
    repairStaffApi.staffSave({ ...member, staffNo: 'JX001', phone: '13900010044' }),
  ).rejects.toThrow('工号 JX001 已存在')
  // The three seeded members and this one make four, so the two refused attempts have left nothing
  // behind.
  await repairStaffApi.staffSave({ ...member, phone: '13900010044' })
  expect(await repairStaffApi.staffList()).toHaveLength(4)
  // This test dispatches nothing itself: the open order that prevents the deletion is among the
  // seeded ones.
  await expect(repairStaffApi.staffDelete(first!.id)).rejects.toThrow('未关闭的工单')
})

it('updates the open orders of a repairer whose phone number changes, and still finds the repairer for new ones', async () => {
  const before = await reportPaperFault()
  const [member] = await repairStaffApi.staffList()
  await repairStaffApi.staffSave({
    id: member!.id,
    staffNo: 'JX001',
    name: member!.name,
    duty: '',
    remark: '',
    status: 1,
    phone: '13900010099',
  })
  expect(await repairOrderApi.detail(before)).toMatchObject({ maintainerPhone: '13900010099' })
  // Makes room for a new order for the same device and fault.
  await repairOrderApi.cancel(before)
  const orderId = await reportPaperFault()
  await signInAs('repair01')
  // The repairer's account has taken over the new phone number, and the new order still reaches
  // the same person, so it shows up among their own orders.
  expect((await repairOrderApi.mine()).map((order) => order.orderId)).toContain(orderId)
})
