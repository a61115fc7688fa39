/*
 * Turns a comfort reading into figures for display: a band from 1 to 5, a crowd label, bars for
 * the model's features, the booked share and a list of inputs. The functions read constant tables
 * and keep no state. A null score counts as -1 and falls below the lowest band, which gives 0,
 * while a score of 0 is still in band 1.
 */
import { NO_VALUE, type NumberLike } from '@/core/lib/money'
import type { ComfortFeatures, ComfortReading, ComfortSample } from '@/core/records/ec/comfort'

/** Lowest rating of each band. */
const BANDS = [
  [80, 5],
  [65, 4],
  [50, 3],
  [35, 2],
  [0, 1],
] as const

/** From 5, the most comfortable, to 1; 0 without a rating. */
export const comfortBand = (score: NumberLike): number =>
  BANDS.find(([lowest]) => Number(score ?? -1) >= lowest)?.[1] ?? 0

const CROWD_LEVELS = new Map([
  [1, '很空'],
  [2, '舒适'],
  [3, '一般'],
  [4, '拥挤'],
  [5, '爆满'],
])

export const crowdText = (level: NumberLike): string => CROWD_LEVELS.get(Number(level)) ?? NO_VALUE

interface Feature {
  name: string
  valueOf: (features: ComfortFeatures) => NumberLike
  /** The value at which the bar is full. */
  max: number
}

/**
 * A load of 0.9 fills 75% of its bar, as 0.9 / 1.2 = 0.75. loadRate stands in when load is null or
 * undefined, but not when it is 0.
 */
const FEATURES: Feature[] = [
  { name: '承载率', valueOf: ({ load, loadRate }) => load ?? loadRate, max: 1.2 },
  { name: '线上热度', valueOf: ({ heat }) => heat, max: 2 },
  { name: '天气适宜', valueOf: ({ weather }) => weather, max: 1 },
  { name: '降雨影响', valueOf: ({ rain }) => rain, max: 1 },
]

export function featureBars({ features, raw }: ComfortReading) {
  return FEATURES.map(({ name, valueOf, max }) => {
    // raw is used when features is missing as a whole; the two are not mixed field by field. A
    // missing value becomes 0 and shows as 0.000, so NO_VALUE is left for values that are not
    // numbers.
    const value = Number(valueOf(features ?? raw ?? {}) ?? 0)
    const isNumber = Number.isFinite(value)
    return {
      name,
      percent: isNumber ? Math.min(100, Math.round((Math.abs(value) / max) * 100)) : 0,
      figure: isNumber ? value.toFixed(3) : NO_VALUE,
    }
  })
}

/** Booked share of the capacity in percent. */
export const loadPercent = ({
  ticketBooked = 0,
  ticketCapacity,
}: Partial<Pick<ComfortSample, 'ticketBooked' | 'ticketCapacity'>>): number =>
  ticketCapacity ? Math.round((ticketBooked / ticketCapacity) * 100) : 0

/** The model's inputs; those without a source are left out. */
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
