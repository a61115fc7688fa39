/** A place, with coordinates in the system of the map service. */
export interface MapPlace {
  name?: string
  longitude?: number | null
  latitude?: number | null
}

/** An empty text counts as missing, too. 0 is a valid coordinate. */
const isKnown = (degrees: unknown) => degrees !== undefined && degrees !== null && degrees !== ''

export const isOnMap = ({ longitude, latitude }: MapPlace): boolean => isKnown(longitude) && isKnown(latitude)

/** Link to a place in the map service. Undefined unless both coordinates are known. */
export function mapLink(
  mapService: string,
  place: MapPlace,
  extraParameters: Record<string, string> = { src: 'ticket-platform' },
): string | undefined {
  if (!isOnMap(place)) return undefined
  const query = new URLSearchParams({
    position: `${place.longitude},${place.latitude}`,
    name: place.name ?? '',
    coordinate: 'gaode',
    ...extraParameters,
  })
  return `${mapService}/marker?${query}`
}

/** Link to a search for an address in the map service. */
export const mapSearch = (mapService: string, address: string): string =>
  `${mapService}/search?${new URLSearchParams({ keyword: address })}`
