/*
 * Serves the agency pages: listing, saving, enabling, uploading a license and deleting. Saving is
 * the central path: it reads the form, makes all checks, stores the agency and then brings its
 * main sign-in account in line with the record. Credit is computed from orders whenever an agency
 * is shown. Deleting moves the record to `formerAgencies` and removes the accounts, but only when
 * no paid group is still expected.
 */
import {
  AGENCY_SETTLE_TYPES,
  AGENCY_TICKET_SCOPES,
  type AgencyTicketGrant,
  type AgencyWrite,
  type TravelAgency,
} from '../../src/core/records/agencies'
import { checkUnique, visitorWithPhone } from '../accounts/accountRules'
import { agencyAccount, contactOf, users, type User } from '../accounts/users'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { saveFile } from '../core/files'
import {
  cents,
  flag,
  objectOf,
  id,
  idIn,
  arrayOf,
  mobile,
  oneOf,
  optional,
  withMessage,
  text,
  type Fields,
  type Reader,
} from '../core/input'
import { asAdded, changeIn, listOf, recordFrom, recordOf } from '../core/lists'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { orderBook, type Order } from '../orders/orderBook'
import { ticketTypes } from '../tickets/ticketTypes'
import { agencies, formerAgencies, usedCreditOf } from './agencyBook'
import type { Agency } from './agencySeeds'

/**
 * With a limit of 500000 cents, orders of 15000 and refunds of 6000, the used credit is 9000 and
 * 491000 remain.
 */
function withCredit(agency: Agency, { scope }: Call): TravelAgency {
  const usedCreditCent = usedCreditOf(scope, agency.id)
  return { ...agency, usedCreditCent, remainingCent: agency.creditLimitCent - usedCreditCent }
}

/** Users who only manage accounts need the agencies' names, but may not see prices and credit. */
const listView = (agency: Agency, call: Call) =>
  call.hasRight('menu:agency') ? withCredit(agency, call) : { id: agency.id, name: agency.name }

const price = objectOf({
  scope: oneOf(AGENCY_TICKET_SCOPES),
  settlePriceCent: withMessage('结算价不正确', cents),
})
const pricedType = objectOf({ ticketTypeId: withMessage('请为「指定票型」选择票型', idIn(ticketTypes)) })

/**
 * Reads a price line in two steps, because a ticket type is required only if the line isn't for
 * all types. A line for all types gets the type id 0, whatever the form sent.
 */
const grant: Reader<AgencyTicketGrant> = (line, name, call) => {
  const { scope, settlePriceCent } = price(line, name, call)
  if (scope === 'ALL') return { scope, settlePriceCent, ticketTypeId: 0, ticketTypeName: '全类型' }
  const { ticketTypeId } = pricedType(line, name, call)
  const { name: ticketTypeName } = ticketTypes(call).get(ticketTypeId)
  return { scope, settlePriceCent, ticketTypeId, ticketTypeName }
}

const agencyFields: Fields<AgencyWrite> = {
  name: withMessage('请填写旅行社名称', text(60)),
  shortCode: withMessage('请填写旅行社编码', text(40)),
  address: optional(text(200)),
  legalPerson: optional(text(40)),
  contact: optional(text(40)),
  phone: optional(withMessage('联系电话应为 11 位手机号', mobile)),
  settleType: oneOf(AGENCY_SETTLE_TYPES),
  creditLimitCent: withMessage('授信额度不正确', cents),
  remark: optional(text(300)),
  tickets: arrayOf(grant, 100),
}

/** Updates the agency's main account to its record. A new agency gets an account. */
function updateMainAccount(scope: Scope, agency: Agency, mainAccount?: User, visitor?: User): void {
  if (visitor && visitor !== mainAccount) {
    // The contact's visitor account becomes the agency's main account and replaces the previous one.
    const passwordHash = mainAccount?.passwordHash || visitor.passwordHash
    // The visitor keeps its `userId`. The hash comes last, because `agencyAccount` sets an empty
    // one; the visitor's own hash is used only if the main account has none.
    Object.assign(visitor, agencyAccount(agency, scope.tenantId), { passwordHash })
    // Without this, two accounts would have the agency's code as their user name.
    if (mainAccount) users(scope).remove(mainAccount.userId)
  } else if (mainAccount) Object.assign(mainAccount, contactOf(agency))
  else users(scope).add(agencyAccount(agency, scope.tenantId))
}

