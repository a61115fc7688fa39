import type { OfferedPoi, VisitorRoute } from '@/core/records/ec/guide'
import type { VisitedItem } from '@/core/records/ec/visitors'

/** Some points have no name. */
export const nameOf = ({ poiName }: OfferedPoi): string => poiName || '未命名点位'

/** A point as it is saved in footprints and favourites. */
export const pointItem = ({ poiId, poiName, coverImage }: OfferedPoi): VisitedItem => ({
  targetType: 'POI',
  targetId: poiId,
  title: poiName,
  coverImage: coverImage || null,
})

export const routeItem = ({ routeId, routeName, coverImage }: VisitorRoute): VisitedItem => ({
  targetType: 'ROUTE',
  targetId: routeId,
  title: routeName,
  coverImage: coverImage || null,
})
