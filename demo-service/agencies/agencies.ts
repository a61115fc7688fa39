import {
  AGENCY_SETTLE_TYPES,
  AGENCY_TICKET_SCOPES,
  type AgencyTicketGrant,
  type AgencyWrite,
  type TravelAgency,
} from '../../src/core/records/agencies'
import { checkFree, visitorWithPhone } from '../accounts/accountRules'
import { agencyAccount, contactOf, users } from '../accounts/users'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { keepFile } from '../core/files'
import {
  cents,
  flag,
  group,
  id,
  idIn,
  many,
  mobile,
  oneOf,
  optional,
  saying,
  text,
  type Fields,
  type Reader,
} from '../core/input'
import { asAdded, changeIn, listOf, named, recordOf } from '../core/kept'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { orderBook, type Order } from '../orders/orderBook'
import { ticketTypes } from '../tickets/ticketTypes'
import { agencies, formerAgencies, usedCreditOf } from './agencyBook'
import type { Agency } from './agencySeeds'

function withCredit(agency: Agency, { scope }: Call): TravelAgency {
  const usedCreditCent = usedCreditOf(scope, agency.id)
  return { ...agency, usedCreditCent, remainingCent: agency.creditLimitCent - usedCreditCent }
}

/** Whoever looks after accounts binds them to an agency: its prices and its credit are none of his business. */
const inList = (agency: Agency, call: Call) =>
  call.may('menu:agency') ? withCredit(agency, call) : { id: agency.id, name: agency.name }

const price = group({ scope: oneOf(AGENCY_TICKET_SCOPES), settlePriceCent: saying('结算价不正确', cents) })
const pricedType = group({ ticketTypeId: saying('请为「指定票型」选择票型', idIn(ticketTypes)) })

const grant: Reader<AgencyTicketGrant> = (line, name, call) => {
  const { scope, settlePriceCent } = price(line, name, call)
  if (scope === 'ALL') return { scope, settlePriceCent, ticketTypeId: 0, ticketTypeName: '全类型' }
  const { ticketTypeId } = pricedType(line, name, call)
  const { name: ticketTypeName } = ticketTypes(call).get(ticketTypeId)
  return { scope, settlePriceCent, ticketTypeId, ticketTypeName }
}

const written: Fields<AgencyWrite> = {
  name: saying('请填写旅行社名称', text(60)),
  shortCode: saying('请填写旅行社编码', text(40)),
  address: optional(text(200)),
  legalPerson: optional(text(40)),
  contact: optional(text(40)),
  phone: optional(saying('联系电话应为 11 位手机号', mobile)),
  settleType: oneOf(AGENCY_SETTLE_TYPES),
  creditLimitCent: saying('授信额度不正确', cents),
  remark: optional(text(300)),
  tickets: many(grant, 100),
}

function save(call: Call): { id: number } {
  const { scope, read } = call
  const fields = read(written)
  const known = read({ id: optional(id) }).id
  const before = known ? agencies(scope).get(known) : undefined
  const tickets = fields.tickets.map((line, index) => ({ ...line, id: index + 1 }))
  if (new Set(tickets.map(({ ticketTypeId }) => ticketTypeId)).size < tickets.length) {
    refuse('同一票型只能有一条结算价')
  }
  const phone = fields.phone ?? before?.phone
  const agency = { ...fields, tickets, phone }
  const bound = users(scope).where(({ agencyId }) => !!before && agencyId === before.id)
  // Others may have been bound to it as well, and its own may have been renamed.
  const own = bound.find(({ username }) => username === before?.shortCode) ?? bound[0]
  const visitor = phone ? visitorWithPhone(scope, phone) : undefined
  checkFree(scope, { username: agency.shortCode }, own)
  checkFree(scope, { phone }, visitor ?? own)

  const saved = before
    ? agencies(scope).change(before.id, agency)
    : agencies(scope).add({ ...agency, status: 1 })
  const account = visitor ?? own
  if (!account) users(scope).add(agencyAccount(saved, scope.tenantId))
  else if (account === own) Object.assign(own, contactOf(saved))
  else {
    // Whoever was a visitor before goes on with the same account, which takes the place of the agency's.
    Object.assign(account, agencyAccount(saved, scope.tenantId), { secret: own?.secret || account.secret })
    if (own) users(scope).remove(own.userId)
  }
  return { id: saved.id }
}

async function uploadLicense(call: Call): Promise<void> {
  const agency = agencies(call).get(call.params.id)
  agency.licenseUrl = (await keepFile(call, ['picture'])).url
}

const isExpected = (scope: Scope, { bookDate, payTime, tickets }: Order): boolean =>
  !!payTime && bookDate >= scope.day() && tickets.some(({ refunded, usedCount }) => !refunded && !usedCount)

/** Its accounts go with it; its past groups stay in the books. */
function remove(call: Call): void {
  const { scope } = call
  const agency = named(agencies, call)
  const expected = orderBook(scope).orders.filter(
    (order) => order.agencyId === agency.id && isExpected(scope, order),
  )
  if (expected.length) refuse(`还有 ${expected.length} 个已确认的团队未入园，请先取消或等待入园`)
  for (const user of users(scope).where(({ agencyId }) => agencyId === agency.id)) {
    users(scope).remove(user.userId)
  }
  agencies(scope).remove(agency.id)
  formerAgencies(scope).add(agency)
}

export const agencyArea: Area = {
  'GET /api/v1/agency/list': allow(
    ['menu:agency', 'menu:system:user'],
    listOf(agencies, { search: ['name', 'shortCode'], same: ['status'], order: asAdded, view: inList }),
  ),
  'GET /api/v1/agency/{id}': allow('menu:agency', recordOf(agencies, withCredit)),
  ...allow('agency:manage', {
    'POST /api/v1/agency': save,
    'POST /api/v1/agency/{id}/status': changeIn(agencies, { status: flag }),
    'POST /api/v1/agency/{id}/license': uploadLicense,
    'DELETE /api/v1/agency/{id}': remove,
  }),
}
