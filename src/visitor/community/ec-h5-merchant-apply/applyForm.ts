/*
 * Defines the application form, its check and its conversion for the service. The form is either
 * empty or prefilled from a returned application. `applyProblem` should pass before `writeOf` is
 * used, because `writeOf` checks nothing itself.
 */
import { MOBILE_PATTERN } from '@/core/records/common'
import type { MerchantApplication, MerchantApplicationWrite } from '@/core/records/ec/merchants'

/** All fields are texts. Missing pictures are ''. */
export type ApplyForm = Record<Exclude<keyof MerchantApplicationWrite, 'applySource'>, string>

export const emptyForm = (): ApplyForm => ({
  categoryCode: '',
  merchantName: '',
  contactName: '',
  contactPhone: '',
  featuredProducts: '',
  businessScope: '',
  openTime: '',
  address: '',
  navAddress: '',
  longitude: '',
  latitude: '',
  licenseUrl: '',
  coverImage: '',
  intro: '',
})

/** The form for correcting a returned application. The phone number must be typed again. */
export const formFor = (returned: MerchantApplication): ApplyForm => ({
  ...emptyForm(),
  categoryCode: returned.categoryCode ?? '',
  merchantName: returned.merchantName ?? '',
  contactName: returned.contactName ?? '',
  featuredProducts: returned.featuredProducts ?? '',
  address: returned.address ?? '',
})

/** The first missing or invalid field, with its message. */
export function applyProblem(form: ApplyForm, confirmed: boolean): Record<string, string> | undefined {
  // A text of blanks counts as missing.
  const isFilled = (field: keyof ApplyForm) => form[field].trim() !== ''
  if (!form.categoryCode) return { categoryCode: '请选择经营业态' }
  if (!isFilled('merchantName')) return { merchantName: '请填写商家名称' }
  if (!isFilled('contactName')) return { contactName: '请填写联系人姓名' }
  // Blanks around the number are ignored by this check. Ten digits such as 1397700123 fail, and so
  // does 12977001234, which is no mobile number.
  if (!MOBILE_PATTERN.test(form.contactPhone.trim())) return { contactPhone: '请填写正确的 11 位手机号' }
  if (!isFilled('featuredProducts')) return { featuredProducts: '请填写特色产品' }
  if (!isFilled('address')) return { address: '请填写店铺地址' }
  // The consent comes last, so it is only asked for once the fields are right.
  return confirmed ? undefined : { confirmed: '请先勾选信息真实性确认' }
}

export function writeOf({ licenseUrl, coverImage, ...form }: ApplyForm): MerchantApplicationWrite {
  // Without a landmark, the address is used for navigation: '码头街 20 号' then appears in both
  // fields.
  const application: MerchantApplicationWrite = {
    ...form,
    navAddress: form.navAddress || form.address,
    applySource: 'H5',
  }
  // An empty picture is left out altogether, instead of being sent as ''.
  if (licenseUrl) application.licenseUrl = licenseUrl
  if (coverImage) application.coverImage = coverImage
  return application
}
