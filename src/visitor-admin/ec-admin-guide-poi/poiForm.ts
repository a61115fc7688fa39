import type { ListedPoi, PoiType, ScenicPoiWrite } from '@/core/records/ec/guide'
import { poiTypeCode } from './poiTypes'

interface PoiForm {
  name: string
  poiType: PoiType | ''
  address: string
  longitude?: number
  latitude?: number
  audioUrl: string
  openTime: string
  intro: string
  triggerRadius?: number
  sortOrder: number
  status: 0 | 1
}

/** Without a point, returns the form for a new one. */
export const formOf = (poi: Partial<ListedPoi> = {}): PoiForm => ({
  name: poi.name || poi.poiName || '',
  poiType: poiTypeCode(poi.poiType ?? '') as PoiType | '',
  address: poi.address ?? '',
  longitude: poi.longitude ?? undefined,
  latitude: poi.latitude ?? undefined,
  audioUrl: poi.audioUrl ?? '',
  openTime: poi.openTime ?? '',
  intro: poi.intro ?? '',
  triggerRadius: poi.triggerRadius ?? undefined,
  sortOrder: poi.sortOrder ?? 0,
  status: poi.status === 0 ? 0 : 1,
})

/** Called only after validation, so type and position are set. */
export const writeOf = (form: PoiForm): ScenicPoiWrite => ({
  name: form.name.trim(),
  poiType: form.poiType as PoiType,
  longitude: form.longitude!,
  latitude: form.latitude!,
  audioUrl: form.audioUrl.trim() || undefined,
  openTime: form.openTime.trim() || undefined,
  intro: form.intro.trim() || undefined,
  // Not trimmed, so that an unedited address stays exactly as it was.
  address: form.address || undefined,
  triggerRadius: form.triggerRadius ?? undefined,
  sortOrder: form.sortOrder,
  status: form.status,
})
