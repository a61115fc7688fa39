/*
 * Keeps a tenant's device book: it adds, edits, imports, removes, binds and activates devices.
 * Requests pass through readers that normalise or refuse each field, then through a uniqueness
 * check within the tenant, and only then reach the book. A second, platform-wide map records which
 * tenant has bound each MAC address, and it has to change together with the macBound flag of the
 * records. A device goes from registered to bound to activated, and its modules can be switched
 * only after that.
 */
import { isDay } from '../../src/core/lib/calendar'
import { DEVICE_TYPES, type DeviceImportResult, type DeviceSaveRequest } from '../../src/core/records/devices'
import type { Call } from '../core/call'
import { lines, importLines } from '../core/imports'
import {
  fieldsFrom,
  idIn,
  arrayOf,
  oneOf,
  optional,
  withMessage,
  text,
  yesNo,
  type Fields,
  type Reader,
} from '../core/input'
import { refuse } from '../core/refusal'
import { DEMO_TENANT_ID, platformWide, perScope, type Scope } from '../core/world'
import { devices, type DeviceRecord } from './deviceBook'
import { openFaults } from './faults'
import { MODULE_NAMES } from './modules'
import { endFault } from './monitor'

/** Accepts a MAC address in all usual notations and returns it as "A4:83:E7:11:00:01". */
const mac: Reader<string> = (value) => {
  // Separators are dropped before the length check, so " a483.e711.0001 " becomes "A483E7110001"
  // and then gets its colons. Comparisons elsewhere use plain equality and depend on this single
  // form.
  const digits = String(value ?? '')
    .toUpperCase()
    .replace(/[\s:.-]/g, '')
  if (!digits) refuse('请填写硬件 MAC 地址')
  return /^[\dA-F]{12}$/.test(digits)
    ? digits.match(/../g)!.join(':')
    : refuse(`MAC 地址「${value}」格式不正确，应为 12 位十六进制字符`)
}

const DATE_TIME = /^(\d{4})-(\d{1,2})-(\d{1,2})(?:[T ](\d{1,2}):([0-5]\d)(?::([0-5]\d))?)?$/

/** Accepts dates without leading zeros, as spreadsheets write them. */
const dateTime: Reader<string> = (value) => {
  // Groups that are absent count as "0", so "2026-3-5" becomes "2026-03-05 00:00:00". If the
  // pattern doesn't match at all, the parts are undefined, the hour turns into NaN, and the
  // comparison with 24 fails, which leads to the refusal.
  const [year, month, day, hour, minute, second] = (DATE_TIME.exec(String(value)) ?? [])
    .slice(1)
    .map((part = '0') => part.padStart(2, '0'))
  const date = `${year}-${month}-${day}`
  return isDay(date) && Number(hour) < 24
    ? `${date} ${hour}:${minute}:${second}`
    : refuse(`启用时间「${value}」不正确`)
}

const type: Reader<string> = (value, name, call) =>
  value
    ? withMessage(`设备类型「${value}」不存在`, oneOf(DEVICE_TYPES))(value, name, call)
    : refuse('请选择设备类型')

type Registered = Omit<DeviceSaveRequest, 'id' | 'sn'> & { sn: string }

const device: Fields<Registered> = {
  type,
  mac,
  sn: withMessage('序列号过长', optional(text(60), '')),
  location: withMessage('请填写设备位置', text(100)),
  onlineTime: optional(dateTime),
  maintainer: withMessage('维护人员不能超过 32 个字', optional(text(32))),
  brand: optional(text(60)),
  model: optional(text(60)),
  ip: optional(text(60)),
  fwVer: optional(text(40)),
}

/** The tenant that has bound each MAC address. A device can't belong to two tenants. */
const macOwners = platformWide(
  perScope(({ world }) => {
    // The map starts with the bound devices of the demo tenant. After that, bindMac and
    // removeDevice keep it up to date.
    const bound = devices(world.tenant(DEMO_TENANT_ID)).where(({ macBound }) => macBound)
    return new Map(bound.map((one) => [one.mac, DEMO_TENANT_ID]))
  }),
)

/**
 * Compares with the devices of one tenant. Pass deviceId when the device is already in the book,
 * or it would clash with itself. An empty serial number is not compared, since many devices may
 * have none.
 */
function checkUnique(scope: Scope, { mac, sn }: Pick<DeviceRecord, 'mac' | 'sn'>, deviceId?: number): void {
  for (const other of devices(scope).all()) {
    if (other.deviceId === deviceId) continue
    if (other.mac === mac) refuse(`MAC 地址 ${mac} 已登记在设备「${other.sn || other.location}」上`)
    if (sn && other.sn === sn) refuse(`序列号 ${sn} 已被其他设备使用`)
  }
}

/**
 * Must run before the record changes, because it needs the old address and the old flag to free
 * the previous entry. The refusal comes before any change to the map. Deleting before setting also
 * matters: when the address stays the same, the reverse order would drop the entry just made.
 */
