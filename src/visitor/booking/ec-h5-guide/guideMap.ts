/*
 * The schematic map: north is up, and the park's outermost points lie 12 per cent from the edges. Where
 * points lie close together only the first keeps its pin, the others become dots, and names stand where
 * they cover nothing.
 */

export interface Mapped {
  poiName: string
  longitude?: number | null
  latitude?: number | null
}

export type NameSide = 'below' | 'right' | 'left' | 'above'

export interface Marker<Point> {
  point: Point
  /** In per cent of the map. */
  left: number
  top: number
  isDot: boolean
  /** Where its name stands; nowhere when there is no room. */
  side?: NameSide
  /** Whatever a finger on it could mean, itself first. */
  near: Point[]
}

const EDGE = 12
const SPREAD = 100 - 2 * EDGE

/** On a small phone. On a wider one there is more room than this reckons with. */
export const MAP_HEIGHT = 280
const MAP_WIDTH = 336

const PIN = 20
const DOT = 8
const FINGER = 16
const NAME_HEIGHT = 16
const LETTER = 11
/** Longer names are cut. */
const MOST_LETTERS = 8

interface Box {
  x: number
  y: number
  width: number
  height: number
}

const around = (x: number, y: number, width: number, height: number): Box => ({
  x: x - width / 2,
  y: y - height / 2,
  width,
  height,
})

const overlap = (a: Box, b: Box) =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height

const isOnMap = ({ x, y, width, height }: Box) =>
  x >= 0 && y >= 0 && x + width <= MAP_WIDTH && y + height <= MAP_HEIGHT

const hasPosition = ({ longitude, latitude }: Mapped) =>
  typeof longitude === 'number' && typeof latitude === 'number'

function positions<Point extends Mapped>(points: Point[]) {
  const placed = points.filter(hasPosition)
  const longitudes = placed.map(({ longitude }) => longitude!)
  const latitudes = placed.map(({ latitude }) => latitude!)
  const west = Math.min(...longitudes)
  const north = Math.max(...latitudes)
  const width = Math.max(...longitudes) - west || 1
  const height = north - Math.min(...latitudes) || 1
  return placed.map((point) => {
    const left = EDGE + ((point.longitude! - west) / width) * SPREAD
    const top = EDGE + ((north - point.latitude!) / height) * SPREAD
    return { point, left, top, x: (left / 100) * MAP_WIDTH, y: (top / 100) * MAP_HEIGHT }
  })
}

function nameBoxes(name: string, x: number, y: number): Array<[NameSide, Box]> {
  const width = Math.min(name.length, MOST_LETTERS) * LETTER + 4
  const [aside, apart] = [(PIN + width) / 2, (PIN + NAME_HEIGHT) / 2]
  return [
    ['below', around(x, y + apart, width, NAME_HEIGHT)],
    ['right', around(x + aside, y, width, NAME_HEIGHT)],
    ['left', around(x - aside, y, width, NAME_HEIGHT)],
    ['above', around(x, y - apart, width, NAME_HEIGHT)],
  ]
}

/** The markers of all points that have a position. The first points are the first to get pin and name. */
export function markersOf<Point extends Mapped>(points: Point[]): Array<Marker<Point>> {
  const places = positions(points)
  const taken: Box[] = []
  const withPins = places.map((place) => {
    const pin = around(place.x, place.y, PIN, PIN)
    const isDot = taken.some((box) => overlap(box, pin))
    if (!isDot) taken.push(pin)
    return { ...place, isDot }
  })
  taken.push(...withPins.filter(({ isDot }) => isDot).map(({ x, y }) => around(x, y, DOT, DOT)))

  return withPins.map(({ point, left, top, x, y, isDot }) => {
    const free = isDot
      ? undefined
      : nameBoxes(point.poiName, x, y).find(
          ([, box]) => isOnMap(box) && !taken.some((one) => overlap(one, box)),
        )
    if (free) taken.push(free[1])
    const near = places.filter((other) => Math.hypot(other.x - x, other.y - y) < FINGER)
    const others = near.map((other) => other.point).filter((other) => other !== point)
    return { point, left, top, isDot, side: free?.[0], near: [point, ...others] }
  })
}
