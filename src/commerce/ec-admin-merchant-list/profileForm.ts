/*
 * Turns a merchant's record into the texts that a form edits, and the edited texts back into the
 * profile to write. Only the coordinates are converted on the way back.
 */
import type { Merchant, MerchantProfile } from '@/core/records/ec/merchants'

/** Form values of a merchant's record. Missing values are empty texts, and coordinates are texts too. */
export type ProfileForm = Record<Exclude<keyof MerchantProfile, 'images'>, string> & { images: string[] }

/**
 * Only null and undefined become empty, so a coordinate of 0 stays "0".
 */
const textOf = (value: string | number | null | undefined) => String(value ?? '')

/**
 * The image list is copied, so adding or removing an image in the form leaves the record's own
 * array unchanged.
 */
export const formOf = (merchant: Merchant): ProfileForm => ({
  merchantName: merchant.merchantName,
  categoryCode: textOf(merchant.categoryCode),
  contactName: textOf(merchant.contactName),
  contactPhone: textOf(merchant.contactPhone),
  openTime: textOf(merchant.openTime),
  address: textOf(merchant.address),
  navAddress: textOf(merchant.navAddress),
  longitude: textOf(merchant.longitude),
  latitude: textOf(merchant.latitude),
  businessScope: textOf(merchant.businessScope),
  featuredProducts: textOf(merchant.featuredProducts),
  intro: textOf(merchant.intro),
  notice: textOf(merchant.notice),
  coverImage: textOf(merchant.coverImage),
  images: [...(merchant.images ?? [])],
})

/**
 * A cleared coordinate is written as null, while the text "0" is kept because it isn't empty.
 * Other cleared texts are written as ''.
 */
export const writeOf = (form: ProfileForm): MerchantProfile => ({
  ...form,
  longitude: form.longitude || null,
  latitude: form.latitude || null,
})
