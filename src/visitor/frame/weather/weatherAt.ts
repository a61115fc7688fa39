import { loadSettings } from '@/core/settings'
import type { Position } from '@/core/lib/shell'
import { storageGetJson, storageSetJson } from '@/core/lib/storage'
import { fetchForecast, parseForecast, STATIC_WEATHER, type WeatherDay, type WeatherToday } from './forecast'
import { reverseGeocode, type PlaceName } from './placeNames'

const FRESH_MS = 600_000

interface WeatherCacheEntry {
  /** When it was stored, in milliseconds since 1970. */
  ts: number
  geo: PlaceName | null
  today: WeatherToday
  week?: WeatherDay[]
}

/** Name and weather of a position. An entry for the same square kilometre is reused for ten minutes. */
export async function weatherAt(position: Position): Promise<WeatherCacheEntry> {
  const key = `tp_weather_${position.lng.toFixed(2)}_${position.lat.toFixed(2)}`
  const cached = storageGetJson<WeatherCacheEntry>(key)
  // `abs`, because a clock that was set back would make the entry look fresh for a long time.
  if (cached?.today && Math.abs(Date.now() - cached.ts) <= FRESH_MS) return cached

  const { forecastService, placeNameService } = await loadSettings()
  const [geo, weather] = await Promise.all([
    reverseGeocode(placeNameService, position),
    fetchForecast(forecastService, position)
      .then(parseForecast)
      .catch(() => {
        console.warn('[weather] 拉取失败，回退静态')
        return { today: STATIC_WEATHER, week: [] }
      }),
  ])
  const entry = { ts: Date.now(), geo, ...weather }
  storageSetJson(key, entry)
  return entry
}
