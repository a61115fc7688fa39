import type { Position } from '@/core/lib/shell'
import { fetchExternal } from './fetchExternal'

export interface PlaceName {
  name: string
  /** Same as `name`. */
  full: string
  district: string
  street: string
}

interface PlaceReply {
  locality?: string
  localityInfo?: { informative?: Array<{ name?: string }> }
  city?: string
  principalSubdivision?: string
}

/** Finds the name of a position. Null if that fails. */
export async function reverseGeocode(host: string, { lng, lat }: Position): Promise<PlaceName | null> {
  if (!host) return null
  try {
    const reply = await fetchExternal<PlaceReply>(`${host}/data/reverse-geocode-client`, 3500, {
      latitude: lat,
      longitude: lng,
      localityLanguage: 'zh',
    })
    return nameFrom(reply)
  } catch {
    return null
  }
}

export function nameFrom({ locality, localityInfo, city, principalSubdivision }: PlaceReply): PlaceName {
  const street = locality || localityInfo?.informative?.[0]?.name || ''
  // A set, because some cities, such as Shanghai, are provinces too and would appear twice.
  const parts = new Set([principalSubdivision, city, street].filter(Boolean))
  const name = [...parts].join(' ') || '当前位置'
  return { name, full: name, district: city || principalSubdivision || '', street }
}
