/** A place in the map service's own coordinates. */
export interface MapPlace {
  name?: string
  longitude?: number | null
  latitude?: number | null
}

export const isOnMap = ({ longitude, latitude }: MapPlace): boolean =>
  [longitude, latitude].every((degrees) => (degrees ?? '') !== '')

/** The place on the outside map; undefined unless both coordinates are known. */
export function mapLink(mapService: string, place: MapPlace): string | undefined {
  if (!isOnMap(place)) return undefined
  const query = new URLSearchParams({
    position: `${place.longitude},${place.latitude}`,
    name: place.name ?? '',
    src: 'ticket-platform',
    coordinate: 'gaode',
  })
  return `${mapService}/marker?${query}`
}
