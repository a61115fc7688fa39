import type { OfferedPoi, VisitorRoute } from '@/core/records/ec/guide'
import type { VisitedThing } from '@/core/records/ec/visitors'

/** What lists and map call a point; the office's service may send one without a name. */
export const nameOf = ({ poiName }: OfferedPoi): string => poiName || '未命名点位'

/** What a footprint and a favourite keep of a point. */
export const pointThing = ({ poiId, poiName, coverImage }: OfferedPoi): VisitedThing => ({
  targetType: 'POI',
  targetId: poiId,
  title: poiName,
  coverImage: coverImage || null,
})

export const routeThing = ({ routeId, routeName, coverImage }: VisitorRoute): VisitedThing => ({
  targetType: 'ROUTE',
  targetId: routeId,
  title: routeName,
  coverImage: coverImage || null,
})
