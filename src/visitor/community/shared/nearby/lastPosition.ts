/** The last position of the device, for the store pages that are opened from the list. */
export interface Position {
  lat: number
  lng: number
}

const KEY = 'ec_geo'

export function savePosition({ lat, lng }: Position): void {
  try {
    sessionStorage.setItem(KEY, JSON.stringify({ lat, lng }))
  } catch {
    // Without storage, the store pages show no distance.
  }
}

export function lastPosition(): Position | undefined {
  try {
    const { lat, lng } = Object(JSON.parse(sessionStorage.getItem(KEY) ?? ''))
    return typeof lat === 'number' && typeof lng === 'number' ? { lat, lng } : undefined
  } catch {
    return undefined
  }
}
