/*
 * Sends the requests for the points on a map, for the routes through them and for the list of
 * supported audio. Points and routes have separate sets of calls, and the stops of a route go
 * through `replaceNodes`, which needs the id of that route.
 */
import { apiPath, ecHttp } from '@/core/http'
import type { EcPage, EcPageQuery, Id } from '@/core/records/common'
import type {
  GuideRoute,
  GuideRouteWrite,
  ListedPoi,
  OfferedPoi,
  PoiImportResult,
  PoiImportRow,
  RouteStopWrite,
  ScenicPoiWrite,
} from '@/core/records/ec/guide'

export const ecGuideApi = {
  /** The visitors' map loads all points, without a page; the editor of routes loads one large page. */
  pois: ecHttp.listOf<OfferedPoi, EcPageQuery>('/api/v1/ec/guide/poi/list'),
  adminPois: (query: EcPageQuery & { keyword?: string; poiType?: string }) =>
    ecHttp.get<Partial<EcPage<ListedPoi>>>('/api/v1/ec/guide/poi/admin/list', query),
  poiTypes: () => ecHttp.get<unknown>('/api/v1/ec/guide/poi/types'),
  // The rows are wrapped in an object, so two rows go out as `{ rows: [a, b] }`. The reply may be
  // null or lack fields, and the caller needs a fallback for both.
  importPois: (rows: PoiImportRow[]) =>
    ecHttp.post<Partial<PoiImportResult> | null>('/api/v1/ec/guide/poi/import', { rows }),
  poiDetail: (id: Id) => ecHttp.get<unknown>(apiPath`/api/v1/ec/guide/poi/${id}`),
  createPoi: (body: ScenicPoiWrite) => ecHttp.post<unknown>('/api/v1/ec/guide/poi', body),
  updatePoi: (id: Id, body: ScenicPoiWrite) => ecHttp.put<unknown>(apiPath`/api/v1/ec/guide/poi/${id}`, body),
  removePoi: (id: Id) => ecHttp.del<unknown>(apiPath`/api/v1/ec/guide/poi/${id}`),
  routes: () => ecHttp.list<GuideRoute>('/api/v1/ec/guide/route/list'),
  routeDetail: (routeId: Id) => ecHttp.get<GuideRoute>(apiPath`/api/v1/ec/guide/route/${routeId}`),
  createRoute: (body: GuideRouteWrite) => ecHttp.post<unknown>('/api/v1/ec/guide/route', body),
  updateRoute: (routeId: Id, body: GuideRouteWrite) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/guide/route/${routeId}`, body),
  removeRoute: (routeId: Id) => ecHttp.del<unknown>(apiPath`/api/v1/ec/guide/route/${routeId}`),
  // One PUT carries the whole array of stops. There is no call here that adds or removes a single
  // one.
  replaceNodes: (routeId: Id, body: { nodes: RouteStopWrite[] }) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/guide/route/${routeId}/nodes`, body),
  audioSupport: () => ecHttp.list<string>('/api/v1/ec/guide/audio/support'),
}
