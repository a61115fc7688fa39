import type { DeviceOnlineStat, IdCardInfo } from '../../src/core/records/devices'
import { COUNTER, SELLERS } from '../accounts/roles'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { saying, text } from '../core/input'
import { by, listOf } from '../core/kept'
import { refuse } from '../core/refusal'
import { isIdNumber, personOf } from '../core/visitors'
import type { Scope } from '../core/world'
import { devices, deviceView } from './deviceBook'

const NO_CARD = '未识别到有效的身份证，请重新放置'

function onlineStat(scope: Scope): DeviceOnlineStat {
  const views = devices(scope)
    .all()
    .map((device) => deviceView(device, scope.now()))
  const byType: Record<string, number> = {}
  const onlineByType: Record<string, number> = {}
  for (const { type, online } of views) {
    byType[type] = (byType[type] ?? 0) + 1
    onlineByType[type] = (onlineByType[type] ?? 0) + Number(online)
  }
  const online = views.filter((device) => device.online).length
  return { total: views.length, online, offline: views.length - online, byType, onlineByType }
}

function readIdCard({ scope, read }: Call): IdCardInfo {
  const { idNo } = read({ idNo: saying(NO_CARD, text(20)) })
  return isIdNumber(idNo.toUpperCase()) ? personOf(idNo.toUpperCase(), scope.day()) : refuse(NO_CARD)
}

export const deviceArea: Area = {
  'GET /api/v1/device/list': allow(
    [...COUNTER, 'MAINTAINER'],
    listOf(devices, {
      same: ['type'],
      order: by('deviceId'),
      view: (device, { scope }) => deviceView(device, scope.now()),
    }),
  ),
  'GET /api/v1/device/onlineStat': allow(
    ['menu:dashboard', 'menu:device', 'menu:device:monitor'],
    ({ scope }) => onlineStat(scope),
  ),
  'POST /api/v1/device/idcard/read': allow(SELLERS, readIdCard),
}
