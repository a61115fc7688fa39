/*
 * Works out which solar term a date falls in and when the next one begins. `currentSolarTerm`
 * computes the sun's longitude, picks the term whose start the sun passed last, and searches for
 * the time when the sun reaches the next start. All angles go through `normalize`, so the step
 * from 360 to 0 degrees needs no special case. The table supplies the poem, particles and colours
 * of each term.
 */
import type { Decoration } from './particles'
import type { Palette } from './scenes'

/** One of the 24 solar terms of the year. Each begins when the sun's longitude has grown by 15 degrees. */
interface SolarTerm {
  name: string
  deg: number
  poem: string
  fx: Decoration
  palette: Palette
}

export interface CurrentTerm extends Omit<SolarTerm, 'deg'> {
  nextName: string
  nextStart: Date
  daysToNext: number
}

const DAY_MS = 86_400_000
const STEP_DEGREES = 15
/**
 * Mean speed of the sun. It only sets how far ahead to search, not the result.
 */
const DEGREES_A_DAY = 0.9856

/**
 * The order must match the destructuring in `SOLAR_TERMS`. The last three items are the palette.
 */
type Row = [
  name: string,
  deg: number,
  poem: string,
  kind: Decoration['kind'],
  color: string,
  count: number,
  size: number,
  ...palette: Palette,
]

// prettier-ignore
const rows: Row[] = [
  ['立春', 315, '东风解冻 · 蛰虫始振', 'petal', '#8fd6a4', 26, 7, '#f2fbf4', '#c8e9d4', '#9ed3b4'],
  ['雨水', 330, '獭祭鱼 · 鸿雁来', 'rain', '#a8c8e8', 90, 13, '#eef4f8', '#c6d8e6', '#9ab4c8'],
  ['惊蛰', 345, '春雷响 · 万物长', 'thunder', '#cfe0f0', 70, 12, '#e9eef6', '#b9c8dd', '#8496b4'],
  ['春分', 0, '玄鸟至 · 雷乃发声', 'petal', '#f8b8ce', 34, 9, '#fdf2f6', '#f6cddc', '#eda9c2'],
  ['清明', 15, '桐始华 · 虹始见', 'rain', '#b8d0e0', 70, 11, '#f1f6f4', '#cadfd6', '#a2c4b6'],
  ['谷雨', 30, '萍始生 · 鸣鸠拂羽', 'rain', '#9fc0dc', 120, 15, '#eaf3f7', '#bfd6e4', '#8fb0c6'],
  ['立夏', 45, '蝼蝈鸣 · 王瓜生', 'spark', '#ffe08a', 30, 5, '#fdf8ea', '#f2e2b4', '#dcc98c'],
  ['小满', 60, '苦菜秀 · 麦气满', 'spark', '#f5d98a', 34, 5, '#fbf6e8', '#ecdcae', '#d8c284'],
  ['芒种', 75, '螳螂生 · 反舌无声', 'spark', '#ffd97a', 36, 5, '#fdf5e4', '#f0dfa6', '#dfc47e'],
  ['夏至', 90, '鹿角解 · 蜩始鸣', 'sun', '#ffe9a8', 18, 60, '#fff8e6', '#ffe2a0', '#f6c46a'],
  ['小暑', 105, '温风至 · 蟋蟀居壁', 'heat', '#ffd9a0', 14, 46, '#fff6ea', '#ffdfae', '#f2b878'],
  ['大暑', 120, '腐草为萤 · 土润溽暑', 'heat', '#ffc98a', 20, 52, '#fff2e4', '#ffd09a', '#eaa25c'],
  ['立秋', 135, '凉风至 · 白露降', 'leaf', '#e8b46a', 26, 11, '#fdf5ec', '#eddcb8', '#d9bd8c'],
  ['处暑', 150, '鹰乃祭鸟 · 天地始肃', 'leaf', '#d9a95f', 28, 11, '#fbf4ea', '#e8d5b0', '#cfae7c'],
  ['白露', 165, '鸿雁来 · 玄鸟归', 'dew', '#e8f4ff', 40, 4, '#f4f8fb', '#dbe8f2', '#b7cbdc'],
  ['秋分', 180, '雷始收声 · 蛰虫坯户', 'leaf', '#e0a94e', 32, 12, '#fdf6ea', '#ecd9a8', '#d4b57a'],
  ['寒露', 195, '鸿雁来宾 · 菊有黄华', 'dew', '#dcefff', 44, 4, '#f2f7fa', '#d6e5ee', '#adc4d2'],
  ['霜降', 210, '豺乃祭兽 · 草木黄落', 'frost', '#f2f8ff', 46, 5, '#f5f8fa', '#dde6ec', '#b9c6cf'],
  ['立冬', 225, '水始冰 · 地始冻', 'snow', '#ffffff', 40, 4, '#f6f9fb', '#dbe4ea', '#b3c0c9'],
  ['小雪', 240, '虹藏不见 · 天气上腾', 'snow', '#ffffff', 64, 4, '#f7fafb', '#dee7ec', '#b8c6ce'],
  ['大雪', 255, '鹖鴠不鸣 · 荔挺出', 'snow', '#ffffff', 96, 6, '#f8fbfc', '#e2ebf0', '#c2d0d8'],
  ['冬至', 270, '蚯蚓结 · 麋角解', 'snow', '#fff4e0', 60, 5, '#fdf6f2', '#ecd9cf', '#c9ada0'],
  ['小寒', 285, '雁北乡 · 鹊始巢', 'snow', '#ffffff', 78, 5, '#f7fafc', '#e0e9ef', '#bcc9d2'],
  ['大寒', 300, '鸡始乳 · 征鸟厉疾', 'frost', '#f0f7ff', 52, 6, '#f5f9fb', '#dde7ee', '#b6c4ce'],
]

