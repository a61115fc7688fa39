/*
 * Requests a forecast and turns the reply into figures for display. `fetchForecast` returns the
 * reply as it came; `parseForecast` then finds text and icon by weather code, rounds figures and
 * rates today's weather with `comfortIndex`. A missing figure becomes `NO_VALUE`, but a missing
 * current temperature is an error. `NOT_LOADED` and `STATIC_WEATHER` have the same shape as a
 * parsed `today` and can stand in for it.
 */
import { NO_VALUE } from '@/core/lib/money'
import type { Position } from '@/core/lib/shell'
import { fromTable } from '@/core/records/common'
import { fetchExternal } from './fetchExternal'

/** A number, or a dash if the forecast has none. */
export type Figure = number | typeof NO_VALUE

export interface WeatherToday {
  text: string
  icon: string
  /** Weather code of the World Meteorological Organization. */
  code?: number
  temp: Figure
  apparent: Figure
  humidity: Figure
  wind: Figure
  comfortText: string
  /** From 1 to 5; 0 before the weather has loaded. */
  comfortLevel: number
}

export interface WeatherDay {
  date: string
  text: string
  icon: string
  hi: Figure
  lo: Figure
}

/**
 * Describes the expected reply, which nothing validates on arrival. That is why `parseForecast`
 * checks figures even where the type says they are present.
 */
interface ForecastReply {
  current: {
    weather_code: number
    temperature_2m: number
    apparent_temperature?: number
    relative_humidity_2m?: number
    wind_speed_10m?: number
  }
  daily?: {
    time?: string[]
    weather_code?: number[]
    temperature_2m_max?: number[]
    temperature_2m_min?: number[]
  }
}

const WMO_WEATHER: Readonly<Record<number, { text: string; icon: string }>> = {
  0: { text: '晴', icon: '☀️' },
  1: { text: '大致晴朗', icon: '🌤️' },
  2: { text: '多云', icon: '⛅' },
  3: { text: '阴', icon: '☁️' },
  45: { text: '雾', icon: '🌫️' },
  48: { text: '雾凇', icon: '🌫️' },
  51: { text: '毛毛雨', icon: '🌦️' },
  53: { text: '毛毛雨', icon: '🌦️' },
  55: { text: '浓毛毛雨', icon: '🌧️' },
  56: { text: '冻毛毛雨', icon: '🌧️' },
  57: { text: '冻毛毛雨', icon: '🌧️' },
  61: { text: '小雨', icon: '🌦️' },
  63: { text: '中雨', icon: '🌧️' },
  65: { text: '大雨', icon: '🌧️' },
  66: { text: '冻雨', icon: '🌧️' },
  67: { text: '冻雨', icon: '🌧️' },
  71: { text: '小雪', icon: '🌨️' },
  73: { text: '中雪', icon: '🌨️' },
  75: { text: '大雪', icon: '❄️' },
  77: { text: '雪粒', icon: '🌨️' },
  80: { text: '阵雨', icon: '🌦️' },
  81: { text: '强阵雨', icon: '🌧️' },
  82: { text: '暴雨', icon: '⛈️' },
  85: { text: '阵雪', icon: '🌨️' },
  86: { text: '强阵雪', icon: '❄️' },
  95: { text: '雷阵雨', icon: '⛈️' },
  96: { text: '雷阵雨伴冰雹', icon: '⛈️' },
  99: { text: '雷阵雨伴大冰雹', icon: '⛈️' },
}

/**
 * Spread in place of a table row, so that text and icon are also set for a code without one, such
 * as 4711.
 */
const UNKNOWN = { text: NO_VALUE, icon: '🌡️' }

export const NOT_LOADED: WeatherToday = {
  ...UNKNOWN,
  temp: NO_VALUE,
  apparent: NO_VALUE,
  humidity: NO_VALUE,
  wind: NO_VALUE,
  comfortText: NO_VALUE,
  comfortLevel: 0,
}

/** Shown if the forecast can't be loaded. */
export const STATIC_WEATHER: WeatherToday = {
  ...WMO_WEATHER[0]!,
  code: 0,
  temp: 28,
  apparent: 30,
  humidity: 72,
  wind: 12,
  comfortText: '较舒适',
  comfortLevel: 3,
}

