interface Spot {
  longitude: number
  latitude: number
}

const METRES_PER_DEGREE = 111_320

/** As the crow flies, good enough for a day's trip. */
export function metresBetween(a: Spot, b: Spot): number {
  const east = (a.longitude - b.longitude) * Math.cos((b.latitude * Math.PI) / 180)
  return Math.hypot(east, a.latitude - b.latitude) * METRES_PER_DEGREE
}
