import { dateOffset } from '@/core/lib/dates'
import type { OnboardedTenant, OnboardRequest } from '@/core/records/tenants'

type OnboardForm = Required<OnboardRequest>

const ENDS_SOON_DAYS = 30

/** The phone number always starts empty, because only a new one is sent. */
export const formOf = (tenant: Partial<OnboardedTenant> = {}): OnboardForm => ({
  province: tenant.province ?? '',
  city: tenant.city ?? '',
  name: tenant.name ?? '',
  scenicType: tenant.scenicType ?? '',
  serviceItems: [...(tenant.serviceItems ?? [])],
  contractStart: tenant.contractStart ?? '',
  contractEnd: tenant.contractEnd ?? '',
  feeYuan: tenant.feeYuan ?? '',
  payMethod: tenant.payMethod || 'offline',
  contactName: tenant.contactName ?? '',
  contactPhone: '',
  remark: tenant.remark ?? '',
})

export const requestOf = ({ contactPhone, ...form }: OnboardForm): OnboardRequest => ({
  ...form,
  feeYuan: form.feeYuan || 0,
  ...(contactPhone && { contactPhone }),
})

/** Previews how the service will build the ID of the park. Empty until a region is selected. */
export const scenicIdPreview = ({ province, city }: Pick<OnboardForm, 'province' | 'city'>): string =>
  province || city ? `${province || '省'} · ${city || '地市'} → 省份码+地市码+四位序号` : ''

/** Whether a contract ends soon or has ended. */
export const endsSoon = ({ contractEnd }: OnboardedTenant): boolean =>
  !!contractEnd && contractEnd <= dateOffset(ENDS_SOON_DAYS)
