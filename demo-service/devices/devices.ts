/*
 * Connects the device requests to their handlers and states who may call each one. Handlers take
 * their input through `read`, which checks it before any record changes. Commands travel in two
 * steps: `command` stores them, and a later heartbeat of the device collects them. Heartbeats and
 * reports store only raw values and times, from which `deviceView` derives the state whenever a
 * device is shown.
 */
import { codesOf } from '../../src/core/records/common'
import {
  DEVICE_COMMANDS,
  DEVICE_TYPES,
  PAPER_STATUS,
  VERSION_LINES,
  type DeviceOnlineStat,
  type HeartbeatReply,
  type IdCardInfo,
} from '../../src/core/records/devices'
import { COUNTER_ROLES, SELLER_ROLES } from '../accounts/roles'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { flag, idIn, matching, oneOf, optional, withMessage, text, integer, yesNo } from '../core/input'
import { asAdded, by, listOf, recordOf } from '../core/lists'
import { once } from '../core/once'
import { refuse } from '../core/refusal'
import { isIdNumber, personOf } from '../core/visitors'
import type { Scope } from '../core/world'
import { commands, takeCommands } from './commands'
import { devices } from './deviceBook'
import { deviceView, deviceViews } from './deviceView'
import { faultCatalog, faultEntries } from './faultCatalog'
import { reportFault } from './faults'
import { faultList, monitorSummary, recoverFault, scanOffline } from './monitor'
import { MODULE_NAMES } from './modules'
import {
  activateDevice,
  addDevice,
  bindDevice,
  changeDevice,
  importDevices,
  removeDevice,
  switchModules,
} from './registry'
import { checkVersion, publishVersion, versionLines } from './versions'

/**
 * Serves both for input that can't be read as text and for a number that fails the ID check, so
 * the user sees one message.
 */
const NO_CARD = '未识别到有效的身份证，请重新放置'

/**
 * Counts devices in total and by type. A type without devices is missing from both tables, while a
 * type whose devices are all offline appears with 0 online. With two handhelds, one of them
 * offline, `byType` holds 2 and `onlineByType` holds 1.
 */
function onlineStat(scope: Scope): DeviceOnlineStat {
  const views = deviceViews(scope)
  const byType: Record<string, number> = {}
  const onlineByType: Record<string, number> = {}
  for (const { type, online } of views) {
    byType[type] = (byType[type] ?? 0) + 1
    onlineByType[type] = (onlineByType[type] ?? 0) + Number(online)
  }
  const online = views.filter((device) => device.online).length
  return { total: views.length, online, offline: views.length - online, byType, onlineByType }
}

/**
 * The number is put in upper case before the check, because the last character of an ID number can
 * be an X and may arrive as a small x.
 */
function readIdCard({ scope, read }: Call): IdCardInfo {
  const { idNo } = read({ idNo: withMessage(NO_CARD, text(20)) })
  return isIdNumber(idNo.toUpperCase()) ? personOf(idNo.toUpperCase(), scope.day()) : refuse(NO_CARD)
}

/** Roles that may report for a device: staff who sign in on terminals, and the account of the kiosk. */
const TERMINALS = [...COUNTER_ROLES, 'MAINTAINER', 'KIOSK'] as const

/** Permissions of the pages that show or select devices. */
const DEVICE_PAGES = ['menu:device', 'menu:device:monitor', 'menu:device:offline', 'menu:card:list'] as const

const deviceId = idIn(devices)
/**
 * The same check as `deviceId`, but with a message for terminals on which no device was selected,
 * for example when the ID is null.
 */
const ownDevice = withMessage('未识别到本机设备，请先选择本机设备', deviceId)

/**
 * The time is stored before the `ip` check, so a heartbeat sent by staff also makes the device
 * count as online for 90 s. It returns early, though, and so neither ends the simulation nor takes
 * commands meant for the device.
 */
function heartbeat({ scope, input, read }: Call): HeartbeatReply {
  const { deviceId, fwVer } = read({ deviceId: ownDevice, fwVer: optional(text(40)) })
  const device = devices(scope).get(deviceId)
  device.lastHeartbeat = scope.now()
  if ('ip' in input) return { pendingCmds: [] } // Sent by staff from the device page, not by the device.
  // From here on only real heartbeats count. A device that was simulated goes offline if its
  // terminal stops sending them.
  device.reporting = false
  // A heartbeat without a version keeps the last known one.
  device.fwVer = fwVer ?? device.fwVer
  return { pendingCmds: takeCommands(scope, deviceId) }
}

/**
 * Sets `lastReport` but not `lastHeartbeat`, so status reports alone don't keep a terminal online.
 */
