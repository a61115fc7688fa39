/** A place in the map service's own coordinates. */
export interface MapPlace {
  name?: string
  longitude?: number | null
  latitude?: number | null
}

export const isOnMap = ({ longitude, latitude }: MapPlace): boolean =>
  [longitude, latitude].every((degrees) => (degrees ?? '') !== '')

/** The place on the outside map; undefined unless both coordinates are known. */
export function mapLink(
  mapService: string,
  place: MapPlace,
  more: Record<string, string> = { src: 'ticket-platform' },
): string | undefined {
  if (!isOnMap(place)) return undefined
  const query = new URLSearchParams({
    position: `${place.longitude},${place.latitude}`,
    name: place.name ?? '',
    coordinate: 'gaode',
    ...more,
  })
  return `${mapService}/marker?${query}`
}

/** What the outside map finds for an address. */
export const mapSearch = (mapService: string, address: string): string =>
  `${mapService}/search?${new URLSearchParams({ keyword: address })}`
