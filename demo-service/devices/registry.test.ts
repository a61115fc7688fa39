/*
 * Runs the client's deviceApi against a demo service that is built afresh before each test, so
 * nothing saved in one test reaches the next. The tests rely on devices seeded in that service and
 * pick them out by MAC address. Refusals are matched by their Chinese text, so rewording a message
 * in the registry breaks a test here.
 */
import { beforeEach, expect, it } from 'vitest'
import { createDemoService } from '#demo/index'
import { callAs, passwordOf } from '#testing'
import { deviceApi } from '@/core/api/devices'
import type { DeviceSaveRequest } from '@/core/records/devices'
import { users } from '../accounts/users'

const NEW: DeviceSaveRequest = { type: 'flap', mac: 'A483E7110001', location: '西门 3 号通道' }

let service: ReturnType<typeof createDemoService>

beforeEach(async () => {
  service = await callAs('manager', createDemoService({ password: passwordOf }))
})

/**
 * The assertion at the end only quiets the compiler. For an address that isn't listed the result
 * is undefined, and the test fails where it is used. Pass the colon form, which is how addresses
 * are stored.
 */
const deviceWith = async (mac: string) => (await deviceApi.list()).find((device) => device.mac === mac)!

it.each(['a4-83-e7-11-00-01', 'A483.E711.0001', ' a483e7110001 '])(
  'recognises a registered MAC address written as %j',
  async (mac) => {
    await deviceApi.save(NEW)
    await expect(deviceApi.save({ ...NEW, mac })).rejects.toThrow(
      'MAC 地址 A4:83:E7:11:00:01 已登记在设备「西门 3 号通道」上',
    )
  },
)

// Each row replaces or adds one field of a valid request. "toString" is a property that every
// plain object inherits, so it must not pass as a device type. "2026-02-30" has the right shape
// and fails only as a calendar day.
it.each<[Partial<DeviceSaveRequest>, string]>([
  [{ mac: 'A483E71100' }, '格式不正确'],
  [{ type: 'toString' }, '设备类型「toString」不存在'],
  [{ onlineTime: '2026-02-30' }, '启用时间「2026-02-30」不正确'],
  [{ sn: 'ZJ-E01' }, '序列号 ZJ-E01 已被其他设备使用'],
])('refuses a device with %o', async (part, reason) => {
  await expect(deviceApi.save({ ...NEW, ...part })).rejects.toThrow(reason)
})

it('binds a MAC address to one tenant until its device is removed', async () => {
  const { mac, deviceId } = await deviceWith('02:5C:10:00:0A:10')
  const { platform } = service.world
  const manager = users(platform).where(({ username }) => username === 'manager')[0]!

  manager.tenantId = 2
  await callAs('manager', service)
  const request = { ...NEW, mac: mac! }
  // Saving succeeds although tenant 1 has the address, because uniqueness is checked within one
  // tenant. Only binding compares tenants.
  await deviceApi.save(request)
  await expect(deviceApi.bind(request)).rejects.toThrow('已被其他租户绑定')

  manager.tenantId = 1
  await callAs('manager', service)
  await deviceApi.remove(deviceId)

  manager.tenantId = 2
  await callAs('manager', service)
  await deviceApi.bind(request)
  expect(await deviceWith(mac!)).toMatchObject({ macBound: true, activated: false })
})

it('ends the faults of a device that is removed', async () => {
  const alarms = async () => {
    const { fault, faultList } = (await deviceApi.monitor())!
    return [fault, faultList!.length]
  }
  const [before = 0] = await alarms()
  await deviceApi.remove((await deviceWith('02:5C:10:00:0A:21')).deviceId)
  expect(await alarms()).toEqual([before - 1, before - 1])
})

it('activates a device only after its MAC address is bound', async () => {
  await deviceApi.save(NEW)
  const { deviceId } = await deviceWith('A4:83:E7:11:00:01')
  const request = { deviceId, moduleCodes: ['check'] }
  await expect(deviceApi.activate(request)).rejects.toThrow('请先绑定硬件 MAC 地址')
  await deviceApi.bind(NEW)
  await deviceApi.activate(request)
  // Enabling "face" keeps "check", and disabling "check" then leaves "face" alone.
  await deviceApi.moduleOpen({ deviceId, moduleCodes: ['face'], enable: true })
  await deviceApi.moduleOpen({ deviceId, moduleCodes: ['check'], enable: false })
  expect(await deviceWith('A4:83:E7:11:00:01')).toMatchObject({ activated: true, modules: ['face'] })
})
