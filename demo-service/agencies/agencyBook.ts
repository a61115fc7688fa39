import { users } from '../accounts/users'
import type { Call } from '../core/call'
import { refuse } from '../core/refusal'
import { records, type Scope } from '../core/world'
import { orderBook } from '../orders/orderBook'
import { isSoldOn } from '../orders/ticketSales'
import type { TypeRecord } from '../tickets/ticketTypes'
import { agencySeeds, type Agency } from './agencySeeds'

export const agencies = records<Agency>('id', () => agencySeeds, '旅行社不存在或已删除')

/** Deleted ones, whose sales stay in the reports. */
export const formerAgencies = records<Agency>('id')

/** What its groups cost, less what was given back for them. */
export const usedCreditOf = (scope: Scope, agencyId: number): number =>
  orderBook(scope)
    .orders.filter((order) => order.agencyId === agencyId)
    .reduce((sum, order) => sum + order.amountCent - order.refundedCent, 0)

export const remainingCreditOf = (scope: Scope, { id, creditLimitCent }: Agency): number =>
  creditLimitCent - usedCreditOf(scope, id)

/** The price of a type's own line goes before the one for all types; without either there is none. */
export function priceFor({ tickets }: Agency, ticketTypeId: number): number | undefined {
  const line =
    tickets.find((one) => one.scope === 'SPEC' && one.ticketTypeId === ticketTypeId) ??
    tickets.find((one) => one.scope === 'ALL')
  return line?.settlePriceCent
}

/** A member card belongs to a person, not to a group. */
export const mayBook = (scope: Scope, agency: Agency, type: TypeRecord): boolean =>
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
