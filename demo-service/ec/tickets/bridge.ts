/* Ticketing data for the shop's office. */
import { moveDay } from '../../../src/core/lib/calendar'
import { fromTable } from '../../../src/core/records/common'
import type { BridgePermission } from '../../../src/core/records/ec/tickets'
import { permissionPoints } from '../../accounts/permissions'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { day, optional } from '../../core/input'
import { by, listOf } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { devices } from '../../devices/deviceBook'
import { DEVICE_KINDS } from '../../devices/deviceKinds'
import { deviceView, deviceViews } from '../../devices/deviceView'
import { isInArea, scenicAreas, spots } from '../../scenic/scenicAreas'
import { compareRevenue, conversionFunnel } from './revenue'

/**
 * Both ends count. With `to` = 2027-03-10 the period starts 1 - 7 = -6 days from it, on
 * 2027-03-04.
 */
const USUAL_DAYS = 7

/** `kind` is a kind of device, which includes several types, or a single type. */
const isOfKind = (type: string, kind?: string): boolean =>
  !kind || (fromTable(DEVICE_KINDS, kind)?.types ?? [kind]).includes(type)

/**
 * Both counts come from one list of views, so `online` can't exceed `total`.
 */
function onlineStat({ scope }: Call) {
  const all = deviceViews(scope)
  return { total: all.length, online: all.filter(({ online }) => online).length }
}

/** The pages of the shop's console, with whether the user may open each. */
function shopPermissions({ hasRight }: Call): BridgePermission[] {
  // Only the direct children of this entry are returned. Points that the user lacks stay in the
  // list with `granted: false`, so the console can tell a locked page from an unknown one.
  const shop = permissionPoints.find(({ code }) => code === 'menu:ec')
  return permissionPoints
    .filter(({ parentId }) => parentId === shop?.id)
    .map(({ id, name, code }) => ({
      id,
      name,
      code,
      granted: hasRight(code as Parameters<typeof hasRight>[0]),
    }))
}

/** The two screens that use this send different parameter names. The default is the last seven days. */
function revenue({ scope, read }: Call) {
  // Each name is read as a day, so a malformed date is refused under either name.
  const dates = read({
    from: optional(day),
    to: optional(day),
    startDate: optional(day),
    endDate: optional(day),
  })
  // `from` and `to` win over `startDate` and `endDate` if both are sent. The end must be settled
  // first, because the default start is counted back from it.
  const to = dates.to ?? dates.endDate ?? scope.day()
  const from = dates.from ?? dates.startDate ?? moveDay(to, 1 - USUAL_DAYS)
  // The dates compare correctly as strings because they are written year first. Equal dates pass
  // and give a period of one day.
  return from > to ? refuse('开始日期不能晚于结束日期') : compareRevenue(scope, from, to)
}

/**
 * One right covers every route below, `ping` included.
 */
export const ticketBridgeArea: Area = allow('ec:report:view', {
  'GET /api/v1/ec/ticket/ping': () => ({ status: 'UP' }),
  'GET /api/v1/ec/ticket/device/online-stat': onlineStat,
  'GET /api/v1/ec/ticket/device/list': listOf(devices, {
    // Without a type in the query every device is listed.
    only: ({ type }, { query }) => isOfKind(type, query.type),
    order: by('deviceId'),
    view: (device, { scope }) => {
      // Dropping empty parts before joining keeps a device without a location from ending in a
      // stray separator.
      const { deviceId, typeDesc, location, sn, online } = deviceView(device, scope)
      return { id: deviceId, name: [typeDesc, location].filter(Boolean).join(' · '), code: sn, online }
    },
  }),
  'GET /api/v1/ec/ticket/scenic/list': listOf(scenicAreas, {
    order: by('scenicId'),
    view: ({ scenicId, name }) => ({ id: scenicId, name }),
  }),
  'GET /api/v1/ec/ticket/spot/list': listOf(spots, {
    only: (spot, { query }) => isInArea(query.scenicId)(spot),
    order: by('spotId'),
    view: ({ spotId, name }) => ({ id: spotId, name }),
  }),
  'GET /api/v1/ec/ticket/permission/points': shopPermissions,
  'GET /api/v1/ec/ticket/report/revenue-compare': revenue,
  'GET /api/v1/ec/ticket/report/conversion-funnel': ({ scope }) => ({ stages: conversionFunnel(scope) }),
  // Nothing to refresh: the figures are computed for each request.
  'GET /api/v1/ec/ticket/report/refresh-daily': ({ read }) => {
    // The date has no effect on the answer, but reading it still refuses a malformed one.
    read({ date: optional(day) })
  },
})
