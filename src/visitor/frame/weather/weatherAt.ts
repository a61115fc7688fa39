import { loadSettings } from '@/core/settings'
import type { Position } from '@/core/lib/shell'
import { storageGetJson, storageSetJson } from '@/core/lib/storage'
import { fetchForecast, parseForecast, STATIC_WEATHER, type WeatherDay, type WeatherToday } from './forecast'
import { reverseGeocode, type PlaceName } from './placeNames'

const FRESH_MS = 600_000

interface WeatherCacheEntry {
  /** When it was written. */
  ts: number
  geo: PlaceName | null
  today: WeatherToday
  week?: WeatherDay[]
}

/** Name and weather of a position. What was found some minutes ago within the same kilometre still holds. */
export async function weatherAt(position: Position): Promise<WeatherCacheEntry> {
  const key = `tp_weather_${position.lng.toFixed(2)}_${position.lat.toFixed(2)}`
  const known = storageGetJson<WeatherCacheEntry>(key)
  // A clock that was set back would keep an entry for long.
  if (known?.today && Math.abs(Date.now() - known.ts) <= FRESH_MS) return known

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
  const found = { ts: Date.now(), geo, ...weather }
  storageSetJson(key, found)
  return found
}
