/*
 * Answers requests about the rota: the signed-in user's own shift today, and, behind menu
 * permissions, the entries, the choices for the form and the changes. Lists read through
 * `entriesOf`, which may replace the times of today's entries, while changes work on the stored
 * `rota` records. Entries pass through `entryView` on the way out, which looks up names at that
 * moment, so a renamed area or ticket type shows its new name.
 */
import { yuanOf } from '../../src/core/lib/money'
import {
  TICKET_SCOPES,
  type RotaEntry,
  type RotaRange,
  type RotaStaffOption,
  type RotaTicketTypeOption,
} from '../../src/core/records/rota'
import { OUTSIDE_ROLES } from '../accounts/roles'
import { users } from '../accounts/users'
import { allow, signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import { daysBetween } from '../core/days'
import {
  clock,
  day,
  id,
  idIn,
  oneOf,
  optional,
  withMessage,
  text,
  type Fields,
  type Reader,
} from '../core/input'
import { addTo, changeIn, removeFrom } from '../core/lists'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { roster, scenicAreas } from '../scenic/scenicAreas'
import { ticketTypes } from '../tickets/ticketTypes'
import { entriesOf, rota, currentShiftOf, type RotaRecord } from './rotaBook'

/**
 * The ids are stored as text with commas: "1,2" becomes ["1", "2"], and an entry without ids gives
 * an empty list.
 */
const ticketTypeIdsOf = ({ ticketTypeIds }: RotaRecord) => ticketTypeIds?.split(',') ?? []

/**
 * Takes out the internal `endsSoon` and adds the names. Ids that match no ticket type are skipped
 * in `ticketTypeNames`.
 */
const entryView = (scope: Scope, { endsSoon: _endsSoon, ...entry }: RotaRecord): RotaEntry => ({
  ...entry,
  scenicName: scenicAreas(scope).find(entry.scenicId)?.name,
  ticketScopeDesc: TICKET_SCOPES[entry.ticketScope],
  ticketTypeNames: ticketTypeIdsOf(entry)
    .flatMap((id) => ticketTypes(scope).find(id)?.name ?? [])
    .join('、'),
})

/**
 * Ties an entry only to an account of the caller's own tenant; otherwise a shift could be given to
 * someone else's staff.
 */
const account: Reader<number> = (value, name, call) => {
  const userId = id(value, name, call)
  const isOwn = users(call).find(userId)?.tenantId === call.scope.tenantId
  return isOwn ? userId : refuse('该账号不属于本景区')
}

const entry: Fields<Omit<RotaRecord, 'scheduleId'>> = {
  userId: optional(account),
  scenicId: optional(idIn(scenicAreas)),
  staffName: withMessage('请填写姓名和工号', text(30)),
  staffNo: withMessage('请填写姓名和工号', text(32)),
  scheduleDate: withMessage('请选择排班日期', day),
  shiftName: text(20),
  workStartTime: optional(clock),
  workEndTime: optional(clock),
  ticketScope: withMessage('售票权限不正确', oneOf(TICKET_SCOPES)),
  ticketTypeIds: optional(text(200)),
  remark: optional(text(200)),
  // Ignores the input, so a request can't mark an entry as ending soon.
  endsSoon: () => undefined,
}

const MAX_RANGE_DAYS = 31

function rangeOf(scope: Scope, from: string, to: string): RotaRange {
  const dates = daysBetween(from, to)
  // Checked before the entries are read and turned into views, which limits the work for one
  // request.
  if (dates.length > MAX_RANGE_DAYS) refuse(`排班表一次最多 ${MAX_RANGE_DAYS} 天`)
  const items = entriesOf(scope).filter(({ scheduleDate }) => dates.includes(scheduleDate))
  return { dates, items: items.map((entry) => entryView(scope, entry)) }
}

/** The staff in the roster or with an account. A person with both is recognised by the phone number. */
function staffOf({ scope, query }: Call): RotaStaffOption[] {
  const accounts = users(scope).where(
    ({ tenantId, roleCode }) => tenantId === scope.tenantId && !OUTSIDE_ROLES.includes(roleCode),
  )
  const onRoster = roster(scope).where(({ status }) => status === 1)
  // Taken from the whole active roster, before the filter by area. Someone on the roster of
  // another area is therefore not offered again as a mere account.
  const phones = new Set(onRoster.map(({ phone }) => phone))
  // Roster staff come first, with the account that has the same phone number, if any. Accounts
  // that aren't on the roster carry no area, so they appear whichever area is asked for.
  return [
    ...onRoster
      .filter(({ scenicId }) => !query.scenicId || String(scenicId) === query.scenicId)
      .map(({ name, staffNo, phone, scenicId }) => ({
        staffName: name,
        staffNo: staffNo ?? '',
        scenicId,
        userId: accounts.find((account) => account.phone === phone)?.userId,
        sourceDesc: '景区花名册',
      })),
    ...accounts
      .filter(({ phone }) => !phones.has(phone))
      .map(({ userId, realName }) => ({ staffName: realName, userId, sourceDesc: '系统账号' })),
  ]
}

/**
 * Latest date first. The sort is stable, so entries of one date keep the staff number order from
 * `entriesOf`. A missing name becomes empty text, which every name includes.
 */
const list = ({ scope, query }: Call) =>
  entriesOf(scope)
    .filter(
      ({ scheduleDate, staffName }) =>
        (!query.date || scheduleDate === query.date) && staffName.includes(query.staffName?.trim() ?? ''),
    )
    .sort((a, b) => b.scheduleDate.localeCompare(a.scheduleDate))
    .map((one) => entryView(scope, one))

const typesOnSale = ({ scope }: Call): RotaTicketTypeOption[] =>
  ticketTypes(scope)
    .where(({ status }) => status === 1)
    .map(({ ticketTypeId, name, priceCent }) => ({ ticketTypeId, name, priceYuan: yuanOf(priceCent) }))

/**
 * The user's own shift needs only a sign-in, since accounts without rota permissions ask for it
 * too; they get `hasSchedule: false` if they have no shift.
 */
export const rotaArea: Area = {
  'GET /api/v1/schedule/my-today': signedIn(({ scope, user }) => currentShiftOf(scope, user.userId)),
  ...allow(['menu:ticket:schedule', 'menu:ticket'], {
    'GET /api/v1/schedule/list': list,
    'GET /api/v1/schedule/range': ({ scope, query }) => rangeOf(scope, query.from ?? '', query.to ?? ''),
    'GET /api/v1/schedule/staff': staffOf,
    'GET /api/v1/schedule/ticketTypes': typesOnSale,
    'POST /api/v1/schedule': addTo(rota, entry),
    'PUT /api/v1/schedule/{id}': changeIn(rota, entry),
    'DELETE /api/v1/schedule/{id}': removeFrom(rota),
  }),
}
