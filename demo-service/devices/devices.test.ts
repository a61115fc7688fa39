/*
 * Checks heartbeats, commands, versions and fault reports through the device API, with a clock
 * that the tests move by hand. Before each test a new service is created and a manager signs in,
 * so commands and faults don't carry over. Devices are looked up by serial number among the seeded
 * ones.
 */
import { beforeEach, expect, it } from 'vitest'
import { createDemoService } from '#demo/index'
import { callAs, passwordOf } from '#testing'
import { deviceApi } from '@/core/api/devices'
import type { Device, DeviceFaultReport } from '@/core/records/devices'
import { repairOrders } from '../repairs/repairBook'

/**
 * Without an offset the text is read as local time, so the expected clock times hold in any time
 * zone.
 */
const START = new Date('2027-03-09T10:00:00').getTime()
/**
 * The service reads this variable through a function, so raising it moves the service's time as
 * well.
 */
let now = START
let service: ReturnType<typeof createDemoService>

beforeEach(async () => {
  now = START
  service = await callAs('manager', createDemoService({ password: passwordOf, now: () => now }))
})

const deviceWith = async (sn: string): Promise<Device> =>
  (await deviceApi.list()).find((device) => device.sn === sn)!

const idOf = async (sn: string) => (await deviceWith(sn)).deviceId
/**
 * This sends a real heartbeat: it takes the waiting commands away and ends the simulation of the
 * device. A second call therefore shows whether something is delivered twice.
 */
const commandsFor = async (sn: string) =>
  (await deviceApi.heartbeat({ deviceId: await idOf(sn) }))?.pendingCmds?.map(({ cmd }) => cmd)

it('shows a terminal as online for 90 s after its last heartbeat, and a simulated device always', async () => {
  await deviceApi.heartbeat({ deviceId: await idOf('ZJ-E01'), fwVer: '1.2.0' })
  now += 90_000
  expect(await deviceWith('ZJ-E01')).toMatchObject({ online: true, fwVer: '1.2.0' })
  // 90 s after the heartbeat still counts as online, 91 s doesn't. The simulated device has its
  // last signal on the latest full half minute: 10:01:31 becomes 10:01:30.
  now += 1000
  expect(await deviceWith('ZJ-E01')).toMatchObject({ online: false, lastHeartbeat: '2027-03-09 10:00:00' })
  expect(await deviceWith('ZJ-E02')).toMatchObject({ online: true, lastHeartbeat: '2027-03-09 10:01:30' })
})

it('delivers a command once, only to the device itself', async () => {
  const deviceId = await idOf('ZJ-E01')
  await deviceApi.cmd({ deviceId, cmd: 'restart' })
  expect(await commandsFor('ZJ-E02')).toEqual([])
  // The mere presence of `ip`, even when empty, marks a heartbeat sent by staff. It gets no
  // commands, and the restart keeps waiting for the device.
  expect((await deviceApi.heartbeat({ deviceId, ip: '' }))?.pendingCmds).toEqual([])
  expect(await commandsFor('ZJ-E01')).toEqual(['restart'])
  expect(await commandsFor('ZJ-E01')).toEqual([])
})

it('sends an upgrade command for a new version only to the devices of its product line', async () => {
  const version = {
    line: 'checker',
    version: '1.1.0',
    apkUrl: '/apk/1.1.0',
    force: true,
    remark: null,
  } as const
  await deviceApi.versionPublish({ ...version, versionCode: 2 })
  expect(await commandsFor('ZJ-E01')).toEqual(['upgrade'])
  expect(await commandsFor('ZZ-C01')).toEqual([])
  expect(await deviceApi.versionCheck({ line: 'checker', versionCode: 1 })).toMatchObject({
    latestVersion: '1.1.0',
    apkUrl: '/apk/1.1.0',
    force: true,
    hasUpdate: true,
  })
  expect((await deviceApi.versionCheck({ line: 'checker', versionCode: 2 })).hasUpdate).toBe(false)

  // Publishing the same version code again must not queue another upgrade. The first one was
  // already taken by the heartbeat above, so the list has to be empty.
  await deviceApi.versionPublish({ ...version, versionCode: 2 })
  expect(await commandsFor('ZJ-E01')).toEqual([])
})

it('creates one repair order for a repeated fault, and another when the fault returns after the repair', async () => {
  const deviceId = await idOf('ZZ-C01')
  const fault: DeviceFaultReport = {
    deviceId,
    faultCode: 'P001',
    detail: '纸仓已空',
    paperStatus: 2,
    autoDispatch: true,
  }
  // Reads the repair orders straight from the service's data, because the device API doesn't
  // return them.
  const orders = repairOrders(service.world.tenant(1))
  const before = orders.all().length
  await deviceApi.faultReport(fault)
  await deviceApi.faultReport(fault)
  expect(orders.all()).toHaveLength(before + 1)
  expect(await deviceWith('ZZ-C01')).toMatchObject({ paperStatusDesc: '缺纸', faultName: '缺纸' })

  // Sets the status on the stored order instead of going through the repair steps. The fault takes
  // its state from the order, so the device shows no fault afterwards.
  orders.all().at(-1)!.status = 4
  expect((await deviceWith('ZZ-C01')).faultName).toBeUndefined()
  await deviceApi.faultReport(fault)
  expect(orders.all()).toHaveLength(before + 2)
  // An order with status 3 isn't reused either: the next report creates a new one.
  orders.all().at(-1)!.status = 3
  await deviceApi.faultReport(fault)
  expect(orders.all()).toHaveLength(before + 3)
})

// Every object inherits `toString`, so a check by plain property lookup would accept it as a fault
// code.
it.each<[Partial<DeviceFaultReport>, string]>([
  [{ deviceId: null }, '未识别到本机设备'],
  [{ faultCode: 'toString' }, '提交的内容不正确'],
])('refuses a fault report with %o', async (part, reason) => {
  const deviceId = await idOf('ZZ-C01')
  const report = { deviceId, faultCode: 'P001', detail: null, paperStatus: null, autoDispatch: true as const }
  await expect(deviceApi.faultReport({ ...report, ...part })).rejects.toThrow(reason)
})
