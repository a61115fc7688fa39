import type { VisitorFacility } from '@/core/records/ec/facilities'

/** Nothing where nobody measured it; a facility may well be 0 metres away. */
export const distanceOf = ({ distanceMeters }: VisitorFacility): string =>
  distanceMeters || distanceMeters === 0 ? `${distanceMeters} 米` : ''
