/*
 * Maps the HTTP routes of scenic areas, with their spots, gates, staff and weather, to handlers
 * over the books in scenicAreas.ts. A write is first read through a field table such as `profile`
 * or `gate`, then stored in the scope's book. A read joins an area with the rows that carry its
 * scenicId and adds Chinese labels for the stored codes. Closing an area first passes a check of
 * its tickets on sale, and creating one through `saveProfile` passes the quota. Handlers keep no
 * state of their own: what they share lives in the scope.
 */
import { fromTable } from '../../src/core/records/common'
import type {
  ScenicGateWrite,
  ScenicInfoWrite,
  ScenicProfileWrite,
  ScenicQuota,
  ScenicSpotWrite,
} from '../../src/core/records/scenic'
import { paramOf } from '../cloud/platformParams'
import { allow, guests, signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import { flag, idIn, oneOf, optional, withMessage, text, integer, type Fields } from '../core/input'
import { addTo, asAdded, by, listOf, pageOf, removeFrom } from '../core/lists'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { devices } from '../devices/deviceBook'
import { ticketTypes } from '../tickets/ticketTypes'
import {
  dictionaries,
  gates,
  isInArea,
  roster,
  scenicAreas,
  spots,
  type AreaRecord,
  type GateRecord,
} from './scenicAreas'
import { weatherNow } from './weather'
import { importStaff, staff, withDutyLabel } from './staff'

/**
 * Must equal the scenicId of the first seeded area. It is used only to place devices without a
 * gate, while `mainArea` takes the first area of the book instead.
 */
const MAIN_AREA = 1

const bySortNo = by('sortNo')

/**
 * A code that the dictionary lacks is shown as it is, so the label is never missing.
 */
const withGateLabel = (gate: GateRecord) => ({
  ...gate,
  gateTypeDesc: fromTable(dictionaries.gateTypes, gate.gateType) ?? gate.gateType,
})
/**
 * Spots and gates follow their sortNo, but the staff keep the order of the roster. Closed or
 * disabled rows are included, because nothing here filters on status.
 */
const profileOf = (scope: Scope, area: AreaRecord) => ({
  ...area,
  spots: spots(scope).where(isInArea(area.scenicId)).sort(bySortNo),
  gates: gates(scope).where(isInArea(area.scenicId)).sort(bySortNo).map(withGateLabel),
  staffs: roster(scope).where(isInArea(area.scenicId)).map(withDutyLabel),
})

/**
 * Counts an area's devices. A device belongs to the area of its gate, or to the main area if it has no gate.
 */
const devicesIn = (scope: Scope, scenicId: number, types: string[]): number =>
  devices(scope).where(
    ({ type, gateId }) =>
      types.includes(type) && (gates(scope).find(gateId)?.scenicId ?? MAIN_AREA) === scenicId,
  ).length

/**
 * The list page needs only counts, so the three row lists of `profileOf` are taken out here and
 * just their lengths or filtered counts are returned. For area 1 as seeded, the three gates give
 * entryCount 2 and exitCount 1. The `Actual` figures count real device records, whereas kioskCount
 * and handheldCount in `fields` are the numbers typed into the profile, so the two can differ.
 */
function areaView(area: AreaRecord, { scope }: Call) {
  const { spots: ownSpots, gates: ownGates, staffs, ...fields } = profileOf(scope, area)
  return {
    ...fields,
    categoryDesc: fromTable(dictionaries.categories, area.category),
    qualityLevelDesc: fromTable(dictionaries.qualityLevels, area.qualityLevel),
    manageLevelDesc: fromTable(dictionaries.manageLevels, area.manageLevel),
    entryCount: ownGates.filter(({ gateType }) => gateType === 'entry').length,
    exitCount: ownGates.filter(({ gateType }) => gateType === 'exit').length,
    spotCount: ownSpots.length,
    staffCount: staffs.length,
    kioskActual: devicesIn(scope, area.scenicId, ['main_kiosk', 'self']),
    handheldActual: devicesIn(scope, area.scenicId, ['handheld']),
  }
}

/**
 * Closed areas count towards the limit too, since no status is checked. With the two seeded areas
 * and a limit of 3, one more can be created; at three, `current < max` is false. A parameter that
 * isn't a number becomes NaN, which makes canCreate false as well.
 */
function quotaOf(scope: Scope): ScenicQuota {
  const current = scenicAreas(scope).all().length
  const max = Number(paramOf(scope, 'scenic.max'))
  return { current, max, canCreate: current < max }
}

/** The area whose name and address represent the tenant on the home board and the terminals. */
const mainArea = (scope: Scope): AreaRecord | undefined => scenicAreas(scope).all()[0]

/**
 * Shared by the spot and the gate fields, whereas areas have their own message and a longer limit
 * of 64.
 */
const name = withMessage('请填写名称', text(60))

/**
 * The scenicId is left out of these fields because it decides between change and creation, so
 * `saveProfile` takes it from the raw input.
 */
const profile: Fields<Omit<ScenicProfileWrite, 'scenicId'>> = {
  name: withMessage('请填写景区名称', text(64)),
  province: optional(text(20), null),
  city: optional(text(20), null),
  address: optional(text(120), null),
  longitude: optional(text(20), null),
  latitude: optional(text(20), null),
  category: optional(oneOf(dictionaries.categories), null),
  qualityLevel: optional(oneOf(dictionaries.qualityLevels), null),
  manageLevel: optional(oneOf(dictionaries.manageLevels), null),
  openTime: optional(text(60), null),
  contactPhone: optional(text(40), null),
  multiEntryFlag: flag,
  kioskCount: integer(),
  handheldCount: integer(),
  status: flag,
}

/** Refuses to close an area whose tickets are still on sale. */
function checkClosing(scope: Scope, scenicId: unknown): void {
  // Ticket types with a status other than 1 don't block the closing. `isInArea` converts the id to
  // a number, so both an id from the path and one from the body will match.
  const onSale = ticketTypes(scope).where((type) => isInArea(scenicId)(type) && type.status === 1)
  if (onSale.length) refuse(`该景区下还有 ${onSale.length} 个在售票型，请先下架`)
}

/**
 * One route serves both creation and change: an input with a scenicId changes that area, one
 * without adds a new area. Either way the answer is the full profile with its spots, gates and
 * staff.
 */
function saveProfile({ scope, input, read }: Call) {
  const fields = read(profile)
  // Saving with status 0 closes the area just as the DELETE route does, so it needs the same
  // check, and before anything is written. For a new area the id is undefined, which becomes NaN
  // and matches no ticket type.
  if (!fields.status) checkClosing(scope, input.scenicId)
  // Returns before the quota is looked at, so existing areas stay editable when the limit is
  // reached.
  if (input.scenicId) return profileOf(scope, scenicAreas(scope).change(input.scenicId, fields))
  const { canCreate, max } = quotaOf(scope)
  if (!canCreate) refuse(`本景区账号最多可新建 ${max} 家景区`)
  return profileOf(scope, scenicAreas(scope).add(fields))
}

/**
 * The short form of the profile, for the main area only. Left-out texts become empty strings here,
 * while the full profile stores null for them.
 */
const info: Fields<ScenicInfoWrite> = {
  name: withMessage('请填写景区名称', text(64)),
  address: optional(text(120), ''),
  openTime: optional(text(60), ''),
  contactPhone: optional(text(40), ''),
  multiEntryFlag: flag,
}

/**
 * Changes the first area of the book, whatever its id, and creates one if the book is empty.
 */
function saveInfo({ scope, read }: Call): void {
  const fields = read(info)
  // The status is set here because `info` has no such field; without it the new area would be
  // absent from the guest list, which shows only status 1. The quota isn't consulted on this path.
  const main = mainArea(scope) ?? scenicAreas(scope).add({ status: 1 })
  scenicAreas(scope).change(main.scenicId, fields)
}

/**
 * The record is kept with status 0, so its spots, gates and staff still have an area to refer to
 * and it still counts in the quota.
 */
function closeArea({ scope, params }: Call): void {
  checkClosing(scope, params.id)
  scenicAreas(scope).change(params.id, { status: 0 })
}

/**
 * The scenicId is checked against the book of areas, so a spot can't be added to an area that
 * doesn't exist.
 */
const spot: Fields<ScenicSpotWrite> = { scenicId: idIn(scenicAreas), name, sortNo: integer(), status: flag }

/**
 * Takes over the spot's fields, so a change to `spot` also changes what a gate accepts.
 */
const gate: Fields<ScenicGateWrite> = {
  ...spot,
  gateType: oneOf(dictionaries.gateTypes),
  location: optional(text(60), null),
}

/**
 * Each route's access comes from the wrapper around it: `guests`, `signedIn`, or `allow` with a
 * permission. A new route belongs in the group with the right it needs. The guest list hides
 * closed areas, while the profile list shows them and lets the caller filter by status.
 */
export const scenicArea: Area = {
  'GET /api/v1/weather/current': guests(({ scope }) => weatherNow(scope)),
  'GET /api/v1/scenic/list': guests(
    listOf(scenicAreas, { order: asAdded, only: ({ status }) => status === 1 }),
  ),
  ...signedIn({
    'GET /api/v1/scenic/info': ({ scope }) => mainArea(scope),
    'GET /api/v1/spot/list': listOf(spots, { filterBy: ['scenicId'], order: bySortNo }),
    'GET /api/v1/scenic/profile/gates': listOf(gates, {
      filterBy: ['scenicId', 'gateType'],
      order: bySortNo,
      view: withGateLabel,
    }),
  }),
  'PUT /api/v1/scenic/info': allow('scenic:info:edit', saveInfo),
  ...allow('menu:scenic', {
    'GET /api/v1/scenic/profile/dicts': ({ scope }) => ({ ...dictionaries, quota: quotaOf(scope) }),
    'GET /api/v1/scenic/profile/list': pageOf(scenicAreas, {
      search: ['name'],
      filterBy: ['status'],
      order: asAdded,
      view: areaView,
    }),
    'GET /api/v1/scenic/profile/detail': ({ scope, query }) =>
      profileOf(scope, scenicAreas(scope).get(query.scenicId)),
    'POST /api/v1/scenic/profile/save': saveProfile,
    'DELETE /api/v1/scenic/profile/{id}': closeArea,

    'POST /api/v1/scenic/profile/gate/save': (call) => withGateLabel(gates(call).add(call.read(gate))),
    'DELETE /api/v1/scenic/profile/gate/{id}': removeFrom(gates),
    'POST /api/v1/scenic/profile/spot/save': addTo(spots, spot),
    'DELETE /api/v1/scenic/profile/spot/{id}': removeFrom(spots),
    'POST /api/v1/scenic/profile/staff/save': (call) => withDutyLabel(roster(call).add(call.read(staff))),
    'DELETE /api/v1/scenic/profile/staff/{id}': removeFrom(roster),
    'POST /api/v1/scenic/profile/staff/import': importStaff,
  }),
}
