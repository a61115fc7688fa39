import { fromTable } from '../../src/core/records/common'
import type {
  RosterStaffWrite,
  ScenicGateWrite,
  ScenicInfoWrite,
  ScenicProfileWrite,
  ScenicQuota,
  ScenicSpotWrite,
  StaffImportResult,
} from '../../src/core/records/scenic'
import { allow, guests, signedIn, type Area } from '../core/access'
import type { Call } from '../core/call'
import {
  fieldsFrom,
  flag,
  idIn,
  matching,
  oneOf,
  optional,
  saying,
  text,
  whole,
  type Fields,
  type Reader,
} from '../core/input'
import { addTo, asAdded, by, listOf, pageOf, removeFrom } from '../core/kept'
import { Refusal, refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { devices } from '../devices/deviceBook'
import { ticketTypes } from '../tickets/ticketTypes'
import {
  gates,
  roster,
  scenicAreas,
  spots,
  type AreaRecord,
  type GateRecord,
  type RosterRecord,
} from './scenicAreas'

const MAIN_AREA = 1
const MOST_AREAS = 3
const MOST_IMPORTED = 500

const dictionaries = {
  categories: {
    GEOPARK: '地质公园',
    FOREST: '森林公园',
    WETLAND: '湿地公园',
    CULTURE: '人文古迹',
    MUSEUM: '博物馆',
    OTHER: '其他',
  },
  qualityLevels: { '5A': '5A 级', '4A': '4A 级', '3A': '3A 级', '2A': '2A 级', NONE: '未评级' },
  manageLevels: { NATIONAL: '国家级', PROVINCE: '省级', CITY: '市级', COUNTY: '县级' },
  gateTypes: { entry: '入口', exit: '出口' },
  staffDuties: { BOTH: '售检票', SELL: '售票', CHECK: '检票' },
}

const ofArea =
  (scenicId: unknown) =>
  (row: { scenicId: number }): boolean =>
    row.scenicId === Number(scenicId)

const bySortNo = by('sortNo')

const withGateLabel = (gate: GateRecord) => ({
  ...gate,
  gateTypeDesc: fromTable(dictionaries.gateTypes, gate.gateType) ?? gate.gateType,
})
const withDutyLabel = (staff: RosterRecord) => ({
  ...staff,
  dutyDesc: fromTable(dictionaries.staffDuties, staff.duty) ?? staff.duty,
})

const profileOf = (scope: Scope, area: AreaRecord) => ({
  ...area,
  spots: spots(scope).where(ofArea(area.scenicId)).sort(bySortNo),
  gates: gates(scope).where(ofArea(area.scenicId)).sort(bySortNo).map(withGateLabel),
  staffs: roster(scope).where(ofArea(area.scenicId)).map(withDutyLabel),
})

/** A device stands in the area of its gate; one without a gate stands in the main area. */
const devicesIn = (scope: Scope, scenicId: number, types: string[]): number =>
  devices(scope).where(
    ({ type, gateId }) =>
      types.includes(type) && (gates(scope).find(gateId)?.scenicId ?? MAIN_AREA) === scenicId,
  ).length

function forList(area: AreaRecord, { scope }: Call) {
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

function quotaOf(scope: Scope): ScenicQuota {
  const current = scenicAreas(scope).all().length
  return { current, max: MOST_AREAS, canCreate: current < MOST_AREAS }
}

/** The area that speaks for the tenant on the home board and on the terminals. */
const mainArea = (scope: Scope): AreaRecord | undefined => scenicAreas(scope).all()[0]

const name = saying('请填写名称', text(60))

const profile: Fields<Omit<ScenicProfileWrite, 'scenicId'>> = {
  name: saying('请填写景区名称', text(60)),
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
  kioskCount: whole(),
  handheldCount: whole(),
  status: flag,
}

function saveProfile({ scope, input, read }: Call) {
  const fields = read(profile)
  if (input.scenicId) return profileOf(scope, scenicAreas(scope).change(input.scenicId, fields))
  if (!quotaOf(scope).canCreate) refuse(`本景区账号最多可新建 ${MOST_AREAS} 家景区`)
  return profileOf(scope, scenicAreas(scope).add(fields))
}

const info: Fields<ScenicInfoWrite> = {
  name: saying('请填写景区名称', text(60)),
  address: optional(text(120), ''),
  openTime: optional(text(60), ''),
  contactPhone: optional(text(40), ''),
  multiEntryFlag: flag,
}

function saveInfo({ scope, read }: Call): void {
  const fields = read(info)
  const main = mainArea(scope) ?? scenicAreas(scope).add({ status: 1 })
  scenicAreas(scope).change(main.scenicId, fields)
}

function closeArea({ scope, params }: Call): void {
  const onSale = ticketTypes(scope).where((type) => ofArea(params.id)(type) && type.status === 1)
  if (onSale.length) refuse(`该景区下还有 ${onSale.length} 个在售票型，请先下架`)
  scenicAreas(scope).change(params.id, { status: 0 })
}

const spot: Fields<ScenicSpotWrite> = { scenicId: idIn(scenicAreas), name, sortNo: whole(), status: flag }

const gate: Fields<ScenicGateWrite> = {
  ...spot,
  gateType: oneOf(dictionaries.gateTypes),
  location: optional(text(60), null),
}

const duty: Reader<string> = (value) =>
  fromTable(dictionaries.staffDuties, String(value)) ? String(value) : refuse(`岗位「${value}」不存在`)

const person = {
  name: saying('姓名不能为空', text(30)),
  dept: optional(text(40), null),
  staffNo: optional(text(20), null),
  phone: saying('电话格式不正确', optional(matching(/^[\d+\- ]{7,20}$/), null)),
  duty,
}

const staff: Fields<RosterStaffWrite> = { ...person, scenicId: idIn(scenicAreas), status: flag }

/** Looked at line by line, so that a bad one doesn't stop the others. */
const list: Reader<Array<Record<string, unknown>>> = (value) => {
  const items = Array.isArray(value) ? value : []
  return items.length <= MOST_IMPORTED
    ? items
    : refuse(`单次最多导入 ${MOST_IMPORTED} 行，本次 ${items.length} 行`)
}

/** Takes every good line, whatever the others are like. */
function importStaff(call: Call): StaffImportResult {
  const { scope } = call
  const { scenicId, items } = call.read({ scenicId: idIn(scenicAreas), items: list })
  if (items.length > MOST_IMPORTED) refuse(`单次最多导入 ${MOST_IMPORTED} 行，本次 ${items.length} 行`)
  const known = new Map(
    roster(scope)
      .where(ofArea(scenicId))
      .map(({ staffNo, staffId }) => [staffNo, staffId]),
  )
  const result: StaffImportResult = { inserted: 0, updated: 0, fail: 0, failures: [] }
  items.forEach((item, index) => {
    try {
      const { staffNo, ...fields } = fieldsFrom(item, person, call)
      const entry = { ...fields, staffNo, scenicId, status: 1 }
      const staffId = staffNo ? known.get(staffNo) : undefined
      if (staffId) roster(scope).change(staffId, entry)
      else known.set(entry.staffNo, roster(scope).add(entry).staffId)
      result[staffId ? 'updated' : 'inserted']++
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      result.fail++
      // The first line of the sheet holds the headers.
      result.failures.push({ line: index + 2, name: String(item.name ?? ''), reason: error.message })
    }
  })
  return result
}

export const scenicArea: Area = {
  'GET /api/v1/scenic/list': guests(
    listOf(scenicAreas, { order: asAdded, only: ({ status }) => status === 1 }),
  ),
  ...signedIn({
    'GET /api/v1/scenic/info': ({ scope }) => mainArea(scope),
    'GET /api/v1/spot/list': listOf(spots, { same: ['scenicId'], order: bySortNo }),
    'GET /api/v1/scenic/profile/gates': listOf(gates, {
      same: ['scenicId', 'gateType'],
      order: bySortNo,
      view: withGateLabel,
    }),
  }),
  'PUT /api/v1/scenic/info': allow('scenic:info:edit', saveInfo),
  ...allow('menu:scenic', {
    'GET /api/v1/scenic/profile/dicts': ({ scope }) => ({ ...dictionaries, quota: quotaOf(scope) }),
    'GET /api/v1/scenic/profile/list': pageOf(scenicAreas, {
      search: ['name'],
      same: ['status'],
      order: asAdded,
      view: forList,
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
