import type { GuideRoute, GuideRouteWrite, RouteStop } from '../../../src/core/records/ec/guide'
import { allow, guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { group, idIn, many, optional, saying, text, whole, type Fields, type Reader } from '../../core/input'
import { addTo, asAdded, changeIn, listOf, named, recordOf, removeFrom } from '../../core/kept'
import { refuse } from '../../core/refusal'
import { points } from './pointBook'
import { routes, type KeptRoute } from './routeBook'

const minutes = optional(saying('时长须为 0 到 9999 的整数分钟', whole(0, 9999)), null)

const kilometres: Reader<number> = (value) =>
  typeof value === 'number' && value >= 0 && value < 1000 ? value : refuse('里程须在 0 到 1000 公里之间')

const route: Fields<GuideRouteWrite> = {
  name: saying('请填写路线名称，最多 60 字', text(60)),
  description: optional(saying('路线简介最多 1000 字', text(1000))),
  distanceKm: optional(kilometres, null),
  durationMin: minutes,
}

const stop = {
  poiId: saying('有节点的点位已被删除，请移除该节点后再保存', idIn(points)),
  durationMin: minutes,
}

function timeText(total: number | null): string {
  if (!total) return ''
  const [hours, rest] = [Math.floor(total / 60), total % 60]
  return `约 ${[hours && `${hours} 小时`, rest && `${rest} 分钟`].filter(Boolean).join(' ')}`
}

/** A stop outlives its point, so that the office sees what is missing; it then has no name. */
function stopsOf({ stops }: KeptRoute, call: Call): RouteStop[] {
  return stops.map(({ poiId, durationMin }, at) => {
    const point = points(call).find(poiId)
    const stay = durationMin ? `建议停留 ${durationMin} 分钟` : ''
    return {
      nodeId: at + 1,
      order: at + 1,
      poiId,
      name: point?.name,
      poiName: point?.name,
      durationMin,
      remark: point?.status === 0 ? '暂停开放' : stay,
    }
  })
}

/** Office and phone read the same calls, each by its own names. */
function withBothNames(kept: KeptRoute, call: Call): GuideRoute {
  const { stops, kind, ...own } = kept
  return {
    ...own,
    nodes: stopsOf(kept, call),
    routeId: own.id,
    routeName: own.name,
    routeTypeDesc: kind,
    durationText: timeText(own.durationMin),
    distanceMeters: own.distanceKm === null ? null : Math.round(own.distanceKm * 1000),
    nodeCount: stops.length,
  }
}

export const guideRouteArea: Area = {
  ...guests({
    'GET /api/v1/ec/guide/route/list': listOf(routes, { order: asAdded, view: withBothNames }),
    'GET /api/v1/ec/guide/route/{id}': recordOf(routes, withBothNames),
  }),
  ...allow('ec:guide:manage', {
    'POST /api/v1/ec/guide/route': addTo(routes, route, { stops: [] }),
    'PUT /api/v1/ec/guide/route/{id}': changeIn(routes, route),
    'DELETE /api/v1/ec/guide/route/{id}': removeFrom(routes),
    'PUT /api/v1/ec/guide/route/{id}/nodes': (call) => {
      named(routes, call).stops = call.read({ nodes: many(group(stop), 200) }).nodes
    },
  }),
}
