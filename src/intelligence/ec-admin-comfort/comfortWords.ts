/*
 * Derives the display values of a comfort reading: band, crowd label, feature bars, booked
 * percentage and input rows. Each function works from its argument and the constant tables alone,
 * so they can be called in any order.
 */
import { NO_VALUE, type Figure } from '@/core/lib/money'
import type { ComfortFeatures, ComfortReading, ComfortSample } from '@/core/records/ec/comfort'

/**
 * The order from high to low matters, because find takes the first row whose limit is reached: 70
 * misses 80 and stops at 65, which gives 4.
 */
const LOWEST_OF_BANDS = [
  [80, 5],
  [65, 4],
  [50, 3],
  [35, 2],
  [0, 1],
] as const

/** 5 for the most pleasant, 1 for the least; 0 without a rating. */
export const comfortBand = (score: Figure): number =>
  LOWEST_OF_BANDS.find(([lowest]) => Number(score ?? -1) >= lowest)?.[1] ?? 0

const CROWD_LEVELS = new Map([
  [1, '很空'],
  [2, '舒适'],
  [3, '一般'],
  [4, '拥挤'],
  [5, '爆满'],
])

/**
 * The text '3' finds its label too, because the level is converted first. Null becomes 0, which
 * has no entry and gives NO_VALUE.
 */
export const crowdText = (level: Figure): string => CROWD_LEVELS.get(Number(level)) ?? NO_VALUE

/** Name, where its value stands, and the value that fills its bar. */
const FEATURES: Array<[string, (given: ComfortFeatures) => Figure, number]> = [
  ['承载率', ({ load, loadRate }) => load ?? loadRate, 1.2],
  ['线上热度', ({ heat }) => heat, 2],
  ['天气适宜', ({ weather }) => weather, 1],
  ['降雨影响', ({ rain }) => rain, 1],
]

export function featureBars({ features, raw }: ComfortReading) {
  return FEATURES.map(([name, valueOf, full]) => {
    const value = Number(valueOf(features ?? raw ?? {}) ?? 0)
    const known = Number.isFinite(value)
    // The bar ignores the sign and stops at 100: -0.5 of 1 fills 50% while the figure reads
    // -0.500, and a heat of 3 out of 2 stays at 100%.
    return {
      name,
      percent: known ? Math.min(100, Math.round((Math.abs(value) / full) * 100)) : 0,
      figure: known ? value.toFixed(3) : NO_VALUE,
    }
  })
}

/** Percent of the capacity that was booked. */
export const loadPercent = ({
  ticketBooked = 0,
  ticketCapacity,
}: Partial<Pick<ComfortSample, 'ticketBooked' | 'ticketCapacity'>>): number =>
  ticketCapacity ? Math.round((ticketBooked / ticketCapacity) * 100) : 0

/** The inputs that have a source, and whether they are measured. */
export const sourceRows = ({ dataSource = {}, ...reading }: ComfortReading) =>
  [
    { name: '各渠道预订量', source: dataSource.ticketBooked, measured: true, value: reading.ticketBooked },
    { name: '电商平台浏览量', source: dataSource.ecView, measured: true, value: reading.ecView },
    { name: '公网周边服务/产品浏览', source: dataSource.webView, measured: false, value: reading.webView },
    {
      name: '气温 / 湿度 / 风速 / 降水',
      source: dataSource.weather,
      measured: false,
      value: reading.weatherTemp,
    },
  ].filter(({ source }) => source)
