/*
 * Keeps the visitor's place and its weather as reactive state. `locate` runs at once and chooses
 * between the app's position, the browser's and the default place, and all positions end in
 * `load`, which fetches the weather and fills the state. App events and a new day call `load`
 * again. `requested` and `followsApp` settle which source and which reply count when several
 * overlap.
 */
import { computed, getCurrentScope, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { currentPosition } from '@/core/lib/position'
import { onShellEvent, positionFrom, shellPosition, type Position } from '@/core/lib/shell'
import type { DefaultPlace } from '@/core/settings'
import { useToday } from '@/core/use/parkTime'
import { NOT_LOADED, STATIC_WEATHER, type WeatherDay, type WeatherToday } from './forecast'
import { weatherAt } from './weatherAt'

/** After this time, the default place is shown until the browser returns a position. */
const LOCATING_LIMIT_MS = 5000
/** About 200 m. Smaller moves don't load the weather again. */
const NEAR_DEGREES = 0.002

export interface PlaceInfo extends DefaultPlace {
  full?: string
  /** Set once a position came from the native app. */
  source?: 'app'
}

/** The visitor's place and its weather. Positions from the native app replace that of the browser. */
export function useLocationWeather(defaultPlace: DefaultPlace) {
  const located = ref(false)
  const city = shallowRef<PlaceInfo>({ ...defaultPlace })
  const today = shallowRef<WeatherToday>(NOT_LOADED)
  const week = shallowRef<WeatherDay[]>([])
  const tempText = computed(() => `${today.value.temp}°C`)
  const addrText = computed(() => city.value.name || city.value.full || defaultPlace.name)

  /** The position of the latest request. Replies for earlier positions are ignored. */
  let requested: Position | undefined
  let followsApp = false
  // Taken now, because there is no current scope after an `await`. The composable must therefore
  // be called inside one.
  const scope = getCurrentScope()!

  async function load(position: Position, source?: 'app') {
    requested = position
    if (source) followsApp = true
    const weather = await weatherAt(position)
    // Compares the objects, not the coordinates, so a newer request wins even for the same place.
    if (requested !== position) return
    // The position comes after `geo`, so that the exact coordinates win. A later load without a
    // source keeps `app`.
    city.value = { ...city.value, ...weather.geo, ...position, source: source ?? city.value.source }
    today.value = weather.today
    week.value = weather.week ?? []
    located.value = true
  }

  async function loadDefault() {
    const { lng, lat } = defaultPlace
    if (lng !== undefined && lat !== undefined) return load({ lng, lat })
    today.value = STATIC_WEATHER
    located.value = true
  }

  async function locate() {
    const appPosition = shellPosition()
    if (appPosition) return load(appPosition, 'app')
    if (!navigator.geolocation) return loadDefault()

    const locating = currentPosition({ maximumAge: 600_000 })
    const timeLimit = new Promise<void>((resolve) => setTimeout(resolve, LOCATING_LIMIT_MS))
    // Asked again after each wait, since the component may be gone or the app may have sent a
    // position.
    const isNeeded = () => scope.active && !followsApp
    // A refusal ends the race early, so the default place doesn't wait for the limit.
    const positionInTime = await Promise.race([locating, timeLimit])
    if (!positionInTime && isNeeded()) void loadDefault()
    // The browser may still answer after the limit, and then its position replaces the default
    // place.
    const device = await locating
    if (device && isNeeded()) await load({ lng: device.longitude, lat: device.latitude })
  }

  // Compares with the last requested position, not the last one received, so many small moves add
  // up until they reach the limit.
  const hasMoved = ({ lng, lat }: Position) =>
    !requested ||
    Math.abs(requested.lng - lng) >= NEAR_DEGREES ||
    Math.abs(requested.lat - lat) >= NEAR_DEGREES

  const stopListening = onShellEvent('app:location', (detail) => {
    const position = positionFrom(detail) ?? shellPosition()
    if (position && (!located.value || hasMoved(position))) void load(position, 'app')
  })
  onScopeDispose(stopListening)
  watch(useToday(), () => {
    // Without a requested position there are only static values, and nothing to load for the new
    // day.
    if (requested) void load(requested)
  })

  void locate()

  return { located, city, today, week, tempText, addrText, locate }
}

export type LocationWeather = ReturnType<typeof useLocationWeather>
