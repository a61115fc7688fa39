/* What the shop's office sees of the ticketing side. */
import { moveDay } from '../../../src/core/lib/calendar'
import { fromTable } from '../../../src/core/records/common'
import type { BridgePermission } from '../../../src/core/records/ec/tickets'
import { permissionPoints } from '../../accounts/permissions'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { day, optional } from '../../core/input'
import { by, listOf } from '../../core/kept'
import { refuse } from '../../core/refusal'
import { devices } from '../../devices/deviceBook'
import { DEVICE_KINDS } from '../../devices/deviceKinds'
import { deviceView, deviceViews } from '../../devices/deviceView'
import { ofArea, scenicAreas, spots } from '../../scenic/scenicAreas'
import { compareRevenue, conversionFunnel } from './revenue'

const USUAL_DAYS = 7

/** Whoever asks for a kind of device means all of its types. */
const isOfKind = (type: string, kind?: string): boolean =>
  !kind || (fromTable(DEVICE_KINDS, kind)?.types ?? [kind]).includes(type)

function onlineStat({ scope }: Call) {
  const all = deviceViews(scope)
  return { total: all.length, online: all.filter(({ online }) => online).length }
}

/** The shop's own pages, each with whether the caller may open it. */
function shopPermissions({ may }: Call): BridgePermission[] {
  const shop = permissionPoints.find(({ code }) => code === 'menu:ec')
  return permissionPoints
    .filter(({ parentId }) => parentId === shop?.id)
    .map(({ id, name, code }) => ({ id, name, code, granted: may(code as Parameters<typeof may>[0]) }))
}

/** The two screens that ask have their own names for the days; without any it is the last week. */
function revenue({ scope, read }: Call) {
  const given = read({
    from: optional(day),
    to: optional(day),
    startDate: optional(day),
    endDate: optional(day),
  })
  const to = given.to ?? given.endDate ?? scope.day()
  const from = given.from ?? given.startDate ?? moveDay(to, 1 - USUAL_DAYS)
  return from > to ? refuse('开始日期不能晚于结束日期') : compareRevenue(scope, from, to)
}

export const ticketBridgeArea: Area = allow('ec:report:view', {
  'GET /api/v1/ec/ticket/ping': () => ({ status: 'UP' }),
  'GET /api/v1/ec/ticket/device/online-stat': onlineStat,
  'GET /api/v1/ec/ticket/device/list': listOf(devices, {
    only: ({ type }, { query }) => isOfKind(type, query.type),
    order: by('deviceId'),
    view: (device, { scope }) => {
      const { deviceId, typeDesc, location, sn, online } = deviceView(device, scope)
      return { id: deviceId, name: [typeDesc, location].filter(Boolean).join(' · '), code: sn, online }
    },
  }),
  'GET /api/v1/ec/ticket/scenic/list': listOf(scenicAreas, {
    order: by('scenicId'),
    view: ({ scenicId, name }) => ({ id: scenicId, name }),
  }),
  'GET /api/v1/ec/ticket/spot/list': listOf(spots, {
    only: (spot, { query }) => ofArea(query.scenicId)(spot),
    order: by('spotId'),
    view: ({ spotId, name }) => ({ id: spotId, name }),
  }),
  'GET /api/v1/ec/ticket/permission/points': shopPermissions,
  'GET /api/v1/ec/ticket/report/revenue-compare': revenue,
  'GET /api/v1/ec/ticket/report/conversion-funnel': ({ scope }) => ({ stages: conversionFunnel(scope) }),
  // The figures are summed up whenever somebody asks: there is no daily report that could be old.
  'GET /api/v1/ec/ticket/report/refresh-daily': ({ read }) => void read({ date: optional(day) }),
})
