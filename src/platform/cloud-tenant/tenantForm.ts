/*
 * Holds the values of two tenant forms and turns them into request bodies. A new tenant starts
 * from `newTenant` and is sent as `requestOf` builds it, while the commerce side of an existing
 * one starts from `commerceFormOf` and goes through `updateOf`. Both conversions trim the tenant's
 * name and pass optional fields through `withoutEmptyFields`.
 */
import { emptyAddress, joinAddress, type AddressParts } from '@/core/lib/address'
import { withoutEmptyFields } from '@/core/lib/query'
import type { EcTenantUpdate } from '@/core/records/ec/platform'
import type { TenantContact, TenantCreateRequest, TenantRecord } from '@/core/records/tenants'

export const MAX_CONTACTS = 3

export const newContact = (): TenantContact => ({ name: '', phone: '' })

/** Form values of a new tenant. `packageType` is the code of a commerce package. */
interface TenantForm {
  name: string
  tenantCode: string
  scenicType: string
  address: AddressParts
  businessLicense: string
  industry: string
  packageType?: string
  expireDate?: string
  contacts: TenantContact[]
}

export const newTenant = (): TenantForm => ({
  name: '',
  tenantCode: '',
  scenicType: '',
  address: emptyAddress(),
  businessLicense: '',
  industry: 'scenic',
  contacts: [newContact()],
})

/** Converts the validated form into the request body. */
export function requestOf(form: TenantForm): TenantCreateRequest {
  // The fields named here bypass `withoutEmptyFields`, so they are in the request even when empty.
  // The parts of the address are taken out because the request carries them joined, as
  // `scenicAddress`.
  const { name, tenantCode, scenicType, industry, address, contacts, ...others } = form
  return {
    name: name.trim(),
    tenantCode: tenantCode.trim(),
    scenicType,
    industry,
    ...withoutEmptyFields({ ...others, scenicAddress: joinAddress(address) }),
    contacts: contacts.map((contact) => ({ name: contact.name.trim(), phone: contact.phone.trim() })),
  }
}

/** Form values of a tenant's commerce side. Fields left blank keep the saved value. */
interface CommerceForm {
  tenantName: string
  contactName: string
  contactPhone: string
  packageType?: string
  expireDate?: string
  remark: string
}

/**
 * The phone starts blank and the end date unset although the tenant may have both, so saving an
 * untouched form leaves them as they are.
 */
export const commerceFormOf = ({ name, contactName, ecPackageType }: TenantRecord): CommerceForm => ({
  tenantName: name,
  contactName: contactName ?? '',
  contactPhone: '',
  packageType: ecPackageType,
  remark: '',
})

/**
 * Without the `&&`, an unset date would be sent as "undefined 00:00:00". A chosen 2030-01-31
 * becomes "2030-01-31 00:00:00".
 */
export const updateOf = (
  tenantId: TenantRecord['tenantId'],
  { tenantName, expireDate, ...others }: CommerceForm,
): EcTenantUpdate => ({
  tenantId,
  tenantName: tenantName.trim(),
  ...withoutEmptyFields({ ...others, expireTime: expireDate && `${expireDate} 00:00:00` }),
})
