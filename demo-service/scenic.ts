/*
 * Seeds the demo's scenic areas, viewing spots and gates, and answers the list requests for them.
 * Spots and gates refer to their area by `scenicId`, and nothing here checks that reference, so a
 * new seed must use the id of an existing area.
 */
import type { Area } from './core/call'
import { listOf } from './core/kept'
import { records } from './core/world'

export interface AreaRecord {
  scenicId: number
  name: string
}

export interface SpotRecord {
  spotId: number
  scenicId: number
  name: string
}

export interface GateRecord {
  gateId: number
  scenicId: number
  name: string
  /** "entry" or "exit". */
  gateType: string
}

export const scenicAreas = records<AreaRecord>(
  'scenicId',
  () => [
    { scenicId: 1, name: '澄湾岩汐主景区' },
    { scenicId: 2, name: '望潮海蚀栈道' },
  ],
  '景区不存在',
)

export const spots = records<SpotRecord>('spotId', () => [
  { spotId: 1, scenicId: 1, name: '千层岩崖' },
  { spotId: 2, scenicId: 1, name: '潮音洞' },
  { spotId: 3, scenicId: 1, name: '盐田观鸟台' },
  { spotId: 4, scenicId: 1, name: '地质博物馆' },
  { spotId: 5, scenicId: 2, name: '悬崖玻璃平台' },
  { spotId: 6, scenicId: 2, name: '老灯塔' },
])

/**
 * Area 1 has two entries and one exit, while area 2 has only an entry, so a list of its exits is
 * empty.
 */
export const gates = records<GateRecord>('gateId', () => [
  { gateId: 1, scenicId: 1, name: '东大门', gateType: 'entry' },
  { gateId: 2, scenicId: 1, name: '码头入口', gateType: 'entry' },
  { gateId: 3, scenicId: 1, name: '西出口', gateType: 'exit' },
  { gateId: 4, scenicId: 2, name: '栈道入口', gateType: 'entry' },
])

/**
 * Calls any two records equal, so a stable sort leaves them in the order of the seeds.
 */
const inOrder = () => 0

export const scenicArea: Area = {
  'GET /api/v1/scenic/list': listOf(scenicAreas, { order: inOrder }),
  'GET /api/v1/spot/list': listOf(spots, { same: ['scenicId'], order: inOrder }),
  'GET /api/v1/scenic/profile/gates': listOf(gates, { same: ['scenicId', 'gateType'], order: inOrder }),
}
