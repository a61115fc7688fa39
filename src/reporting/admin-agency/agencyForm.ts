import { toRaw } from 'vue'
import { type Cents, centsOf, type Yuan } from '@/core/lib/money'
import { withoutEmptyFields } from '@/core/lib/query'
import type {
  AgencySettleType,
  AgencyTicketGrant,
  AgencyTicketScope,
  AgencyWrite,
  TravelAgency,
} from '@/core/records/agencies'
import type { Id } from '@/core/records/common'

export interface TicketLine {
  scope: AgencyTicketScope
  ticketTypeId?: Id
  ticketTypeName: string
  settlePriceYuan?: Yuan
}

/** Form values of an agency. Amounts are in yuan, and an empty phone number keeps the saved one. */
export interface AgencyForm {
  name: string
  shortCode: string
  address: string
  legalPerson: string
  contact: string
  phone: string
  settleType: AgencySettleType
  creditLimitYuan?: Yuan
  remark: string
  tickets: TicketLine[]
}

/** IDs of the lines. They are not part of the form, so that they don't count as changes. */
const lineIds = new WeakMap<object, Id>()

function lineOf({ id, scope, ticketTypeId, ticketTypeName = '', settlePriceCent }: AgencyTicketGrant) {
  const line: TicketLine = {
    scope,
    ticketTypeId: scope === 'ALL' ? 0 : ticketTypeId,
    ticketTypeName,
    // A missing price must be filled in. 0 is a valid price.
    settlePriceYuan: Number.isFinite(settlePriceCent) ? settlePriceCent / 100 : undefined,
  }
  if (id) lineIds.set(line, id)
  return line
}

export const newLine = (): TicketLine => ({ scope: 'SPEC', ticketTypeName: '' })

/** Clears the ticket type selected for the old scope. */
export function changeScope(line: TicketLine): void {
  const isAll = line.scope === 'ALL'
  Object.assign(line, { ticketTypeId: isAll ? 0 : undefined, ticketTypeName: isAll ? '全类型' : '' })
}

/** 0 is shown as an empty field. */
const yuanFrom = (cents: Cents | undefined) => (cents ? cents / 100 : undefined)

export const formOf = (agency?: TravelAgency): AgencyForm => ({
  name: agency?.name ?? '',
  shortCode: agency?.shortCode ?? '',
  address: agency?.address ?? '',
  legalPerson: agency?.legalPerson ?? '',
  contact: agency?.contact ?? '',
  phone: '',
  settleType: agency?.settleType ?? 'MONTHLY',
  creditLimitYuan: yuanFrom(agency?.creditLimitCent),
  remark: agency?.remark ?? '',
  tickets: (agency?.tickets ?? []).map(lineOf),
})

/** Message for the user about missing fields, except in the ticket lines. */
export const missingFieldMessage = ({ name, shortCode }: AgencyForm): string | undefined =>
  name.trim() && shortCode.trim() ? undefined : '请填写旅行社名称与编码'

export const writeOf = (form: AgencyForm): AgencyWrite => ({
  name: form.name.trim(),
  shortCode: form.shortCode.trim(),
  ...withoutEmptyFields({
    address: form.address,
    legalPerson: form.legalPerson,
    contact: form.contact,
    phone: form.phone,
    remark: form.remark,
  }),
  settleType: form.settleType,
  creditLimitCent: centsOf(form.creditLimitYuan),
  tickets: form.tickets.map((line) => ({
    id: lineIds.get(toRaw(line)),
    scope: line.scope,
    ticketTypeId: line.ticketTypeId!,
    ticketTypeName: line.ticketTypeName,
    settlePriceCent: centsOf(line.settlePriceYuan),
  })),
})
