/*
 * Checks how raw comfort data becomes bands, bars, percentages and rows, above all at limits and
 * with missing values.
 */
import { expect, it } from 'vitest'
import { comfortBand, crowdText, featureBars, loadPercent, sourceRows } from './comfortFigures'

// The lower limit belongs to the higher band: 80 gives 5, but 79.9 gives 4. Missing and negative
// ratings give 0.
it.each([
  [80, 5],
  [79.9, 4],
  ['65', 4],
  [50, 3],
  [35, 2],
  [34.9, 1],
  [0, 1],
  [undefined, 0],
  [-1, 0],
])('comfortBand puts a rating of %s into band %i', (score, band) => expect(comfortBand(score)).toBe(band))

// Bars ignore the sign and stop at 100, while the figure keeps the real value. loadRate is used
// when load is absent.
it.each([
  [{ load: 0.6, heat: 3, weather: -0.5 }, ['50 0.600', '100 3.000', '50 -0.500', '0 0.000']],
  [{ loadRate: '1.5', heat: 'n/a', rain: '' }, ['100 1.500', '0 —', '0 0.000', '0 0.000']],
])('featureBars converts %j into bars', (raw, bars) => {
  expect(featureBars({ raw }).map(({ percent, figure }) => `${percent} ${figure}`)).toEqual(bars)
})

it('shows unknown levels as "—", a load without numbers as 0, and only inputs with a source', () => {
  expect([3, '4', 0, 6, undefined].map(crowdText)).toEqual(['一般', '拥挤', '—', '—', '—'])
  expect(loadPercent({ ticketBooked: 150, ticketCapacity: 600 })).toBe(25)
  expect(loadPercent({ ticketBooked: 150, ticketCapacity: 0 })).toBe(0)
  expect(loadPercent({ ticketCapacity: 600 })).toBe(0)
  // Rows keep their own order, not that of dataSource, and an empty source drops its row.
  const rows = sourceRows({
    dataSource: { weather: '推算', ecView: '', ticketBooked: '订单' },
    ticketBooked: 9,
  })
  expect(rows.map(({ name, value }) => [name, value])).toEqual([
    ['各渠道预订量', 9],
    ['气温 / 湿度 / 风速 / 降水', undefined],
  ])
})
