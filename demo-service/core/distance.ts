export interface Spot {
  longitude: number
  latitude: number
}

const METRES_PER_DEGREE = 111_320

/** As the crow flies, good enough for a day's trip. */
export function metresBetween(a: Spot, b: Spot): number {
  const east = (a.longitude - b.longitude) * Math.cos((b.latitude * Math.PI) / 180)
  return Math.hypot(east, a.latitude - b.latitude) * METRES_PER_DEGREE
}

export const distanceText = (metres: number): string =>
  metres < 1000 ? `${Math.max(10, Math.round(metres / 10) * 10)} m` : `${(metres / 1000).toFixed(1)} km`
