/*
 * Holds the seeded books of scenic areas, spots, gates and staff, together with the code tables
 * their fields draw on. The books are linked by scenicId: spots, gates and roster rows name their
 * area, and `isInArea` builds the filter that selects the rows of one. The seeds depend on each
 * other, so an area's id can't be changed without the rows that refer to it. Part of the roster is
 * derived from the user accounts, the rest is written out here.
 */
import type {
  RosterStaffWrite,
  ScenicGateWrite,
  ScenicProfileWrite,
  ScenicSpotWrite,
} from '../../src/core/records/scenic'
import { people } from '../accounts/people'
import { records } from '../core/world'

/**
 * Records store the keys, such as `entry`, and the values are only for display. A renamed key must
 * also be changed in the seeds and in code that compares it, such as the gate counts in scenic.ts.
 */
export const dictionaries = {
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

export interface SpotRecord extends ScenicSpotWrite {
  spotId: number
}

export interface GateRecord extends ScenicGateWrite {
  gateId: number
}

export interface RosterRecord extends RosterStaffWrite {
  staffId: number
}

/**
 * Spread first in each seed, so that a field written after it wins: the main area sets
 * multiEntryFlag to 1 over the 0 given here.
 */
const areaDefaults = {
  province: '浙江',
  city: '宁波市',
  category: 'GEOPARK',
  openTime: '08:00-17:30',
  multiEntryFlag: 0,
  status: 1,
}

/**
 * The order matters: the first area is the one `mainArea` picks to represent the tenant. Its id 1
 * is also assumed by the roster seeds and by the count of devices without a gate.
 */
export const scenicAreas = records<AreaRecord>(
  'scenicId',
  () => [
    {
      ...areaDefaults,
      scenicId: 1,
      name: '澄湾岩汐主景区',
      address: '澄湾镇望海路 1 号',
      longitude: '121.9406',
      latitude: '30.1292',
      qualityLevel: '5A',
      manageLevel: 'NATIONAL',
      contactPhone: '0574-6600001',
      multiEntryFlag: 1,
      kioskCount: 3,
      handheldCount: 2,
    },
    {
      ...areaDefaults,
      scenicId: 2,
      name: '望潮海蚀栈道',
      address: '澄湾镇灯塔路 18 号',
      longitude: null,
      latitude: null,
      qualityLevel: '4A',
      manageLevel: 'PROVINCE',
      contactPhone: '0574-6600002',
      kioskCount: 0,
      handheldCount: 1,
    },
  ],
  '景区不存在',
)

/**
 * The sort number is ten times the id, so spot 3 gets 30 and a new spot with 25 would fall between
 * the second and the third.
 */
export const spots = records<SpotRecord>('spotId', () =>
  [
    { spotId: 1, scenicId: 1, name: '千层岩崖' },
    { spotId: 2, scenicId: 1, name: '潮音洞' },
    { spotId: 3, scenicId: 1, name: '盐田观鸟台' },
    { spotId: 4, scenicId: 1, name: '地质博物馆' },
    { spotId: 5, scenicId: 2, name: '悬崖玻璃平台' },
    { spotId: 6, scenicId: 2, name: '老灯塔' },
  ].map((spot) => ({ ...spot, sortNo: spot.spotId * 10, status: 1 })),
)

/**
 * Here the sort number is the id itself, so the seeded gates appear in the order written.
 */
export const gates = records<GateRecord>('gateId', () =>
  [
    { gateId: 1, scenicId: 1, name: '东大门', gateType: 'entry', location: '游客中心北侧' },
    { gateId: 2, scenicId: 1, name: '码头入口', gateType: 'entry', location: '2 号泊位旁' },
    { gateId: 3, scenicId: 1, name: '西出口', gateType: 'exit', location: '西停车场旁' },
    { gateId: 4, scenicId: 2, name: '栈道入口', gateType: 'entry', location: null },
  ].map((gate) => ({ ...gate, sortNo: gate.gateId, status: 1 })),
)

/**
 * Only these roles put an account on the roster. `Partial` makes a lookup possibly undefined, so
 * the type checker demands that other roles are handled.
 */
const ROSTER_PLACES: Partial<Record<string, { dept: string; staffNo: string; duty: string }>> = {
  SELLER: { dept: '票务部', staffNo: 'PW-101', duty: 'SELL' },
  INSPECTOR: { dept: '检票组', staffNo: 'JC-101', duty: 'CHECK' },
  LEADER: { dept: '票务部', staffNo: 'PW-100', duty: 'BOTH' },
}

/** The staff who sell and check tickets, with or without an account. */
export const roster = records<RosterRecord>(
  'staffId',
  () => [
    ...people.flatMap(({ userId, realName, phone, roleCode }) => {
      // A role without a place gives an empty list, which `flatMap` drops. The staffId is the
      // userId, so the ids written out below start at 101 and must not meet those of the accounts.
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

/**
 * Takes the id as a string or a number, since it may come from a path, a query or a body: '2'
 * matches 2. An undefined id becomes NaN and matches no row.
 */
export const isInArea =
  (scenicId: unknown) =>
  (row: { scenicId: number }): boolean =>
    row.scenicId === Number(scenicId)
