import { filled } from '@/core/lib/query'
import type { Device, DeviceSaveRequest } from '@/core/records/devices'

type DeviceForm = Record<Exclude<keyof DeviceSaveRequest, 'id'>, string>

/** Without a device it is that of a new one. */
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

/** The body to save. The form has been validated: what is required is there. */
export const writeOf = (
  { type, mac, location, ...others }: DeviceForm,
  id?: Device['deviceId'],
): DeviceSaveRequest => ({
  ...filled({ ...others, id, onlineTime: normalizeOnlineTime(others.onlineTime) }),
  type,
  mac: mac.trim(),
  location: location.trim(),
})

/** A start time as people and sheets write it, in the service's form; nothing for an empty one. */
export function normalizeOnlineTime(value: string | null | undefined): string | undefined {
  const text = (value ?? '').trim().replace(/\//g, '-').replace(' ', 'T')
  if (/^\d{4}-\d\d-\d\d$/.test(text)) return `${text}T00:00:00`
  if (/^\d{4}-\d\d-\d\dT\d\d:\d\d$/.test(text)) return `${text}:00`
  return text || undefined
}

/** Only the digits count: whoever copies an address brings along its own separators. */
const digitsOf = (mac = '') => mac.replace(/[^\da-f]/gi, '').toUpperCase()

export const isSameMac = (one?: string, other?: string): boolean => digitsOf(one) === digitsOf(other)