/**
 * The degrees must cover each multiple of 15 from 0 to 345 once, because the next term is looked
 * up by them. The order of the rows doesn't matter for that.
 */
export const SOLAR_TERMS: SolarTerm[] = rows.map(
  ([name, deg, poem, kind, color, count, size, ...palette]) => ({
    name,
    deg,
    poem,
    fx: { kind, color, count, size },
    palette,
  }),
)

/**
 * The remainder of a negative number is negative in JavaScript, so 360 is added: -10 becomes 350,
 * and 365 becomes 5.
 */
const normalize = (degrees: number) => ((degrees % 360) + 360) % 360

/** Ecliptic longitude of the sun, in degrees from 0 up to 360. */
export function solarLongitude(date: Date | number): number {
  // Centuries of 36525 days since noon UTC on 1 January 2000, and negative before that.
  const centuries = (Number(date) / DAY_MS + 2440587.5 - 2451545) / 36525
  const mean = 280.46646 + 36000.76983 * centuries + 0.0003032 * centuries ** 2
  const anomaly = ((357.52911 + 35999.05029 * centuries - 0.0001537 * centuries ** 2) * Math.PI) / 180
  // The sun's apparent speed varies over the year. This correction moves the mean longitude by up
  // to about 1.9 degrees either way.
  const centre =
    (1.914602 - 0.004817 * centuries) * Math.sin(anomaly) +
    (0.019993 - 0.000101 * centuries) * Math.sin(2 * anomaly) +
    0.000289 * Math.sin(3 * anomaly)
  return normalize(mean + centre)
}

/** Smallest angle from `b` to `a`, above -180 and up to 180 degrees. */
export function angleDelta(a: number, b: number): number {
  // For 359 and 0, `ahead` is 359 and the result -1. For 1 and 359, it is 2.
  const ahead = normalize(a - b)
  return ahead > 180 ? ahead - 360 : ahead
}

/** Finds when the sun reaches a longitude, by bisection. It must do so once between the two times. */
export function findLongitudeTime(deg: number, from: number, to: number): number {
  // Each round halves the range. After 42 rounds, a range of 17 days is far shorter than a
  // millisecond.
  for (let round = 0; round < 42; round++) {
    const middle = (from + to) / 2
    // A negative angle means that the sun hasn't arrived yet. This holds only within 180 degrees
    // of the target, so the range must be much shorter than a year.
    if (angleDelta(solarLongitude(middle), deg) < 0) from = middle
    else to = middle
  }
  return (from + to) / 2
}

export function currentSolarTerm(date = new Date()): CurrentTerm {
  const now = date.getTime()
  const longitude = solarLongitude(now)
  /** How far the sun has moved since the term began. */
  const degreesSince = ({ deg }: SolarTerm) => normalize(longitude - deg)
  // At longitude 350, the term at 345 is 5 degrees back and the one at 0 is 350 back, so the first
  // wins. `deg` is taken out here because the result doesn't include it.
  const { deg, ...term } = SOLAR_TERMS.reduce((latest, other) =>
    degreesSince(other) < degreesSince(latest) ? other : latest,
  )
  const next = SOLAR_TERMS.find((one) => one.deg === (deg + STEP_DEGREES) % 360)!
  const daysLeft = (STEP_DEGREES - normalize(longitude - deg)) / DEGREES_A_DAY
  // With 10 degrees left, the estimate is 10.1 days, and the search runs from half a day ago to
  // 11.6 days ahead. The margins make up for the sun's uneven speed.
  const nextStart = findLongitudeTime(next.deg, now - DAY_MS / 2, now + (daysLeft + 1.5) * DAY_MS)
  return {
    ...term,
    nextName: next.name,
    nextStart: new Date(nextStart),
    daysToNext: Math.max(0, Math.ceil((nextStart - now) / DAY_MS)),
  }
}
