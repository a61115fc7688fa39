/*
 * Holds the stored devices of a scope and fills a new scope from a short seed table. A seed names
 * only what is special about a device, and the function passed to `records` adds the rest.
 * Connection state isn't stored as such: `deviceView` works it out from `reporting` and the two
 * timestamps.
 */
import { defaultModulesOf, type Device, type PaperStatus } from '../../src/core/records/devices'
import { yesterdayAt } from '../core/days'
import { records } from '../core/world'

/** A stored device. `deviceView` derives its current state. */
export interface DeviceRecord extends Pick<
  Device,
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
  | 'paperRemain'
> {
  deviceId: number
  /** The serial number; empty when it wasn't entered. */
  sn: string
  mac: string
  /**
   * False, like `activated`, for a seeded device that is still boxed.
   */
  macBound: boolean
  activated: boolean
  /** The codes of its enabled modules. */
  modules: string[]
  /**
   * In milliseconds. Undefined for a seeded device that simulates its signals or is still boxed.
   */
  lastHeartbeat?: number
  lastReport?: number
  /**
   * A key of `PAPER_STATUS`. Fault reports change it too, and the repair of a paper fault sets it
   * back to 0.
   */
  paperStatus: PaperStatus
  printerStatus: 0 | 1
  /** A simulated device, which sends heartbeats by itself until a terminal of this client reports for it. */
  reporting?: boolean
}

type Seed = Pick<DeviceRecord, 'sn' | 'type' | 'location'> &
  Partial<Pick<DeviceRecord, 'gateId' | 'paperStatus' | 'paperRemain' | 'printerStatus'>> & {
    /** Offline since yesterday. */
    silent?: boolean
    /** Registered, but not in use yet. */
    boxed?: boolean
  }

/**
 * The position decides the device ID, and the seeded faults refer to devices by that ID: the tenth
 * entry, ZZ-M01, is device 10 with the open paper fault. Add new entries at the end, or those
 * faults move to other devices.
 */
const SEEDS: Seed[] = [
  { sn: 'ZJ-E01', type: 'gate', location: '东大门 1 号通道', gateId: 1 },
  { sn: 'ZJ-E02', type: 'gate', location: '东大门 2 号通道', gateId: 1 },
  { sn: 'ZJ-M01', type: 'gate', location: '码头入口', gateId: 2 },
  { sn: 'SG-Z01', type: 'gate', location: '栈道入口', gateId: 4 },
  { sn: 'SC-001', type: 'handheld', location: '东大门机动岗', gateId: 1 },
  { sn: 'SC-002', type: 'handheld', location: '码头机动岗', gateId: 2, silent: true },
  { sn: 'DK-E01', type: 'reader', location: '东大门人工通道', gateId: 1 },
  { sn: 'DK-C01', type: 'reader', location: '游客中心 1 号窗口' },
  { sn: 'ZZ-C01', type: 'self', location: '游客中心大厅', paperRemain: 164 },
  {
    sn: 'ZZ-M01',
    type: 'self',
    location: '码头售票亭',
    silent: true,
    paperStatus: 2,
    paperRemain: 0,
    printerStatus: 0,
  },
  { sn: 'SP-C01', type: 'pc', location: '游客中心 1 号窗口' },
  { sn: 'DY-C01', type: 'pc', location: '游客中心 2 号窗口', paperStatus: 1 },
  { sn: 'EW-E01', type: 'qr_reader', location: '东大门 1 号通道', gateId: 1 },
  { sn: 'SX-E01', type: 'camera', location: '东大门广场' },
  { sn: 'DK-M01', type: 'reader', location: '码头入口', boxed: true },
]

const twoDigits = (value: number) => String(value).padStart(2, '0')

/**
 * The seed is spread after the two default states so that it can override them, and before the
 * derived fields. `silent` and `boxed` are taken out first and don't reach the record. Index 9
 * gives device 10, a MAC ending in 19 and an online date 319 days ago (-400 + 9 * 9).
 */
export const devices = records<DeviceRecord>(
  'deviceId',
  (scope) =>
    SEEDS.map(({ silent, boxed, ...seed }, index) => ({
      paperStatus: 0,
      printerStatus: 1,
      ...seed,
      deviceId: index + 1,
      mac: `02:5C:10:00:0A:${twoDigits(index + 10)}`,
      ip: `10.20.1.${index + 11}`,
      brand: '澄湾智能',
      model: `CW-${seed.sn.slice(0, 2)}`,
      fwVer: '1.0.0',
      onlineTime: `${scope.day(-400 + index * 9)} 09:00:00`,
      maintainer: '石敢当',
      maintainerPhone: '13900010010',
      activated: !boxed,
      macBound: !boxed,
      modules: boxed ? [] : defaultModulesOf(seed.type),
      reporting: !silent && !boxed,
      lastHeartbeat: silent ? yesterdayAt(scope, '16:04') : undefined,
      lastReport: silent ? yesterdayAt(scope, '16:04') : undefined,
    })),
  '设备不存在',
)
