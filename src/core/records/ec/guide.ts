import type { Id } from '../common'

export const POI_TYPES = {
  SCENIC: '景点',
  ENTRANCE: '出入口',
  TOILET: '卫生间',
  SERVICE: '服务点',
  REST: '休息区',
  PARKING: '停车场',
  DINING: '餐饮',
} as const
export type PoiType = keyof typeof POI_TYPES

/** A point on the visitors' map, as the office edits it. */
export interface ScenicPoi {
  id: number
  name: string
  poiType: PoiType
  longitude: number
  latitude: number
  address: string
  openTime: string
  intro: string
  /** Address of the audio guide; empty if there is none. */
  audioUrl: string
  coverImage: string
  /** Distance in metres at which the audio guide starts. */
  triggerRadius: number | null
  sortOrder: number
  status: 0 | 1
}

/** A point in the office's list. Older ones lack fields, or have `poiName` instead of `name`. */
export type ListedPoi = Pick<ScenicPoi, 'id'> & {
  [Field in keyof ScenicPoi]?: ScenicPoi[Field] | null
} & { poiName?: string }

/** What the office's form sends. `coverImage` can only be set by an import. */
export type ScenicPoiWrite = Pick<
  ScenicPoi,
  'name' | 'poiType' | 'longitude' | 'latitude' | 'sortOrder' | 'status'
> &
  Partial<Pick<ScenicPoi, 'audioUrl' | 'openTime' | 'intro' | 'address' | 'triggerRadius'>>

/** A point for visitors and for the editor of routes, which read some values under different names. */
export interface OfferedPoi extends Omit<ScenicPoi, 'poiType'> {
  poiId: Id
  poiName: string
  /** A label like "景点" for visitors, a code of `POI_TYPES` for the editor. */
  poiType: string
}

/** A row of an import file. The service checks `poiType` and `status`. */
export interface PoiImportRow extends Pick<
  ScenicPoi,
  'address' | 'openTime' | 'intro' | 'audioUrl' | 'coverImage'
> {
  poiName: string
  poiType: string
  longitude: number | null
  latitude: number | null
  triggerRadius: number | null
  sortOrder: number | null
  status: string
}

export interface PoiImportFailure extends Pick<PoiImportRow, 'poiName' | 'poiType'> {
  line: number
  reason: string
}

export interface PoiImportResult {
  total: number
  success: number
  fail: number
  failures: PoiImportFailure[]
}

/** A stop of a route. The same point can be a stop twice. */
export interface RouteStopWrite {
  poiId: Id
  /** Length of the stay in minutes. */
  durationMin: number | null
}

/** A stop as office and visitors get it. It has no name if its point was deleted. */
export interface RouteStop extends RouteStopWrite {
  nodeId: Id
  order: number
  name?: string
  poiName?: string
  remark?: string
}

/** A recommended route through the park. Its stops are saved by `ecGuideApi.replaceNodes`. */
export interface GuideRouteWrite {
  name: string
  description?: string
  distanceKm: number | null
  durationMin: number | null
}

/** A route as visitors get it. */
export interface VisitorRoute {
  routeId: Id
  routeName: string
  routeTypeDesc?: string
  description?: string
  durationText?: string
  nodeCount: number
  distanceMeters?: number | null
  coverImage?: string
  nodes?: RouteStop[]
}

/** A route as services send it, with the names for the office and those for visitors. */
export interface GuideRoute extends GuideRouteWrite, VisitorRoute {
  id: Id
}
