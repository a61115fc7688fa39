import {
  VERSION_LINES,
  type VersionCheck,
  type VersionCheckReply,
  type VersionLine,
  type VersionLineCode,
  type VersionPublishRequest,
} from '../../src/core/records/devices'
import { records, type Scope } from '../core/world'
import { commands } from './commands'
import { devices } from './deviceBook'
import { DEVICE_KINDS } from './deviceKinds'

const LINES: Record<string, string[]> = {
  checker: [...DEVICE_KINDS.gate!.types, 'face', 'handheld'],
  kiosk: DEVICE_KINDS.kiosk!.types,
}

/** The product line of a device type, which decides on its application. Undefined for devices without one. */
export const productLineOf = (type: string) =>
  Object.entries(LINES).find(([, types]) => types.includes(type))?.[0]

export const versionLines = records<VersionLine>(
  'line',
  (scope) =>
    Object.entries(VERSION_LINES).map(([line, lineName]) => ({
      line: line as VersionLineCode,
      lineName,
      version: '1.0.0',
      versionCode: 1,
      force: false,
      releasedAt: `${scope.day(-60)} 10:00:00`,
    })),
  '产线不存在',
)

export function checkVersion(scope: Scope, { line, versionCode }: VersionCheck): VersionCheckReply {
  const newest = versionLines(scope).get(line)
  return {
    latestVersion: newest.version,
    apkUrl: newest.apkUrl,
    force: newest.force,
    hasUpdate: (newest.versionCode ?? 0) > versionCode,
  }
}

/** Publishes a version. If it is newer, the devices of its line get an upgrade command with their next heartbeat. */
export function publishVersion(scope: Scope, request: Omit<VersionPublishRequest, 'remark'>): void {
  const { line, version, versionCode, force } = request
  const previousCode = versionLines(scope).get(line).versionCode ?? 0
  const apkUrl = request.apkUrl ?? undefined
  versionLines(scope).change(line, { version, versionCode, force, apkUrl, releasedAt: scope.time() })
  if (versionCode <= previousCode) return
  for (const { deviceId, type } of devices(scope).all())
    if (productLineOf(type) === line) commands(scope).add({ deviceId, cmd: 'upgrade' })
}
