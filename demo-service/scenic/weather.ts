import { formatDate } from '../../src/core/lib/dates'
import type { Weather } from '../../src/core/records/scenic'
import type { Scope } from '../core/world'
import { temperatureAt, weatherOn } from '../weather/climate'

const PARK = { latitude: 30.13, longitude: 121.94 }

/** Icon and text for each WMO weather code, the same as in the visitor app's forecast. */
export const SKIES: Record<number, [icon: string, text: string]> = {
  0: ['☀️', '晴'],
  1: ['🌤️', '大致晴朗'],
  2: ['⛅', '多云'],
  3: ['☁️', '阴'],
  45: ['🌫️', '雾'],
  51: ['🌦️', '毛毛雨'],
  61: ['🌦️', '小雨'],
  63: ['🌧️', '中雨'],
  71: ['🌨️', '小雪'],
  73: ['🌨️', '中雪'],
  80: ['🌦️', '阵雨'],
  82: ['⛈️', '暴雨'],
  95: ['⛈️', '雷阵雨'],
}

/** The weather in the park at a time, from the simulated forecast. */
export function weatherAt(time: number) {
  const day = weatherOn(formatDate(time), PARK)
  const [icon, text] = SKIES[day.code]!
  return { icon, text, temp: temperatureAt(new Date(time).getHours(), day) }
}

export const weatherNow = (scope: Scope): Weather => ({ ok: true, ...weatherAt(scope.now()), city: '澄湾' })
