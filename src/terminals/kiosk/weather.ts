import { computed, reactive } from 'vue'
import { weatherApi } from '@/core/api/scenic'
import { shellPosition } from '@/core/lib/shell'
import { useInterval } from '@/core/use/interval'

const EVERY_MS = 600_000
const ANY_SKY = '🌤️'

/** The weather where the machine stands, or something that looks like it while nobody knows. */
export function useWeather() {
  const weather = reactive({ ready: false, ok: false, icon: ANY_SKY, temp: '', text: '', city: '' })

  async function refresh(): Promise<void> {
    const place = shellPosition()
    try {
      const { ok, icon, temp, text, city } = (await weatherApi.current(place?.lng, place?.lat)) ?? {}
      Object.assign(weather, {
        ok: ok === true,
        icon: icon || ANY_SKY,
        temp: temp === undefined || temp === null || temp === '' ? '' : String(Math.round(Number(temp))),
        text: text || '—',
        city: city || '',
      })
    } catch {
      Object.assign(weather, { ok: false, icon: ANY_SKY, temp: '28', text: '暂不可用' })
    }
    weather.ready = true
  }

  useInterval(refresh, EVERY_MS, { immediate: true })

  const place = computed(() => weather.city || '本地')
  const line = computed(() =>
    weather.ready
      ? `${weather.icon} ${weather.temp}° ${weather.text} ${place.value}`
      : `${ANY_SKY} 天气获取中`,
  )
  const hint = computed(() => {
    if (!weather.ready) return '正在获取本地天气'
    const found = `${place.value} ${weather.text} ${weather.temp}°C`
    return weather.ok ? found : `${found}（天气服务暂不可用，显示兜底值）`
  })

  return reactive({ line, hint })
}
