import type { DeviceCommandCode, HeartbeatReply } from '../../src/core/records/devices'
import { records, type Scope } from '../core/world'

interface DeviceCommand {
  cmdId: number
  deviceId: number
  cmd: DeviceCommandCode
  params?: string
}

export const commands = records<DeviceCommand>('cmdId')

/** Returns the waiting commands of a device and removes them, so that each is delivered once. */
export function takeCommands(scope: Scope, deviceId: number): HeartbeatReply['pendingCmds'] {
  const waiting = commands(scope).where((one) => one.deviceId === deviceId)
  for (const { cmdId } of waiting) commands(scope).remove(cmdId)
  return waiting
}