function save(call: Call): { id: number } {
  const { scope, read } = call
  const fields = read(agencyFields)
  const existingId = read({ id: optional(id) }).id
  const existing = existingId ? agencies(scope).get(existingId) : undefined
  const tickets = fields.tickets.map((line, index) => ({ ...line, id: index + 1 }))
  // Lines for all types share the id 0, so two of them are refused as well: the ids 4, 0, 0 give a
  // set of 2 for 3 lines.
  if (new Set(tickets.map(({ ticketTypeId }) => ticketTypeId)).size < tickets.length) {
    refuse('同一票型只能有一条结算价')
  }
  // A form without a phone number keeps the stored one.
  const phone = fields.phone ?? existing?.phone
  const agency = { ...fields, tickets, phone }
  const accounts = users(scope).where(({ agencyId }) => !!existing && agencyId === existing.id)
  // The agency can have several accounts. The main one has the agency's code as its name, unless it was renamed.
  const mainAccount = accounts.find(({ username }) => username === existing?.shortCode) ?? accounts[0]
  const visitor = phone ? visitorWithPhone(scope, phone) : undefined
  checkUnique(scope, { username: agency.shortCode }, mainAccount)
  // A visitor with this phone number is no conflict, because that account becomes the agency's.
  // Both checks come before the first write, so a refusal changes nothing.
  checkUnique(scope, { phone }, visitor ?? mainAccount)

  // Only a new agency gets a status here. Saving an existing one doesn't enable it again.
  const saved = existing
    ? agencies(scope).change(existing.id, agency)
    : agencies(scope).add({ ...agency, status: 1 })
  updateMainAccount(scope, saved, mainAccount, visitor)
  return { id: saved.id }
}

async function uploadLicense(call: Call): Promise<void> {
  // Looked up before the upload is stored, so that an unknown agency is refused first.
  const agency = agencies(call).get(call.params.id)
  agency.licenseUrl = (await saveFile(call, ['picture'])).url
}

/**
 * One open ticket is enough: a paid group of three for tomorrow with one ticket refunded is still
 * expected. An order for today counts, one for yesterday doesn't.
 */
const isExpected = (scope: Scope, { bookDate, payTime, tickets }: Order): boolean =>
  !!payTime && bookDate >= scope.day() && tickets.some(({ refunded, usedCount }) => !refunded && !usedCount)

/** Deletes an agency with its accounts. Its past orders stay in the reports. */
function remove(call: Call): void {
  const { scope } = call
  const agency = recordFrom(agencies, call)
  const expected = orderBook(scope).orders.filter(
    (order) => order.agencyId === agency.id && isExpected(scope, order),
  )
  // Refuses before anything is removed, so the agency and its accounts stay complete.
  if (expected.length) refuse(`还有 ${expected.length} 个已确认的团队未入园，请先取消或等待入园`)
  for (const user of users(scope).where(({ agencyId }) => agencyId === agency.id)) {
    users(scope).remove(user.userId)
  }
  agencies(scope).remove(agency.id)
  // Past orders still hold the agency's id, so the record must remain available under it.
  formerAgencies(scope).add(agency)
}

/**
 * Either of two rights opens the list, and `listView` then decides how much of each agency is
 * shown.
 */
export const agencyArea: Area = {
  'GET /api/v1/agency/list': allow(
    ['menu:agency', 'menu:system:user'],
    listOf(agencies, { search: ['name', 'shortCode'], filterBy: ['status'], order: asAdded, view: listView }),
  ),
  'GET /api/v1/agency/{id}': allow('menu:agency', recordOf(agencies, withCredit)),
  ...allow('agency:manage', {
    'POST /api/v1/agency': save,
    'POST /api/v1/agency/{id}/status': changeIn(agencies, { status: flag }),
    'POST /api/v1/agency/{id}/license': uploadLicense,
    'DELETE /api/v1/agency/{id}': remove,
  }),
}
