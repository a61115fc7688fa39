import { createDice } from '../core/dice'
import type { Coordinates } from '../core/distance'

/** WMO weather codes by season. A code that is listed more often is drawn more often. */
const WINTER = [0, 1, 1, 2, 3, 3, 45, 51, 61, 71, 73]
const SPRING = [0, 1, 2, 2, 3, 45, 51, 61, 61, 63, 80]
const SUMMER = [0, 0, 1, 1, 2, 2, 3, 61, 80, 82, 95]
const AUTUMN = [0, 0, 1, 1, 2, 2, 3, 3, 51, 61, 63]
const SKIES = [WINTER, WINTER, SPRING, SPRING, SPRING, SUMMER, SUMMER, SUMMER, AUTUMN, AUTUMN, AUTUMN, WINTER]

const SNOW = 71
const COLDEST_MONTH = 0.5
const isSnow = (code: number) => code >= SNOW && code < 80

/** The simulated weather of a day at a place. It is the same for every request. */
export function weatherOn(day: string, { latitude, longitude }: Coordinates) {
  const seed = `${day} ${latitude.toFixed(1)} ${longitude.toFixed(1)}`
  const dice = createDice([...seed].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) | 0, 7))
  const month = Number(day.slice(5, 7)) - 1
  const southern = latitude < 0 ? 6 : 0
  const season = -Math.cos(((month + southern - COLDEST_MONTH) / 6) * Math.PI)
  const distance = Math.abs(latitude)
  const mean = 29 - distance * 0.4 + season * distance * 0.35 + dice.below(50) / 10 - 2.5
  const code = dice.pick(SKIES[(month + southern) % 12]!)
  const high = mean + 2 + dice.below(30) / 10
  return {
    // Snow becomes rain when it is warmer than 5 °C.
    code: isSnow(code) && high > 5 ? code - 10 : code,
    high,
    low: high - 5 - dice.below(30) / 10,
    humidity: (code > 3 ? 74 : 52) + dice.below(18),
    wind: 4 + dice.below(200) / 10,
  }
}

/** The temperature at an hour of the day, with its maximum at 15:00. */
export const temperatureAt = (hour: number, { high, low }: { high: number; low: number }): number =>
  (high + low) / 2 + ((high - low) / 2) * Math.cos(((hour - 15) / 12) * Math.PI)
