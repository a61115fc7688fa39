export interface Coordinates {
  longitude: number
  latitude: number
}

const METRES_PER_DEGREE = 111_320

/** Straight-line distance. It treats the earth as flat, which is exact enough within a region. */
export function metresBetween(a: Coordinates, b: Coordinates): number {
  const east = (a.longitude - b.longitude) * Math.cos((b.latitude * Math.PI) / 180)
  return Math.hypot(east, a.latitude - b.latitude) * METRES_PER_DEGREE
}

export const distanceText = (metres: number): string =>
  metres < 1000 ? `${Math.max(10, Math.round(metres / 10) * 10)} m` : `${(metres / 1000).toFixed(1)} km`
