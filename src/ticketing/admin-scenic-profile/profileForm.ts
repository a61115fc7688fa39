/*
 * Converts a scenic area into the values of its edit form and back. `formOf` replaces missing
 * values so that inputs have something to show, and `writeOf` turns empty texts into null again
 * for saving.
 */
import type { ScenicProfileRecord, ScenicProfileWrite } from '@/core/records/scenic'

/** Form values of a scenic area. Texts are never null, and a cleared number is undefined. */
export interface ProfileForm {
  name: string
  province: string
  city: string
  address: string
  longitude: string
  latitude: string
  category: string
  qualityLevel: string
  manageLevel: string
  openTime: string
  contactPhone: string
  /**
   * True only for a flag of exactly 1; a missing flag counts as a single entry.
   */
  severalEntries: boolean
  kioskCount?: number
  handheldCount?: number
  /**
   * Any status except 0 counts as enabled, so an area without one is saved with 1.
   */
  enabled: boolean
}

/**
 * Uses `??`, so a 0 becomes "0" and not an empty text.
 */
const text = (value: string | number | null | undefined) => String(value ?? '')

export const formOf = (area: ScenicProfileRecord): ProfileForm => ({
  name: text(area.name),
  province: text(area.province),
  city: text(area.city),
  address: text(area.address),
  longitude: text(area.longitude),
  latitude: text(area.latitude),
  category: text(area.category),
  qualityLevel: text(area.qualityLevel),
  manageLevel: text(area.manageLevel),
  openTime: text(area.openTime),
  contactPhone: text(area.contactPhone),
  severalEntries: area.multiEntryFlag === 1,
  kioskCount: area.kioskCount ?? 0,
  handheldCount: area.handheldCount ?? 0,
  enabled: area.status !== 0,
})

/**
 * A cleared count is saved as 0. An empty `name` stays an empty text, unlike the other texts.
 */
export const writeOf = (form: ProfileForm, scenicId?: number): ScenicProfileWrite => ({
  scenicId,
  name: form.name,
  province: form.province || null,
  city: form.city || null,
  address: form.address || null,
  longitude: form.longitude || null,
  latitude: form.latitude || null,
  category: form.category || null,
  qualityLevel: form.qualityLevel || null,
  manageLevel: form.manageLevel || null,
  openTime: form.openTime || null,
  contactPhone: form.contactPhone || null,
  multiEntryFlag: form.severalEntries ? 1 : 0,
  kioskCount: form.kioskCount ?? 0,
  handheldCount: form.handheldCount ?? 0,
  status: form.enabled ? 1 : 0,
})
