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

/** A point of the guide's map, as the office keeps it. */
export interface ScenicPoi {
  id: number
  name: string
  poiType: PoiType
  longitude: number
  latitude: number
  address: string
  openTime: string
  intro: string
  /** Where the spoken text lies; a point without one is silent. */
  audioUrl: string
  coverImage: string
  /** Metres around the point in which its spoken text starts. */
  triggerRadius: number | null
  sortOrder: number
  status: 0 | 1
}

/** A point in the office's list. Older ones lack fields, or have their name under the phone's word for it. */
export type ListedPoi = Pick<ScenicPoi, 'id'> & {
  [Field in keyof ScenicPoi]?: ScenicPoi[Field] | null
} & { poiName?: string }

/** What the office's form sends. The picture comes only with a spreadsheet. */
export type ScenicPoiWrite = Pick<
  ScenicPoi,
  'name' | 'poiType' | 'longitude' | 'latitude' | 'sortOrder' | 'status'
> &
  Partial<Pick<ScenicPoi, 'audioUrl' | 'openTime' | 'intro' | 'address' | 'triggerRadius'>>

/** The same point in the list that both the phone and the editor of routes read, each by its own names. */
export interface OfferedPoi extends Omit<ScenicPoi, 'poiType'> {
  poiId: Id
  poiName: string
  /** Its name for the phone, its code for the editor. */
  poiType: string
}

/** A row of the import, its type and status as they were written. */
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

/** A stop as the office saves it. One point may be a stop twice. */
export interface RouteStopWrite {
  poiId: Id
  /** How long to stay, in minutes. */
  durationMin: number | null
}

/** A stop as office and phone read it. One whose point was removed has no name any more. */
export interface RouteStop extends RouteStopWrite {
  nodeId: Id
  order: number
  name?: string
  poiName?: string
  remark?: string
}

/** A recommended way through the park, but for its stops, which are saved as a whole by themselves. */
export interface GuideRouteWrite {
  name: string
  description?: string
  distanceKm: number | null
  durationMin: number | null
}

/** The same route as the phone reads it. */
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

/** One reply serves both, each by its own names. */
export interface GuideRoute extends GuideRouteWrite, VisitorRoute {
  id: Id
  description?: string
}
