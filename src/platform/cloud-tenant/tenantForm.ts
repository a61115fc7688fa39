import { emptyAddress, joinAddress, type AddressParts } from '@/core/lib/address'
import { filled } from '@/core/lib/query'
import type { EcTenantUpdate } from '@/core/records/ec/platform'
import type { TenantContact, TenantCreateRequest, TenantRecord } from '@/core/records/tenants'

export const MOST_CONTACTS = 3

export const newContact = (): TenantContact => ({ name: '', phone: '' })

/** A new tenant as the dialog edits it; a plan is named by its code. */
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

/** The body to send. The form has been validated. */
export function requestOf(form: TenantForm): TenantCreateRequest {
  const { name, tenantCode, scenicType, industry, address, contacts, ...others } = form
  return {
    name: name.trim(),
    tenantCode: tenantCode.trim(),
    scenicType,
    industry,
    ...filled({ ...others, scenicAddress: joinAddress(address) }),
    contacts: contacts.map((contact) => ({ name: contact.name.trim(), phone: contact.phone.trim() })),
  }
}

/** What the registry changes of the commerce side. A field left blank keeps what the service has. */
interface CommerceForm {
  tenantName: string
  contactName: string
  contactPhone: string
  packageType?: string
  expireDate?: string
  remark: string
}

export const commerceFormOf = ({ name, contactName, ecPackageType }: TenantRecord): CommerceForm => ({
  tenantName: name,
  contactName: contactName ?? '',
  contactPhone: '',
  packageType: ecPackageType,
  remark: '',
})

export const updateOf = (
  tenantId: TenantRecord['tenantId'],
  { tenantName, expireDate, ...others }: CommerceForm,
): EcTenantUpdate => ({
  tenantId,
  tenantName: tenantName.trim(),
  ...filled({ ...others, expireTime: expireDate && `${expireDate} 00:00:00` }),
})
