import { MOBILE_PATTERN } from '@/core/records/common'
import type { MerchantApplication, MerchantApplicationWrite } from '@/core/records/ec/merchants'

/** An application as it is typed; pictures that aren't there are empty. */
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

/** What to begin with when the platform wants an application anew. The phone number is typed again. */
export const formAfter = (returned: MerchantApplication): ApplyForm => ({
  ...emptyForm(),
  categoryCode: returned.categoryCode ?? '',
  merchantName: returned.merchantName ?? '',
  contactName: returned.contactName ?? '',
  featuredProducts: returned.featuredProducts ?? '',
  address: returned.address ?? '',
})

/** The first thing that is missing or wrong, by its field. */
export function applyProblem(form: ApplyForm, confirmed: boolean): Record<string, string> | undefined {
  const says = (field: keyof ApplyForm) => form[field].trim() !== ''
  if (!form.categoryCode) return { categoryCode: '请选择经营业态' }
  if (!says('merchantName')) return { merchantName: '请填写商家名称' }
  if (!says('contactName')) return { contactName: '请填写联系人姓名' }
  if (!MOBILE_PATTERN.test(form.contactPhone.trim())) return { contactPhone: '请填写正确的 11 位手机号' }
  if (!says('featuredProducts')) return { featuredProducts: '请填写特色产品' }
  if (!says('address')) return { address: '请填写店铺地址' }
  return confirmed ? undefined : { confirmed: '请先勾选信息真实性确认' }
}

export function writeOf({ licenseUrl, coverImage, ...form }: ApplyForm): MerchantApplicationWrite {
  return {
    ...form,
    navAddress: form.navAddress || form.address,
    ...(licenseUrl && { licenseUrl }),
    ...(coverImage && { coverImage }),
    applySource: 'H5',
  }
}
