import { fromTable } from '../../src/core/records/common'
import type {
  RosterStaffWrite,
  ScenicGateWrite,
  ScenicInfoWrite,
  ScenicProfileWrite,
  ScenicQuota,
  ScenicSpotWrite,
  StaffImport,
  StaffImportResult,
} from '../../src/core/records/scenic'
import type { Area, Call } from '../core/call'
import { listOf, pageOf, removeFrom } from '../core/kept'
import { refuse, Refusal } from '../core/refusal'
import { records, type Scope } from '../core/world'
import { devices } from '../devices/devices'
import { people } from '../accounts/people'
import { ticketTypes } from '../tickets/tickets'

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

export interface AreaRecord extends ScenicProfileWrite {
  scenicId: number
}

interface SpotRecord extends ScenicSpotWrite {
  spotId: number
}

export interface GateRecord extends ScenicGateWrite {
  gateId: number
}

export interface RosterRecord extends RosterStaffWrite {
  staffId: number
}

const usualArea = {
  province: '福建',
  city: '宁德市',
  category: 'GEOPARK',
  openTime: '08:00-17:30',
  multiEntryFlag: 0,
  status: 1,
}

export const scenicAreas = records<AreaRecord>(
  'scenicId',
  () => [
    {
      ...usualArea,
      scenicId: 1,
      name: '澄湾岩汐主景区',
      address: '澄湾镇望海路 1 号',
      longitude: '120.2136',
      latitude: '26.9042',
      qualityLevel: '5A',
      manageLevel: 'NATIONAL',
      contactPhone: '0593-6600001',
      multiEntryFlag: 1,
      kioskCount: 3,
      handheldCount: 2,
    },
    {
      ...usualArea,
      scenicId: 2,
      name: '望潮海蚀栈道',
      address: '澄湾镇灯塔路 18 号',
      longitude: null,
      latitude: null,
      qualityLevel: '4A',
      manageLevel: 'PROVINCE',
      contactPhone: '0593-6600002',
      kioskCount: 0,
      handheldCount: 1,
    },
  ],
  '景区不存在',
)

const spots = records<SpotRecord>('spotId', () =>
  [
    { spotId: 1, scenicId: 1, name: '千层岩崖' },
    { spotId: 2, scenicId: 1, name: '潮音洞' },
    { spotId: 3, scenicId: 1, name: '盐田观鸟台' },
    { spotId: 4, scenicId: 1, name: '地质博物馆' },
    { spotId: 5, scenicId: 2, name: '悬崖玻璃平台' },
    { spotId: 6, scenicId: 2, name: '老灯塔' },
  ].map((spot) => ({ ...spot, sortNo: spot.spotId * 10, status: 1 })),
)

export const gates = records<GateRecord>('gateId', () =>
  [
    { gateId: 1, scenicId: 1, name: '东大门', gateType: 'entry', location: '游客中心北侧' },
    { gateId: 2, scenicId: 1, name: '码头入口', gateType: 'entry', location: '2 号泊位旁' },
    { gateId: 3, scenicId: 1, name: '西出口', gateType: 'exit', location: '西停车场旁' },
    { gateId: 4, scenicId: 2, name: '栈道入口', gateType: 'entry', location: null },
  ].map((gate) => ({ ...gate, sortNo: gate.gateId, status: 1 })),
)

const ROSTER_PLACES: Partial<Record<string, { dept: string; staffNo: string; duty: string }>> = {
  SELLER: { dept: '票务部', staffNo: 'PW-101', duty: 'SELL' },
  INSPECTOR: { dept: '检票组', staffNo: 'JC-101', duty: 'CHECK' },
  LEADER: { dept: '票务部', staffNo: 'PW-100', duty: 'BOTH' },
}

/** Who sells and checks tickets, with or without an account. */
export const roster = records<RosterRecord>(
  'staffId',
  () => [
    ...people.flatMap(({ userId, realName, phone, roleCode }) => {
      const place = ROSTER_PLACES[roleCode]
      return place ? [{ staffId: userId, scenicId: 1, name: realName, phone, ...place, status: 1 }] : []
    }),
    {
      staffId: 101,
      scenicId: 1,
      name: '林潮生',
      dept: '检票组',
      staffNo: 'JC-102',
      phone: '13900010101',
      duty: 'CHECK',
      status: 1,
    },
    {
      staffId: 102,
      scenicId: 2,
      name: '许海棠',
      dept: '栈道班',
      staffNo: 'ZD-101',
      phone: '13900010102',
      duty: 'BOTH',
      status: 1,
    },
  ],
  '人员不存在或已删除',
)

const ofArea =
  (scenicId: unknown) =>
  (row: { scenicId: number }): boolean =>
    row.scenicId === Number(scenicId)

const bySortNo = (a: { sortNo: number }, b: { sortNo: number }) => a.sortNo - b.sortNo
const inOrder = () => 0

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

function saveArea(scope: Scope, { scenicId, ...fields }: ScenicProfileWrite): AreaRecord {
  if (!fields.name?.trim()) refuse('请填写景区名称')
  if (scenicId) return scenicAreas(scope).change(scenicId, fields)
  if (!quotaOf(scope).canCreate) refuse(`本景区账号最多可新建 ${MOST_AREAS} 家景区`)
  return scenicAreas(scope).add(fields)
}

