import { clockTime } from '../../src/core/lib/dates'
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
export function weatherNow(scope: Scope): Weather {
  const day = scope.day()
  const dice = createDice(Number(day.replaceAll('-', '')))
  const [icon, text] = dice.pick([...SKIES])
  const hour = Number(clockTime(new Date(scope.now())).slice(0, 2))
  const warmth = 4 * Math.cos(((hour - 14) / 12) * Math.PI)
  const temp = MONTHS[Number(day.slice(5, 7)) - 1]! + dice.below(5) - 2 + warmth
  return { ok: true, icon, text, temp, city: '澄湾' }
}
