/*
 * Serves the recommended routes: guests read them, and the office changes them with the right
 * ec:guide:manage. A stored route holds only the id and minutes of its stops; withBothNames looks
 * up the points again for each answer, so a renamed or closed point shows at once. The route's own
 * fields are saved by one call and its stops by another, which is why a new route starts with an
 * empty list.
 */
import type { GuideRoute, GuideRouteWrite, RouteStop } from '../../../src/core/records/ec/guide'
import { allow, guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import {
  objectOf,
  idIn,
  arrayOf,
  optional,
  withMessage,
  text,
  integer,
  type Fields,
  type Reader,
} from '../../core/input'
import { addTo, asAdded, changeIn, listOf, recordFrom, recordOf, removeFrom } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { guidePoints } from './pointBook'
import { guideRoutes, type StoredRoute } from './routeBook'

const minutes = optional(withMessage('时长须为 0 到 9999 的整数分钟', integer(0, 9999)), null)

/**
 * Numbers sent as text are refused, and so are NaN, which fails both comparisons, and 1000 itself.
 */
const kilometres: Reader<number> = (value) =>
  typeof value === 'number' && value >= 0 && value < 1000 ? value : refuse('里程须在 0 到 1000 公里之间')

const route: Fields<GuideRouteWrite> = {
  name: withMessage('请填写路线名称，最多 60 字', text(60)),
  description: optional(withMessage('路线简介最多 1000 字', text(1000))),
  distanceKm: optional(kilometres, null),
  durationMin: minutes,
}

const stop = {
  poiId: withMessage('有节点的点位已被删除，请移除该节点后再保存', idIn(guidePoints)),
  durationMin: minutes,
}

/**
 * 150 gives "约 2 小时 30 分钟". With 180 the rest is 0, which filter drops, so the text is "约 3 小时".
 * Null and 0 give an empty text.
 */
function timeText(total: number | null): string {
  if (!total) return ''
  const hours = Math.floor(total / 60)
  const rest = total % 60
  return `约 ${[hours && `${hours} 小时`, rest && `${rest} 分钟`].filter(Boolean).join(' ')}`
}

/** Stops of a deleted point stay in the list without a name, so that the office notices them. */
function stopsOf({ stops }: StoredRoute, call: Call): RouteStop[] {
  return stops.map(({ poiId, durationMin }, index) => {
    const point = guidePoints(call).find(poiId)
    const stay = durationMin ? `建议停留 ${durationMin} 分钟` : ''
    // nodeId is just the place in the list and changes when stops are moved; poiId is what
    // identifies the point. A closed point shows the notice in place of the suggested stay.
    return {
      nodeId: index + 1,
      order: index + 1,
      poiId,
      name: point?.name,
      poiName: point?.name,
      durationMin,
      remark: point?.status === 0 ? '暂停开放' : stay,
    }
  })
}

/** Office and visitor app use the same calls with different field names. */
function withBothNames(savedRoute: StoredRoute, call: Call): GuideRoute {
  const { stops, kind, ...fields } = savedRoute
  return {
    ...fields,
    nodes: stopsOf(savedRoute, call),
    routeId: fields.id,
    routeName: fields.name,
    routeTypeDesc: kind,
    durationText: timeText(fields.durationMin),
    distanceMeters: fields.distanceKm === null ? null : Math.round(fields.distanceKm * 1000),
    nodeCount: stops.length,
  }
}

export const guideRouteArea: Area = {
  ...guests({
    'GET /api/v1/ec/guide/route/list': listOf(guideRoutes, { order: asAdded, view: withBothNames }),
    'GET /api/v1/ec/guide/route/{id}': recordOf(guideRoutes, withBothNames),
  }),
  ...allow('ec:guide:manage', {
    'POST /api/v1/ec/guide/route': addTo(guideRoutes, route, { stops: [] }),
    'PUT /api/v1/ec/guide/route/{id}': changeIn(guideRoutes, route),
    'DELETE /api/v1/ec/guide/route/{id}': removeFrom(guideRoutes),
    'PUT /api/v1/ec/guide/route/{id}/nodes': (call) => {
      // Replaces the whole list, so a stop that isn't sent is gone. The assignment runs only after
      // read has accepted the body; a refused one leaves the old stops.
      recordFrom(guideRoutes, call).stops = call.read({ nodes: arrayOf(objectOf(stop), 200) }).nodes
    },
  }),
}