/**
 * A comfort level with its text and its condition, which gets the felt temperature in °C, the
 * humidity in % and the wind in km/h.
 */
type Comfort = [
  level: number,
  text: string,
  matches: (felt: number, humidity: number, wind: number) => boolean,
]

/** The first matching row counts. */
const COMFORT: Comfort[] = [
  [5, '非常舒适', (felt, humidity, wind) => within(18, felt, 26) && within(40, humidity, 70) && wind <= 25],
  [4, '舒适', (felt, humidity) => within(15, felt, 30) && humidity <= 80],
  [3, '较舒适', (felt) => within(10, felt, 32)],
  [2, '一般', (felt) => within(5, felt, 35)],
  [1, '不舒适', () => true],
]

/**
 * Both limits belong to the range. `COMFORT` can use this constant although it stands above,
 * because its conditions run only when `comfortIndex` is called.
 */
const within = (min: number, value: number, max: number) => min <= value && value <= max

/**
 * Converts nothing, so null, NaN and numeric text all count as missing.
 */
const isNumber = (value: unknown): value is number => Number.isFinite(value)
const numberOr = (fallback: number, value: unknown) => (isNumber(value) ? value : fallback)

/** How pleasant the weather is. A missing value counts as an average one. */
export function comfortIndex(apparent?: number, humidity?: number, wind?: number) {
  // With only 20 °C known, the figures are 20, 60 and 10, which gives level 5.
  const figures = [numberOr(25, apparent), numberOr(60, humidity), numberOr(10, wind)] as const
  // The last row matches everything, so a row is always found. For 22 °C, 85 % and 10 km/h, the
  // humidity rules out levels 5 and 4, and level 3 matches.
  const [level, text] = COMFORT.find(([, , matches]) => matches(...figures))!
  return { level, text }
}

/**
 * Halves go up: 2.5 becomes 3.
 */
const rounded = (value: unknown): Figure => (isNumber(value) ? Math.round(value) : NO_VALUE)

/** Throws if the reply has no temperature. */
export function parseForecast({ current, daily }: ForecastReply): {
  today: WeatherToday
  week: WeatherDay[]
} {
  const { weather_code: code, temperature_2m: temp, relative_humidity_2m: humidity } = current
  // Comes before the rating: with no figures at all, the defaults of 25 °C, 60 % and 10 km/h would
  // count as level 5. A temperature of 0 passes.
  if (!isNumber(temp)) throw new TypeError('no temperature')
  // Rates the unrounded figures, so a felt temperature of 26.4 is displayed as 26 but misses level
  // 5.
  const comfort = comfortIndex(current.apparent_temperature, humidity, current.wind_speed_10m)
  // `week` has one entry per date. The other daily lists are read at the same index, so they must
  // have the same order; a gap gives a dash for that day, and without `daily` the week is empty.
  return {
    today: {
      ...(fromTable(WMO_WEATHER, code) ?? UNKNOWN),
      code,
      temp: rounded(temp),
      apparent: rounded(current.apparent_temperature),
      humidity: isNumber(humidity) ? humidity : NO_VALUE,
      wind: rounded(current.wind_speed_10m),
      comfortText: comfort.text,
      comfortLevel: comfort.level,
    },
    week: (daily?.time ?? []).map((date, i) => ({
      date: String(date),
      ...(fromTable(WMO_WEATHER, daily?.weather_code?.[i]) ?? UNKNOWN),
      hi: rounded(daily?.temperature_2m_max?.[i]),
      lo: rounded(daily?.temperature_2m_min?.[i]),
    })),
  }
}

/**
 * Rejects on an HTTP error or after 4.5 seconds. The names in `current` and `daily` must match the
 * keys that `parseForecast` reads: without `temperature_2m` it would throw, and other figures
 * would turn into dashes.
 */
export const fetchForecast = (host: string, { lng, lat }: Position): Promise<ForecastReply> =>
  fetchExternal(`${host}/v1/forecast`, 4500, {
    latitude: lat,
    longitude: lng,
    current: 'temperature_2m,relative_humidity_2m,apparent_temperature,weather_code,wind_speed_10m',
    daily: 'weather_code,temperature_2m_max,temperature_2m_min',
    timezone: 'auto',
    forecast_days: '7',
  })
