import {
  AGENCY_SETTLE_TYPES,
  AGENCY_TICKET_SCOPES,
  type AgencyTicketGrant,
  type AgencyWrite,
  type TravelAgency,
} from '../../src/core/records/agencies'
import { checkFree } from '../accounts/accountRules'
import { agencyAccount, contactOf, users } from '../accounts/users'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { keepFile } from '../core/files'
import {
  cents,
  fieldsFrom,
  flag,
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
import { orderBook, STATUS } from '../orders/orderBook'
import { ticketTypes } from '../tickets/ticketTypes'
import { agencies, usedCreditOf } from './agencyBook'
import type { Agency } from './agencySeeds'

function withCredit(agency: Agency, { scope }: Call): TravelAgency {
  const usedCreditCent = usedCreditOf(scope, agency.id)
  return { ...agency, usedCreditCent, remainingCent: agency.creditLimitCent - usedCreditCent }
}

const grant: Reader<AgencyTicketGrant> = (line, _name, call) => {
  const { scope, settlePriceCent } = fieldsFrom(
    line,
    { scope: oneOf(AGENCY_TICKET_SCOPES), settlePriceCent: saying('结算价不正确', cents) },
    call,
  )
  if (scope === 'ALL') return { scope, settlePriceCent, ticketTypeId: 0, ticketTypeName: '全类型' }
  const type = { ticketTypeId: saying('请为「指定票型」选择票型', idIn(ticketTypes)) }
  const { ticketTypeId } = fieldsFrom(line, type, call)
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
  const account = users(scope).where(
    (user) => !!before && user.agencyId === before.id && user.username === before.shortCode,
  )[0]
  checkFree(scope, { username: agency.shortCode, phone }, account)

  const saved = before
    ? agencies(scope).change(before.id, agency)
    : agencies(scope).add({ ...agency, status: 1 })
  if (account) Object.assign(account, contactOf(saved))
  else users(scope).add(agencyAccount(saved, scope.tenantId))
  return { id: saved.id }
}

async function uploadLicense(call: Call): Promise<void> {
  const agency = agencies(call).get(call.params.id)
  agency.licenseUrl = (await keepFile(call, ['picture'])).url
}

/** Its accounts go with it; its past groups stay in the books. */
function remove(call: Call): void {
  const { scope } = call
  const agency = named(agencies, call)
  const expected = orderBook(scope).orders.filter(
    (order) => order.agencyId === agency.id && order.status === STATUS.paid && order.bookDate >= scope.day(),
  )
  if (expected.length) refuse(`还有 ${expected.length} 个已确认的团队未入园，请先取消或等待入园`)
  for (const user of users(scope).where(({ agencyId }) => agencyId === agency.id)) {
    users(scope).remove(user.userId)
  }
  agencies(scope).remove(agency.id)
}

export const agencyArea: Area = {
  // Whoever looks after accounts binds them to an agency.
  'GET /api/v1/agency/list': allow(
    ['menu:agency', 'menu:system:user'],
    listOf(agencies, { search: ['name', 'shortCode'], same: ['status'], order: asAdded, view: withCredit }),
  ),
  'GET /api/v1/agency/{id}': allow('menu:agency', recordOf(agencies, withCredit)),
  ...allow('agency:manage', {
    'POST /api/v1/agency': save,
    'POST /api/v1/agency/{id}/status': changeIn(agencies, { status: flag }),
    'POST /api/v1/agency/{id}/license': uploadLicense,
    'DELETE /api/v1/agency/{id}': remove,
  }),
}
