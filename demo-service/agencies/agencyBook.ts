import { users } from '../accounts/users'
import type { Call } from '../core/call'
import { refuse } from '../core/refusal'
import { records, type Scope } from '../core/world'
import { orderBook } from '../orders/orderBook'
import { isSoldOn } from '../orders/ticketSales'
import type { TypeRecord } from '../tickets/ticketTypes'
import { agencySeeds, type Agency } from './agencySeeds'

export const agencies = records<Agency>('id', () => agencySeeds, '旅行社不存在或已删除')

/** Deleted agencies, which reports still need for past sales. */
export const formerAgencies = records<Agency>('id')

/** The total of the agency's orders minus refunds. */
export const usedCreditOf = (scope: Scope, agencyId: number): number =>
  orderBook(scope)
    .orders.filter((order) => order.agencyId === agencyId)
    .reduce((sum, order) => sum + order.amountCent - order.refundedCent, 0)

export const remainingCreditOf = (scope: Scope, { id, creditLimitCent }: Agency): number =>
  creditLimitCent - usedCreditOf(scope, id)

/** The agency's price for a ticket type: the type's own price, else the one for all types. Undefined without either. */
export function priceFor({ tickets }: Agency, ticketTypeId: number): number | undefined {
  const line =
    tickets.find((one) => one.scope === 'SPEC' && one.ticketTypeId === ticketTypeId) ??
    tickets.find((one) => one.scope === 'ALL')
  return line?.settlePriceCent
}

/** Whether an agency can book a ticket type. Member cards are excluded, because they belong to one person. */
export const canBook = (scope: Scope, agency: Agency, type: TypeRecord): boolean =>
  type.category !== 'card' &&
  isSoldOn(scope, type, 'dist') &&
  priceFor(agency, type.ticketTypeId) !== undefined

/** The agency for which the caller acts. */
export function agencyOf({ scope, user }: Call): Agency {
  const { agencyId } = users(scope).get(user.userId)
  if (!agencyId) return refuse('当前账号没有绑定旅行社')
  const agency = agencies(scope).get(agencyId)
  return agency.status === 1 ? agency : refuse('旅行社已停用，请联系景区')
}