function bindMac(scope: Scope, { macBound, mac: previousMac }: DeviceRecord, mac: string): void {
  const owners = macOwners(scope)
  if ((owners.get(mac) ?? scope.tenantId) !== scope.tenantId) refuse(`MAC 地址 ${mac} 已被其他租户绑定`)
  if (macBound) owners.delete(previousMac)
  owners.set(mac, scope.tenantId)
}

function register(scope: Scope, fields: Registered): void {
  checkUnique(scope, fields)
  // A device without a start time gets the current time of the scope. It starts unbound, inactive
  // and without modules, whatever the request says.
  const { onlineTime = scope.time(), ...others } = fields
  devices(scope).add({
    ...others,
    onlineTime,
    activated: false,
    macBound: false,
    modules: [],
    paperStatus: 0,
    printerStatus: 1,
  })
}

export const addDevice = ({ scope, read }: Call): void => register(scope, read(device))

export function changeDevice({ scope, params, read }: Call): void {
  const current = devices(scope).get(params.id)
  // An omitted start time keeps the stored one instead of being reset to now.
  const { onlineTime = current.onlineTime, ...fields } = read(device)
  checkUnique(scope, fields, current.deviceId)
  // A bound device takes its binding along to the new address. This may refuse, so it comes before
  // the record is changed. For an unbound device the address is merely stored.
  if (current.macBound) bindMac(scope, current, fields.mac)
  // The form has no phone number. The stored one stays only if the maintainer does.
  const maintainerPhone = fields.maintainer === current.maintainer ? current.maintainerPhone : undefined
  devices(scope).change(current.deviceId, { ...fields, onlineTime, maintainerPhone })
}

export function removeDevice({ scope, params, user }: Call): void {
  const { deviceId, mac, macBound } = devices(scope).get(params.id)
  for (const fault of openFaults(scope, deviceId)) endFault(scope, fault, user.realName, '设备已删除')
  // Without this, the address would stay with this tenant and no other tenant could bind it.
  if (macBound) macOwners(scope).delete(mac)
  devices(scope).remove(deviceId)
}

export function importDevices(call: Call): DeviceImportResult {
  const items = lines(call.body, '', call)
  // Every line goes through the same readers and checks as a single device. Registered lines are
  // in the book at once, so a repeated address within one import is refused the second time.
  const refused = importLines(items, (item) => register(call.scope, fieldsFrom(item, device, call)))
  // Failures show the raw values of the line, which may be missing or not text, hence the
  // conversion. With 5 lines and 2 refusals the reply counts 3 successes.
  const failures = refused.map(({ item: { type, mac, location }, ...where }) => ({
    ...where,
    type: String(type ?? ''),
    mac: String(mac ?? ''),
    location: String(location ?? ''),
  }))
  const { length: total } = items
  return { total, success: total - failures.length, fail: failures.length, failures }
}

/** The request has no device id. It names the device by its serial number, else by type and location. */
export function bindDevice({ scope, read }: Call): void {
  const request = read({ mac, sn: optional(text(60), ''), type, location: optional(text(100)) })
  // A serial number must match exactly. Without one in the request, only devices that have no
  // serial number either are compared by type and location.
  const fitting = devices(scope).where(
    ({ sn, type, location }) =>
      sn === request.sn && (!!sn || (type === request.type && location === request.location)),
  )
  // Several devices can share a type and location. The one already registered with this address
  // wins, otherwise the first is taken and receives the address.
  const device = fitting.find(({ mac }) => mac === request.mac) ?? fitting[0] ?? refuse('设备不存在')
  // The serial number is left empty to skip that comparison, as only the address can change here.
  checkUnique(scope, { mac: request.mac, sn: '' }, device.deviceId)
  bindMac(scope, device, request.mac)
  Object.assign(device, { mac: request.mac, macBound: true })
}

const modules = { deviceId: idIn(devices), moduleCodes: arrayOf(oneOf(MODULE_NAMES)) }

export function activateDevice({ scope, read }: Call) {
  const { deviceId, moduleCodes } = read(modules)
  const device = devices(scope).get(deviceId)
  if (!device.macBound) refuse('请先绑定硬件 MAC 地址')
  // Replaces the module list, so activating again discards modules that were opened before.
  Object.assign(device, { activated: true, modules: moduleCodes })
  return { tip: `设备已激活，已开通 ${moduleCodes.length} 个能力模块` }
}

export function switchModules({ scope, read }: Call): void {
  const { deviceId, moduleCodes, enable } = read({ ...modules, enable: yesNo })
  const device = devices(scope).get(deviceId)
  if (!device.activated) refuse('设备尚未激活')
  // Taking the sent codes out first serves both directions: enabling appends them without doubling
  // one that was already on, and disabling stops here. For ["check", "face"], enabling "face"
  // gives the same two codes again.
  const others = device.modules.filter((code) => !moduleCodes.some((one) => one === code))
  device.modules = enable ? [...others, ...moduleCodes] : others
}
