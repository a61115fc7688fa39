import { clockTime, formatDate } from '../../src/core/lib/dates'
import type { Weather } from '../../src/core/records/scenic'
import { createDice } from '../core/dice'
import type { Scope } from '../core/world'

const SKIES = [
  ['☀️', '晴'],
  ['🌤️', '晴间多云'],
  ['⛅', '多云'],
  ['☁️', '阴'],
  ['🌧️', '小雨'],
] as const

/** Mean temperature of each month on this coast. */
const MONTHS = [6, 7, 11, 16, 21, 25, 29, 28, 25, 20, 14, 8]

/** The same for the whole day, and warmest after noon. */
export function weatherAt(time: number) {
  const day = formatDate(time)
  const dice = createDice(Number(day.replaceAll('-', '')))
  const [icon, text] = dice.pick([...SKIES])
  const hour = Number(clockTime(new Date(time)).slice(0, 2))
  const warmth = 4 * Math.cos(((hour - 14) / 12) * Math.PI)
  const temp = MONTHS[Number(day.slice(5, 7)) - 1]! + dice.below(5) - 2 + warmth
  return { icon, text, temp }
}

export const weatherNow = (scope: Scope): Weather => ({ ok: true, ...weatherAt(scope.now()), city: '澄湾' })
