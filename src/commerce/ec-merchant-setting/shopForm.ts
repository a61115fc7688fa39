/*
 * Converts a shop record into form values and back into a request body, and holds the rules that
 * check the form in between. `formOf` fills the form, `SHOP_RULES` judges what was typed, and
 * `writeOf` expects values that have passed these rules. The keys of `EMPTY` decide which text
 * fields are taken from a record.
 */
import type { FormItemRule } from 'element-plus'
import { SHOP_PHONE_PATTERN, type Merchant, type MerchantShopWrite } from '@/core/records/ec/merchants'

/** Form values of a shop. All of them are texts, also the coordinates. */
const EMPTY = {
  merchantName: '',
  contactName: '',
  contactPhone: '',
  address: '',
  navAddress: '',
  longitude: '',
  latitude: '',
  openTime: '',
  intro: '',
  businessScope: '',
  featuredProducts: '',
  notice: '',
  coverImage: '',
}
export type ShopForm = typeof EMPTY & { images: string[] }

/**
 * A missing or null value becomes an empty text, but a coordinate of 0 becomes '0'. The pictures
 * are copied into a new array, so adding one to the form leaves the record unchanged.
 */
export function formOf(shop: Partial<Merchant>): ShopForm {
  const names = Object.keys(EMPTY) as Array<keyof typeof EMPTY>
  const texts = Object.fromEntries(names.map((name) => [name, String(shop[name] ?? '')])) as typeof EMPTY
  return { ...texts, images: [...(shop.images ?? [])] }
}

/** Converts the validated form into the request body. */
export function writeOf({
  longitude,
  latitude,
  merchantName,
  images,
  ...texts
}: ShopForm): MerchantShopWrite {
  const others = Object.entries(texts).map(([name, text]) => [name, text.trim() || null])
  // Tests the texts, not the numbers, so '0' counts as filled in. If either is blank, both are
  // left out of the body.
  const hasPosition = longitude.trim() && latitude.trim()
  return {
    ...(Object.fromEntries(others) as Record<keyof typeof texts, string | null>),
    merchantName: merchantName.trim(),
    images,
    ...(hasPosition && { longitude: Number(longitude), latitude: Number(latitude) }),
  }
}

/** Allows degrees from `-max` to `max`, and an empty text. */
const degreesUpTo = (max: number, message: string): FormItemRule => ({
  // An empty text counts as 0 and passes. Text that isn't a number gives NaN, which fails the
  // comparison.
  validator: (_, typed: string) => Math.abs(Number(typed)) <= max,
  message,
  trigger: 'blur',
})

export const SHOP_RULES: Partial<Record<keyof ShopForm, FormItemRule>> = {
  merchantName: { required: true, whitespace: true, message: '请输入商家名称', trigger: 'blur' },
  contactPhone: { pattern: SHOP_PHONE_PATTERN, message: '请输入正确的联系电话', trigger: 'blur' },
  longitude: degreesUpTo(180, '经度应为 -180 到 180 的数字'),
  latitude: degreesUpTo(90, '纬度应为 -90 到 90 的数字'),
}
