import { Aim, Camera, Postcard, Printer, VideoCamera } from '@element-plus/icons-vue'
import { markRaw, type Component } from 'vue'
import { storageGetJson, storageSetJson } from '@/core/lib/storage'

const STORAGE_KEY = 'tp_pos_devices'

type PeripheralKey = 'printer' | 'idReader' | 'qrReader' | 'camera' | 'scannerCam'

export interface Peripheral {
  key: PeripheralKey
  label: string
  icon: Component
  /** Kinds of connection. The first is the default. */
  models: string[]
  test: 'print' | 'reader' | 'camera'
  example?: string
}

export const POS_PERIPHERALS: Peripheral[] = [
  {
    key: 'printer',
    label: '打印机',
    icon: markRaw(Printer),
    models: ['系统默认打印机', 'USB 热敏打印机', '网络打印机（IP）', '蓝牙打印机'],
    test: 'print',
    example: '如：80 mm 热敏机 或 192.168.1.60:9100',
  },
  {
    key: 'idReader',
    label: '身份证阅读器',
    icon: markRaw(Postcard),
    models: ['USB-HID（免驱）', 'Web Serial 串口', '厂商 SDK'],
    test: 'reader',
    example: '如：台式读卡器 1 号',
  },
  {
    key: 'qrReader',
    label: '二维码阅读器',
    icon: markRaw(Aim),
    models: ['USB-HID 扫码枪', 'Web Serial 串口', '固定式扫码平台'],
    test: 'reader',
    example: '如：有线扫码枪 1 号',
  },
  {
    key: 'camera',
    label: '摄像头',
    icon: markRaw(VideoCamera),
    models: ['内置摄像头', 'USB 摄像头'],
    test: 'camera',
  },
  {
    key: 'scannerCam',
    label: '高拍仪',
    icon: markRaw(Camera),
    models: ['USB 高拍仪（免驱）', '带补光灯高拍仪'],
    test: 'camera',
  },
]

/** Connection of a peripheral, and the result of its last test. */
export interface PosDeviceRecord {
  model: string
  target: string
  /** Id of the selected camera. */
  deviceId: string
  status: 'unknown' | 'ok' | 'fail'
  /** Time of day of the last test, such as "09:30:15". */
  checkedAt: string
}

export type PosDevices = Record<PeripheralKey, PosDeviceRecord>

const defaultRecord = ({ models }: Peripheral): PosDeviceRecord => ({
  model: models[0]!,
  target: '',
  deviceId: '',
  status: 'unknown',
  checkedAt: '',
})

/** Returns the records of all peripherals. Missing or empty fields get their default values. */
function devicesFrom(stored: Partial<Record<PeripheralKey, Partial<PosDeviceRecord> | null>>): PosDevices {
  const records = POS_PERIPHERALS.map((peripheral) => {
    const filled = Object.entries(stored[peripheral.key] ?? {}).filter(([, value]) => value)
    return [peripheral.key, { ...defaultRecord(peripheral), ...Object.fromEntries(filled) }]
  })
  return Object.fromEntries(records) as PosDevices
}

export const defaultPosDevices = (): PosDevices => devicesFrom({})

export const loadPosDevices = (): PosDevices =>
  devicesFrom(storageGetJson<Partial<PosDevices>>(STORAGE_KEY) ?? {})

/** Returns false if the browser could not store the records. */
export const savePosDevices = (devices: PosDevices): boolean => storageSetJson(STORAGE_KEY, devices)
