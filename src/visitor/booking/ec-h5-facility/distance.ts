import type { VisitorFacility } from '@/core/records/ec/facilities'

/** Empty if the distance is unknown. 0 metres is a valid distance. */
export const distanceOf = ({ distanceMeters }: VisitorFacility): string =>
  distanceMeters || distanceMeters === 0 ? `${distanceMeters} 米` : ''