/** The area that speaks for the tenant on the home board and on the terminals. */
const mainArea = (scope: Scope): AreaRecord | undefined => scenicAreas(scope).all()[0]

function saveInfo(scope: Scope, { name, ...fields }: ScenicInfoWrite): void {
  if (!name?.trim()) refuse('请填写景区名称')
  const main = mainArea(scope) ?? scenicAreas(scope).add({ status: 1 })
  scenicAreas(scope).change(main.scenicId, { name, ...fields })
}

/** What belongs to an area needs one of the caller's own, and a name. */
function checked<T extends { scenicId: number; name: string }>(scope: Scope, body: T): T {
  if (!body.name?.trim()) refuse('请填写名称')
  return { ...body, scenicId: scenicAreas(scope).get(body.scenicId).scenicId }
}

function checkedStaff<T extends Partial<RosterStaffWrite>>(staff: T): T {
  if (!staff.name?.trim()) refuse('姓名不能为空')
  if (!fromTable(dictionaries.staffDuties, staff.duty)) refuse(`岗位「${staff.duty}」不存在`)
  if (staff.phone && !/^[\d+\- ]{7,20}$/.test(staff.phone)) refuse('电话格式不正确')
  return staff
}

/** Takes every good line, whatever the others are like. */
function importStaff(scope: Scope, { scenicId, items }: StaffImport): StaffImportResult {
  const area = scenicAreas(scope).get(scenicId)
  if (items.length > MOST_IMPORTED) refuse(`单次最多导入 ${MOST_IMPORTED} 行，本次 ${items.length} 行`)
  const known = new Map(
    roster(scope)
      .where(ofArea(area.scenicId))
      .map(({ staffNo, staffId }) => [staffNo, staffId]),
  )
  const result: StaffImportResult = { inserted: 0, updated: 0, fail: 0, failures: [] }
  items.forEach((item, index) => {
    try {
      const { staffNo, ...fields } = checkedStaff(item)
      const entry = { ...fields, staffNo: staffNo || null, scenicId: area.scenicId, status: 1 }
      const staffId = staffNo ? known.get(staffNo) : undefined
      if (staffId) roster(scope).change(staffId, entry)
      else known.set(entry.staffNo, roster(scope).add(entry).staffId)
      result[staffId ? 'updated' : 'inserted']++
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      result.fail++
      // The first line of the sheet holds the headers.
      result.failures.push({ line: index + 2, name: item.name, reason: error.message })
    }
  })
  return result
}

export const scenicArea: Area = {
  'GET /api/v1/scenic/list': listOf(scenicAreas, { order: inOrder, only: ({ status }) => status === 1 }),
  'GET /api/v1/scenic/info': ({ scope }) => mainArea(scope),
  'PUT /api/v1/scenic/info': ({ scope, body }) => saveInfo(scope, body<ScenicInfoWrite>()),
  'GET /api/v1/spot/list': listOf(spots, { same: ['scenicId'], order: bySortNo }),

  'GET /api/v1/scenic/profile/dicts': ({ scope }) => ({ ...dictionaries, quota: quotaOf(scope) }),
  'GET /api/v1/scenic/profile/list': pageOf(scenicAreas, {
    search: ['name'],
    same: ['status'],
    order: inOrder,
    view: forList,
  }),
  'GET /api/v1/scenic/profile/detail': ({ scope, query }) =>
    profileOf(scope, scenicAreas(scope).get(query.scenicId)),
  'POST /api/v1/scenic/profile/save': ({ scope, body }) =>
    profileOf(scope, saveArea(scope, body<ScenicProfileWrite>())),
  'DELETE /api/v1/scenic/profile/{id}': ({ scope, params }) => {
    const onSale = ticketTypes(scope).where((type) => ofArea(params.id)(type) && type.status === 1)
    if (onSale.length) refuse(`该景区下还有 ${onSale.length} 个在售票型，请先下架`)
    scenicAreas(scope).change(params.id, { status: 0 })
  },

  'GET /api/v1/scenic/profile/gates': listOf(gates, {
    same: ['scenicId', 'gateType'],
    order: bySortNo,
    view: withGateLabel,
  }),
  'POST /api/v1/scenic/profile/gate/save': ({ scope, body }) =>
    withGateLabel(gates(scope).add(checked(scope, body<ScenicGateWrite>()))),
  'DELETE /api/v1/scenic/profile/gate/{id}': removeFrom(gates),
  'POST /api/v1/scenic/profile/spot/save': ({ scope, body }) =>
    spots(scope).add(checked(scope, body<ScenicSpotWrite>())),
  'DELETE /api/v1/scenic/profile/spot/{id}': removeFrom(spots),

  'POST /api/v1/scenic/profile/staff/save': ({ scope, body }) =>
    withDutyLabel(roster(scope).add(checkedStaff(checked(scope, body<RosterStaffWrite>())))),
  'DELETE /api/v1/scenic/profile/staff/{id}': removeFrom(roster),
  'POST /api/v1/scenic/profile/staff/import': ({ scope, body }) => importStaff(scope, body<StaffImport>()),
}
