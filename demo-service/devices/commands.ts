import type { DeviceCommandCode, HeartbeatReply } from '../../src/core/records/devices'
import { records, type Scope } from '../core/world'

export interface DeviceCommand {
  cmdId: number
  deviceId: number
  cmd: DeviceCommandCode
  params?: string
  sentTime: number
  /** When the device took it along. */
  takenTime?: number
  success?: boolean
  resultMsg?: string
}

export const commands = records<DeviceCommand>('cmdId', undefined, '指令不存在')

export const sendCommand = (
  scope: Scope,
  command: Pick<DeviceCommand, 'deviceId' | 'cmd' | 'params'>,
): DeviceCommand => commands(scope).add({ ...command, sentTime: scope.now() })

/** What waits for a device. It is handed out once. */
export function takeCommands(scope: Scope, deviceId: number): HeartbeatReply['pendingCmds'] {
  const waiting = commands(scope).where((one) => one.deviceId === deviceId && !one.takenTime)
  for (const command of waiting) command.takenTime = scope.now()
  return waiting.map(({ cmdId, cmd, params }) => ({ cmdId, cmd, params }))
}
