import { formatDateTime } from '../../src/core/lib/dates'
import { fromTable } from '../../src/core/records/common'
import { DEVICE_TYPES, type Device } from '../../src/core/records/devices'
import { records } from '../core/world'

/** A device counts as online this long after its last heartbeat. */
const ONLINE_MS = 90_000

/** What is kept of a device; its state follows from it. */
export interface DeviceRecord extends Pick<
  Device,
  | 'mac'
  | 'type'
  | 'location'
  | 'gateId'
  | 'onlineTime'
  | 'maintainer'
  | 'maintainerPhone'
  | 'brand'
  | 'model'
  | 'ip'
  | 'fwVer'
> {
  deviceId: number
  sn: string
  activated: boolean
  lastHeartbeat?: number
  /** Stands in the park and reports by itself, without a terminal of this client behind it. */
  reporting?: boolean
}

type Seed = Pick<DeviceRecord, 'sn' | 'type' | 'location' | 'gateId'> & { silent?: boolean }

const SEEDS: Seed[] = [
  { sn: 'ZJ-E01', type: 'gate', location: '东大门 1 号通道', gateId: 1 },
  { sn: 'ZJ-E02', type: 'gate', location: '东大门 2 号通道', gateId: 1 },
  { sn: 'ZJ-M01', type: 'gate', location: '码头入口', gateId: 2 },
  { sn: 'SG-Z01', type: 'tripod', location: '栈道入口', gateId: 4 },
  { sn: 'SC-001', type: 'handheld', location: '东大门机动岗', gateId: 1 },
  { sn: 'SC-002', type: 'handheld', location: '码头机动岗', gateId: 2, silent: true },
  { sn: 'DK-E01', type: 'reader', location: '东大门人工通道', gateId: 1 },
  { sn: 'DK-C01', type: 'reader', location: '游客中心 1 号窗口' },
  { sn: 'ZZ-C01', type: 'main_kiosk', location: '游客中心大厅' },
  { sn: 'ZZ-M01', type: 'main_kiosk', location: '码头售票亭', silent: true },
  { sn: 'SP-C01', type: 'pc', location: '游客中心 1 号窗口' },
  { sn: 'DY-C01', type: 'printer', location: '游客中心 1 号窗口' },
  { sn: 'EW-E01', type: 'qr_reader', location: '东大门 1 号通道', gateId: 1 },
  { sn: 'SX-E01', type: 'camera', location: '东大门广场' },
]

const two = (value: number) => String(value).padStart(2, '0')

export const devices = records<DeviceRecord>(
  'deviceId',
  (scope) =>
    SEEDS.map(({ silent, ...seed }, index) => ({
      ...seed,
      deviceId: index + 1,
      mac: `02:5C:10:00:0A:${two(index + 10)}`,
      ip: `10.20.1.${index + 11}`,
      brand: '澄湾智能',
      model: `CW-${seed.sn.slice(0, 2)}`,
      fwVer: '1.0.0',
      onlineTime: `${scope.day(-400 + index * 9)} 09:00:00`,
      maintainer: '石敢当',
      maintainerPhone: '13900010010',
      activated: true,
      reporting: !silent,
      lastHeartbeat: silent ? scope.now() - 5 * 3600_000 : undefined,
    })),
  '设备不存在',
)

const lastHeartbeatOf = ({ reporting, lastHeartbeat = 0 }: DeviceRecord, now: number) =>
  reporting ? Math.max(lastHeartbeat, now - (now % 30_000)) : lastHeartbeat

/** A device as every console reads it. */
export function deviceView({ reporting, ...device }: DeviceRecord, now: number): Device {
  const heartbeat = lastHeartbeatOf({ ...device, reporting }, now)
  const online = now - heartbeat <= ONLINE_MS
  return {
    ...device,
    typeDesc: fromTable(DEVICE_TYPES, device.type) ?? device.type,
    lastHeartbeat: heartbeat ? formatDateTime(heartbeat) : undefined,
    online,
    statusDesc: online ? '在线' : '离线',
    macBound: !!device.mac,
  }
}
