import { withoutEmptyFields } from '@/core/lib/query'
import type { Device, DeviceSaveRequest } from '@/core/records/devices'

type DeviceForm = Record<Exclude<keyof DeviceSaveRequest, 'id'>, string>

/** Without a device, returns the empty form. */
export const formOf = (device: Partial<Device> = {}): DeviceForm => ({
  type: device.type ?? '',
  mac: device.mac ?? '',
  sn: device.sn ?? '',
  location: device.location ?? '',
  onlineTime: device.onlineTime?.replace(' ', 'T') ?? '',
  maintainer: device.maintainer ?? '',
  brand: device.brand ?? '',
  model: device.model ?? '',
  ip: device.ip ?? '',
  fwVer: device.fwVer ?? '',
})

/** Converts the validated form into the request body. */
export const writeOf = (
  { type, mac, location, ...others }: DeviceForm,
  id?: Device['deviceId'],
): DeviceSaveRequest => ({
  ...withoutEmptyFields({ ...others, id, onlineTime: normalizeOnlineTime(others.onlineTime) }),
  type,
  mac: mac.trim(),
  location: location.trim(),
})

/** Converts a typed or imported start time to the format of the service. Empty text gives undefined. */
export function normalizeOnlineTime(value: string | null | undefined): string | undefined {
  const text = (value ?? '').trim().replace(/\//g, '-').replace(' ', 'T')
  if (/^\d{4}-\d\d-\d\d$/.test(text)) return `${text}T00:00:00`
  if (/^\d{4}-\d\d-\d\dT\d\d:\d\d$/.test(text)) return `${text}:00`
  return text || undefined
}

/** Only the hex digits are compared, because copied addresses have different separators. */
const digitsOf = (mac = '') => mac.replace(/[^\da-f]/gi, '').toUpperCase()

export const isSameMac = (one?: string, other?: string): boolean => digitsOf(one) === digitsOf(other)
