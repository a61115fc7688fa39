/*
 * Shows the module catalogue, sells modules to a tenant and lists the resulting bills. A
 * subscription adds its modules at once and leaves one open bill for them, without waiting for
 * payment. Prices come from productModules and the length of the term from SETTLE_TYPES, so the
 * request decides neither. The settlement call reads the same statements that subscribing adds to.
 */
import { monthOf, moveDay, moveMonth } from '../../src/core/lib/calendar'
import { SETTLE_TYPES, type SettlementStatement } from '../../src/core/records/tenants'
import { allow, signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import { objectOf, idIn, arrayOf, oneOf, text } from '../core/input'
import { filtered } from '../core/lists'
import { refuse } from '../core/refusal'
import { productModules } from './productModules'
import { addStatement, statements } from './statementBook'
import { moduleCatalogOf, tenants } from './tenantBook'
import { addModules } from './tenantOpening'

/** The operator can select any tenant. All other users get the catalogue of their own. */
function catalogueFor(call: Call) {
  const tenantId = call.user.tenantId ?? call.query.tenantId
  return moduleCatalogOf(tenantId ? tenants(call).get(tenantId) : undefined)
}

const subscription = {
  tenantId: idIn(tenants),
  settleType: oneOf(SETTLE_TYPES),
  modules: arrayOf(objectOf({ code: text(40) }), 50),
}

/** The last day of a term of whole months. A month from "2027-01-31" ends on "2027-02-28". */
export function termEnd(start: string, months: number): string {
  // From "2027-03-15", one month leads to "2027-04". Its first day plus 13 is "2027-04-14", the
  // day before the 15th.
  const month = moveMonth(monthOf(start), months)
  const dayBefore = moveDay(`${month}-01`, Number(start.slice(8)) - 2)
  const lastOfMonth = moveDay(`${moveMonth(month, 1)}-01`, -1)
  // From "2027-01-31", dayBefore runs over into March, so the end of February is taken. Comparing
  // as text works because the dates are year first and zero-padded.
  return dayBefore < lastOfMonth ? dayBefore : lastOfMonth
}

/** Adds the modules that the tenant doesn't have yet, and bills them at catalogue prices. */
function subscribe(call: Call): SettlementStatement {
  const { tenantId, settleType, modules } = call.read(subscription)
  const tenant = tenants(call).get(tenantId)
  const { months } = SETTLE_TYPES[settleType]
  const codes = modules.map(({ code }) => code)
  // Filtering the catalogue, not the request, means that a code sent twice is billed once.
  const added = productModules.filter(({ code }) => codes.includes(code) && !tenant.modules.includes(code))
  if (!added.length) refuse('所选模块均已开通，无需重复订购')
  addModules(
    call.scope,
    tenant,
    added.map(({ code }) => code),
  )
  const yearCent = added.reduce((sum, { unitPriceCent }) => sum + unitPriceCent, 0)
  // The sum is rounded once, not per module, so the bill is off by less than a cent.
  return addStatement(call.scope, tenant, {
    periodStart: call.scope.day(),
    periodEnd: termEnd(call.scope.day(), months),
    amountCent: Math.round((yearCent * months) / 12),
  })
}

function settlement(call: Call) {
  const { period = '' } = call.query
  const items = filtered(statements(call).all(), call, {
    filterBy: ['tenantId'],
    // The period is a prefix of the start date: "2027" selects a year and "2027-03" a month.
    only: ({ periodStart }) => periodStart.startsWith(period),
  })
  // Adds up paid and open bills alike, but only those that passed the filters.
  const totalCent = items.reduce((sum, { amountCent = 0 }) => sum + amountCent, 0)
  return { items, totalCent }
}

export const subscriptionArea: Area = {
  'GET /api/v1/module/catalog': signedIn(catalogueFor),
  ...allow('PLATFORM_ADMIN', {
    'POST /api/v1/module/subscribe': subscribe,
    'GET /api/v1/billing/settleStatement': settlement,
  }),
}
