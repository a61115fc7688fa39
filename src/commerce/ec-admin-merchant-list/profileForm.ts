import type { Merchant, MerchantProfile } from '@/core/records/ec/merchants'

/** A merchant's record as the drawer edits it: no value is missing, and coordinates are what was typed. */
export type ProfileForm = Record<Exclude<keyof MerchantProfile, 'images'>, string> & { images: string[] }

const typed = (value: string | number | null | undefined) => String(value ?? '')

export const formOf = (merchant: Merchant): ProfileForm => ({
  merchantName: merchant.merchantName,
  categoryCode: typed(merchant.categoryCode),
  contactName: typed(merchant.contactName),
  contactPhone: typed(merchant.contactPhone),
  openTime: typed(merchant.openTime),
  address: typed(merchant.address),
  navAddress: typed(merchant.navAddress),
  longitude: typed(merchant.longitude),
  latitude: typed(merchant.latitude),
  businessScope: typed(merchant.businessScope),
  featuredProducts: typed(merchant.featuredProducts),
  intro: typed(merchant.intro),
  notice: typed(merchant.notice),
  coverImage: typed(merchant.coverImage),
  images: [...(merchant.images ?? [])],
})

export const writeOf = (form: ProfileForm): MerchantProfile => ({
  ...form,
  longitude: form.longitude || null,
  latitude: form.latitude || null,
})
