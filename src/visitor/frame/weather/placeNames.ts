import type { Position } from '@/core/lib/shell'
import { askOutside } from './askOutside'

export interface PlaceName {
  name: string
  /** The same text. */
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

/** How the place of a position is called; nothing when that can't be had. */
export async function reverseGeocode(host: string, { lng, lat }: Position): Promise<PlaceName | null> {
  if (!host) return null
  try {
    const reply = await askOutside<PlaceReply>(`${host}/data/reverse-geocode-client`, 3500, {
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
  // A city that is a province too would be named twice.
  const parts = new Set([principalSubdivision, city, street].filter(Boolean))
  const name = [...parts].join(' ') || '当前位置'
  return { name, full: name, district: city || principalSubdivision || '', street }
}