function reportStatus({ scope, read }: Call): void {
  const { deviceId, ...report } = read({
    deviceId: ownDevice,
    paperStatus: oneOf(PAPER_STATUS),
    paperRemain: optional(integer()),
    printerStatus: flag,
  })
  devices(scope).change(deviceId, { ...report, lastReport: scope.now() })
}

/**
 * A missing `paperStatus` becomes null, which tells `reportFault` to leave the stored paper status
 * as it is. The code must come from the catalog, because `faultView` looks it up there without
 * handling a miss.
 */
function fault({ scope, read }: Call) {
  const report = read({
    deviceId: ownDevice,
    faultCode: oneOf([...faultCatalog.keys()]),
    detail: optional(text(500)),
    paperStatus: optional(oneOf(PAPER_STATUS), null),
  })
  return { tip: reportFault(scope, report) }
}

/**
 * Accepts commands for offline devices too. The command stays stored until the next heartbeat of
 * the device, and the online state only decides whether the sender gets a tip about the delay.
 */
function command({ scope, read }: Call) {
  const { deviceId: to } = commands(scope).add(
    read({ deviceId, cmd: oneOf(DEVICE_COMMANDS), params: optional(text(2000)) }),
  )
  const { online } = deviceView(devices(scope).get(to), scope)
  return { tip: online ? undefined : '设备当前离线，指令将在设备上线后送达' }
}

/**
 * Each key is a method and a path, and `allow` guards either one handler or a group of them.
 * `once` wraps `command` because each run adds a record, so a repeated request could restart a
 * device twice. The pattern for `apkUrl` accepts `/apk/1.1.0` but refuses a path starting with two
 * slashes, which a browser would take for another host.
 */
export const deviceArea: Area = {
  'GET /api/v1/device/list': allow(
    [...TERMINALS, ...DEVICE_PAGES],
    listOf(devices, {
      filterBy: ['type'],
      order: by('deviceId'),
      // The view needs the scope for the clock, the open faults and the repairer.
      view: (device, { scope }) => deviceView(device, scope),
    }),
  ),
  ...allow('menu:device', {
    'GET /api/v1/device/types': () => codesOf(DEVICE_TYPES).map(([code, name]) => ({ code, name })),
    'POST /api/v1/device': addDevice,
    'PUT /api/v1/device/{id}': changeDevice,
    'DELETE /api/v1/device/{id}': removeDevice,
    'POST /api/v1/device/import': importDevices,
    'GET /api/v1/device/module/catalog': () =>
      codesOf(MODULE_NAMES).map(([moduleCode, moduleName]) => ({ moduleCode, moduleName })),
    'GET /api/v1/device/module/list': recordOf(devices, ({ modules }) => ({
      opened: modules.map((moduleCode) => ({ moduleCode, status: 1 })),
    })),
  }),
  ...allow('device:activate', {
    'POST /api/v1/device/bind': bindDevice,
    'POST /api/v1/device/activate': activateDevice,
    'POST /api/v1/device/module/open': switchModules,
  }),
  'GET /api/v1/device/onlineStat': allow(
    ['menu:dashboard', 'menu:device', 'menu:device:monitor'],
    ({ scope }) => onlineStat(scope),
  ),
  'POST /api/v1/device/idcard/read': allow([...SELLER_ROLES, 'KIOSK'], readIdCard),
  'POST /api/v1/device/heartbeat': allow([...TERMINALS, 'menu:device'], heartbeat),
  ...allow(TERMINALS, {
    'POST /api/v1/device/status/report': reportStatus,
    'POST /api/v1/device/fault/report': fault,
    'GET /api/v1/device/version/check': ({ scope, read }) =>
      checkVersion(scope, read({ line: oneOf(VERSION_LINES), versionCode: integer() })),
  }),
  'GET /api/v1/device/fault/catalog': allow([...TERMINALS, 'menu:device:monitor'], faultEntries),
  'POST /api/v1/device/cmd': allow('device:cmd', once(command)),
  ...allow('menu:device:monitor', {
    'GET /api/v1/device/monitor': ({ scope }) => monitorSummary(scope),
    'GET /api/v1/device/fault/list': faultList,
    'POST /api/v1/device/fault/recover': recoverFault,
    'POST /api/v1/device/scan-offline': scanOffline,
    'GET /api/v1/device/version/lines': listOf(versionLines, { order: asAdded }),
    'POST /api/v1/device/version/publish': ({ scope, read }) =>
      publishVersion(
        scope,
        read({
          line: oneOf(VERSION_LINES),
          version: text(40),
          versionCode: integer(1),
          apkUrl: optional(
            withMessage('APK 地址须为 http、https 或站内路径', matching(/^(https?:\/\/|\/(?![/\\]))\S+$/i)),
            null,
          ),
          force: yesNo,
        }),
      ),
  }),
}
