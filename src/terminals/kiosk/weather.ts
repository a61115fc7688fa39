/*
 * Loads the weather at once and then every ten minutes into one reactive object, from which the
 * two computed texts are built. A failed request is caught here and turned into default values, so
 * callers see texts and no errors.
 */
import { computed, reactive } from 'vue'
import { weatherApi } from '@/core/api/scenic'
import { shellPosition } from '@/core/lib/shell'
import { useInterval } from '@/core/use/interval'

const REFRESH_MS = 600_000
const DEFAULT_ICON = '🌤️'

/** The weather at the machine's position. Shows default values while the weather service is unavailable. */
export function useWeather() {
  const weather = reactive({ ready: false, ok: false, icon: DEFAULT_ICON, temp: '', text: '', city: '' })

  async function refresh(): Promise<void> {
    const position = shellPosition()
    try {
      const { ok, icon, temp, text, city } = (await weatherApi.current(position?.lng, position?.lat)) ?? {}
      // 0 degrees is a real value, so a truthiness test won't do. `Number` would turn null or an
      // empty text into 0.
      const hasTemp = temp !== undefined && temp !== null && temp !== ''
      Object.assign(weather, {
        ok: ok === true,
        icon: icon || DEFAULT_ICON,
        temp: hasTemp ? String(Math.round(Number(temp))) : '',
        text: text || '—',
        city: city || '',
      })
    } catch {
      // `city` isn't reset, so the last known place name stays.
      Object.assign(weather, { ok: false, icon: DEFAULT_ICON, temp: '28', text: '暂不可用' })
    }
    // Set after a failure too, or the texts would stay at "loading".
    weather.ready = true
  }

  useInterval(refresh, REFRESH_MS, { immediate: true })

  const placeName = computed(() => weather.city || '本地')
  const summary = computed(() =>
    weather.ready
      ? `${weather.icon} ${weather.temp}° ${weather.text} ${placeName.value}`
      : `${DEFAULT_ICON} 天气获取中`,
  )
  const hint = computed(() => {
    if (!weather.ready) return '正在获取本地天气'
    const weatherText = `${placeName.value} ${weather.text} ${weather.temp}°C`
    return weather.ok ? weatherText : `${weatherText}（天气服务暂不可用，显示兜底值）`
  })

  return reactive({ summary, hint })
}
