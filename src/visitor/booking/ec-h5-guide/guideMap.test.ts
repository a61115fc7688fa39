/*
 * Checks the layout that `markersOf` computes: first the positions in per cent, then pins, dots,
 * the side of a name, and the points near each other.
 */
import { expect, it } from 'vitest'
import { markersOf } from './guideMap'

const at = (poiName: string, longitude: number | null, latitude: number | null) => ({
  poiName,
  longitude,
  latitude,
})

// The outermost points land at 12 and 88 per cent. `middle` is halfway in both directions: 12 +
// 0.5 × 76 = 50.
it.each([
  ['places a single point in the top left corner', [at('a', 120.2, 26.9)], [[12, 12]]],
  [
    'places points of the same latitude in one row',
    [at('west', 100, 26.9), at('east', 100.1, 26.9)],
    [
      [12, 12],
      [88, 12],
    ],
  ],
  [
    'places north at the top, and leaves out points without a position',
    [at('south', 100, 20), at('nowhere', null, 20), at('middle', 101, 21), at('north', 102, 22)],
    [
      [12, 88],
      [50, 50],
      [88, 12],
    ],
  ],
])('markersOf %s', (_name, points, expected) => {
  const positions = markersOf(points).map(({ left, top }) => [Math.round(left), Math.round(top)])
  expect(positions).toEqual(expected)
})

it('markersOf shows close points as one pin and dots, and lists those near each other', () => {
  // The first two differ by 0.0001 of a span of 0.1 degrees, which is about 0.26 px on a map 336
  // px wide. Their pins would overlap, so the second becomes a dot.
  const [gate, desk, far] = markersOf([
    at('东大门', 120.2, 26.9),
    at('游客中心', 120.2001, 26.9),
    at('老灯塔', 120.3, 27),
  ])
  expect(gate).toMatchObject({ isDot: false, side: 'below' })
  expect(desk).toMatchObject({ isDot: true, side: undefined })
  expect(desk!.near.map(({ poiName }) => poiName)).toEqual(['游客中心', '东大门'])
  expect(far!.near).toHaveLength(1)
})
