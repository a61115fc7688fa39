import { computed, getCurrentScope, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { currentPosition } from '@/core/lib/position'
import { onShellEvent, positionFrom, shellPosition, type Position } from '@/core/lib/shell'
import type { DefaultPlace } from '@/core/settings'
import { useToday } from '@/core/use/parkTime'
import { NOT_LOADED, STATIC_WEATHER, type WeatherDay, type WeatherToday } from './forecast'
import { weatherAt } from './weatherAt'

const PATIENCE_MS = 5000
const NEAR_DEGREES = 0.002

export interface PlaceInfo extends DefaultPlace {
  full?: string
  /** Set once a position came from the native app. */
  source?: 'app'
}

/** Where the visitor is and what the weather is there. It follows the native app, which knows best. */
export function useLocationWeather(defaultPlace: DefaultPlace) {
  const located = ref(false)
  const city = shallowRef<PlaceInfo>({ ...defaultPlace })
  const today = shallowRef<WeatherToday>(NOT_LOADED)
  const week = shallowRef<WeatherDay[]>([])
  const tempText = computed(() => `${today.value.temp}°C`)
  const addrText = computed(() => city.value.name || city.value.full || defaultPlace.name)

  /** What was asked for last. A reply for an earlier position comes too late. */
  let asked: Position | undefined
  let followsApp = false
  const scope = getCurrentScope()!

  async function load(position: Position, source?: 'app') {
    asked = position
    if (source) followsApp = true
    const found = await weatherAt(position)
    if (asked !== position) return
    city.value = { ...city.value, ...found.geo, ...position, ...(source && { source }) }
    today.value = found.today
    week.value = found.week ?? []
    located.value = true
  }

  async function loadDefault() {
    const { lng, lat } = defaultPlace
    if (lng !== undefined && lat !== undefined) return load({ lng, lat })
    today.value = STATIC_WEATHER
    located.value = true
  }

  async function locate() {
    const known = shellPosition()
    if (known) return load(known, 'app')
    if (!navigator.geolocation) return loadDefault()

    const answer = currentPosition({ maximumAge: 600_000 })
    const inTime = await Promise.race([answer, new Promise<void>((end) => setTimeout(end, PATIENCE_MS))])
    if (!inTime && scope.active && !followsApp) void loadDefault()
    const found = await answer
    if (found && scope.active && !followsApp) await load({ lng: found.longitude, lat: found.latitude })
  }

  const hasMoved = ({ lng, lat }: Position) =>
    !asked || Math.abs(asked.lng - lng) >= NEAR_DEGREES || Math.abs(asked.lat - lat) >= NEAR_DEGREES

  const stopListening = onShellEvent('app:location', (detail) => {
    const position = positionFrom(detail) ?? shellPosition()
    if (position && (!located.value || hasMoved(position))) void load(position, 'app')
  })
  onScopeDispose(() => {
    stopListening()
  })
  watch(useToday(), () => asked && void load(asked))

  void locate()

  return { located, city, today, week, tempText, addrText, locate }
}

export type LocationWeather = ReturnType<typeof useLocationWeather>
