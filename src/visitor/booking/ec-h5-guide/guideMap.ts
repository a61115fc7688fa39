/*
 * Positions on the schematic map: north is up, and the outermost points are 12 per cent away from the edges.
 * Where pins would overlap, only the first point has a pin, and the others are dots. A name is left out if
 * there is no free space for it.
 */

export interface MapPoint {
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
  /** The side of the pin on which the name is shown. Missing if there is no free space. */
  side?: NameSide
  /** The points that a finger on this marker could mean, beginning with its own. */
  near: Point[]
}

/** In per cent of the map. */
const EDGE = 12
const SPREAD = 100 - 2 * EDGE

// All sizes below are in px. The width is that of a small phone; a wider one only has more space.
export const MAP_HEIGHT = 280
const MAP_WIDTH = 336

const PIN = 20
const DOT = 8
/** Markers that are closer together are too close for a finger. */
const FINGER = 16
const NAME_HEIGHT = 16
const LETTER = 11
/** The styles shorten longer names. */
const MAX_LETTERS = 8

interface Box {
  x: number
  y: number
  width: number
  height: number
}

const boxAround = (x: number, y: number, width: number, height: number): Box => ({
  x: x - width / 2,
  y: y - height / 2,
  width,
  height,
})

const overlap = (a: Box, b: Box) =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height

const isOnMap = ({ x, y, width, height }: Box) =>
  x >= 0 && y >= 0 && x + width <= MAP_WIDTH && y + height <= MAP_HEIGHT

const hasPosition = ({ longitude, latitude }: MapPoint) =>
  typeof longitude === 'number' && typeof latitude === 'number'

function positionsOf<Point extends MapPoint>(points: Point[]) {
  const located = points.filter(hasPosition)
  const longitudes = located.map(({ longitude }) => longitude!)
  const latitudes = located.map(({ latitude }) => latitude!)
  const west = Math.min(...longitudes)
  const north = Math.max(...latitudes)
  // `|| 1` avoids a division by 0 for a single point, or points in one row.
  const width = Math.max(...longitudes) - west || 1
  const height = north - Math.min(...latitudes) || 1
  return located.map((point) => {
    const left = EDGE + ((point.longitude! - west) / width) * SPREAD
    const top = EDGE + ((north - point.latitude!) / height) * SPREAD
    return { point, left, top, x: (left / 100) * MAP_WIDTH, y: (top / 100) * MAP_HEIGHT }
  })
}

/** Where the name of a pin can be shown, the best side first. */
function nameBoxes(name: string, x: number, y: number): Array<[NameSide, Box]> {
  const width = Math.min(name.length, MAX_LETTERS) * LETTER + 4
  const stepX = (PIN + width) / 2
  const stepY = (PIN + NAME_HEIGHT) / 2
  return [
    ['below', boxAround(x, y + stepY, width, NAME_HEIGHT)],
    ['right', boxAround(x + stepX, y, width, NAME_HEIGHT)],
    ['left', boxAround(x - stepX, y, width, NAME_HEIGHT)],
    ['above', boxAround(x, y - stepY, width, NAME_HEIGHT)],
  ]
}

/** Markers for all points that have a position. Earlier points get their pins and names first. */
export function markersOf<Point extends MapPoint>(points: Point[]): Array<Marker<Point>> {
  const positions = positionsOf(points)
  const takenBoxes: Box[] = []
  const pinsAndDots = positions.map((position) => {
    const pin = boxAround(position.x, position.y, PIN, PIN)
    const isDot = takenBoxes.some((box) => overlap(box, pin))
    if (!isDot) takenBoxes.push(pin)
    return { ...position, isDot }
  })
  takenBoxes.push(...pinsAndDots.filter(({ isDot }) => isDot).map(({ x, y }) => boxAround(x, y, DOT, DOT)))

  return pinsAndDots.map(({ point, left, top, x, y, isDot }) => {
    const isFree = (box: Box) => isOnMap(box) && !takenBoxes.some((takenBox) => overlap(takenBox, box))
    const sides = isDot ? [] : nameBoxes(point.poiName, x, y)
    const [side, nameBox] = sides.find(([, box]) => isFree(box)) ?? []
    if (nameBox) takenBoxes.push(nameBox)
    const near = positions.filter((other) => Math.hypot(other.x - x, other.y - y) < FINGER)
    const others = near.map((other) => other.point).filter((other) => other !== point)
    return { point, left, top, isDot, side, near: [point, ...others] }
  })
}
