/** Where the device was last found, for the pages that are opened from the list. */
export interface Position {
  lat: number
  lng: number
}

const KEY = 'ec_geo'

export function keepPosition({ lat, lng }: Position): void {
  try {
    sessionStorage.setItem(KEY, JSON.stringify({ lat, lng }))
  } catch {
    // Without storage a store's page shows no distance.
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
