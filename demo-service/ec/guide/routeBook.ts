/*
 * Holds the recommended routes, with stops that point to the map's points by id. The seeds name
 * their points instead, and seededPointId turns each name into an id when the records are made, so
 * a name must be written exactly as in the table of points: an unknown one would give poiId 0.
 */
import type { GuideRouteWrite, RouteStopWrite } from '../../../src/core/records/ec/guide'
import { sceneryOf } from '../../core/scenery'
import { records } from '../../core/world'
import { seededPointId } from './pointBook'

export interface StoredRoute extends GuideRouteWrite {
  id: number
  stops: RouteStopWrite[]
  /** Target group and picture, which no screen can change. */
  kind?: string
  coverImage?: string
}

type Seed = [
  name: string,
  kind: string,
  distanceKm: number,
  durationMin: number,
  description: string,
  /** Names of the points, with the minutes to stay at each. */
  stops: Record<string, number>,
]

/**
 * The order of the names in stops is the order of the walk, since Object.entries keeps the order
 * in which such keys are written. A name can occur only once per route.
 */
const SEEDS: Seed[] = [
  [
    '经典半日游',
    '经典',
    2.4,
    180,
    '从东大门沿海岸走到潮音洞，看遍海蚀地貌。退潮前后两小时最好走。',
    { 东大门: 0, 地质博物馆: 40, 千层岩崖: 45, 听涛亭: 15, 潮音洞: 30 },
  ],
  [
    '悬崖栈道线',
    '徒步',
    3.1,
    150,
    '全程沿崖而行，有 420 级台阶。六级以上大风时栈道关闭，请先看公告。',
    { 栈道入口: 0, 悬崖玻璃平台: 30, 老灯塔: 30, 灯塔茶座: 25 },
  ],
  [
    '亲子观鸟线',
    '亲子',
    1.6,
    120,
    '平路为主，带孩子可以推童车。清晨和傍晚鸟最多，记得带望远镜。',
    { 游客中心: 10, 盐田观鸟台: 50, 盐田草坪: 40 },
  ],
]

/** Routes through the park that the office recommends. */
export const guideRoutes = records<StoredRoute>(
  'id',
  () =>
    SEEDS.map(([name, kind, distanceKm, durationMin, description, stops], index) => ({
      id: index + 1,
      name,
      kind,
      distanceKm,
      durationMin,
      description,
      coverImage: sceneryOf(name),
      stops: Object.entries(stops).map(([point, minutes]) => ({
        poiId: seededPointId(point),
        durationMin: minutes,
      })),
    })),
  '路线不存在或已删除',
)
