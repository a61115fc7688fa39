import type { OfferedPoi, VisitorRoute } from '@/core/records/ec/guide'
import type { VisitedThing } from '@/core/records/ec/visitors'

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
