/*
 * Checks that a transit line's stops and departures can be read whether the field holds a list, a
 * JSON text or something unusable.
 */
import { expect, it } from 'vitest'
import type { TransitLine } from '@/core/records/ec/bookings'
import { departuresOf, stopsOf } from './timetable'

/**
 * The cast lets a test give just the field that it is about.
 */
const line = (fields: Partial<TransitLine>) => fields as TransitLine
const stops = [
  { seq: 3, name: '码头' },
  { seq: 1, name: '东门' },
  { seq: 2, name: '灯塔' },
]

it.each([
  ['a list', stops],
  ['a JSON text', JSON.stringify(stops)],
])('stopsOf sorts stops that are given as %s', (_, stopsJson) =>
  expect(stopsOf(line({ stopsJson })).map(({ number, name }) => `${number} ${name}`)).toEqual([
    '1 东门',
    '2 灯塔',
    '3 码头',
  ]),
)

// A missing `seq` sorts as 0, so before 1, but the number shown is its position, 0 + 1. Hence both
// stops show 1.
it('stopsOf puts a stop without a number first', () =>
  expect(stopsOf(line({ stopsJson: [{ seq: 1, name: '东门' }, { name: '起点' }] }))).toEqual([
    { number: 1, name: '起点' },
    { number: 1, name: '东门' },
  ]))

// The last two texts are valid JSON but no lists. They must give an empty result too, not an
// error.
it.each([undefined, null, '', '{', '{"time":"08:00"}', 'null'])(
  'departuresOf returns no departures for %j',
  (schedulesJson) => expect(departuresOf(line({ schedulesJson }))).toEqual([]),
)
