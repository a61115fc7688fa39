import type { Cents, NumberLike } from '@/core/lib/money'
import { fromTable, type Id } from '../common'

export const TRIP_TRANSPORTS = {
  SELF_DRIVE: '自驾',
  WALK: '徒步',
  BIKE: '骑行',
  TRAIN: '高铁',
  PLANE: '飞机',
  SHIP: '轮船',
} as const
export type TripTransport = keyof typeof TRIP_TRANSPORTS

export const BUDGET_LEVELS = { ECONOMY: '经济', COMFORT: '舒适', LUXURY: '品质' } as const
export type BudgetLevel = keyof typeof BUDGET_LEVELS

export const TRIP_PACES = { RELAX: '轻松', NORMAL: '适中', TIGHT: '紧凑' } as const
export type TripPace = keyof typeof TRIP_PACES

/** Kinds of places to choose from, if the service sends none. */
export const MUST_VISIT_DEFAULTS: readonly string[] = [
  '古城',
  '自然风光',
  '网红街区',
  '博物馆',
  '游乐场',
  '夜游',
  '徒步',
  '小众线路',
]

/** Preferences to choose from, if the service sends none. */
export const LIKE_TAG_DEFAULTS: readonly string[] = [
  '美食',
  '拍照打卡',
  '购物',
  '遛娃',
  '咖啡',
  '爬山',
  '露营',
  '冲浪',
  '民宿',
  '民俗',
  '徒步',
  '休闲',
  '钓鱼',
  '看海',
]

/** The longest trip, including the first day. */
export const MAX_TRIP_DAYS = 15

/** How important a notice is, highest first. */
export const NOTICE_LEVELS = {
  HIGH: '强烈建议',
  MID: '注意',
  LOW: '提示',
} as const
export type NoticeLevel = keyof typeof NOTICE_LEVELS

/** Services send the codes in upper or lower case. An unknown or missing one counts as "LOW". */
export const noticeLevel = (code: string | null | undefined): NoticeLevel => {
  const upperCode = code?.toUpperCase()
  return fromTable(NOTICE_LEVELS, upperCode) ? (upperCode as NoticeLevel) : 'LOW'
}

/** A visitor's request for a trip plan. */
export interface TripRequest {
  destination: string
  /** Like "2027-01-31". */
  startDate: string
  days: number
  transport: TripTransport
  /** Names of kinds of places, like "古城". */
  mustVisit: string[]
  /** Identifies the device, so that it can list its plans later. */
  visitorKey: string
  preference: { budgetLevel: BudgetLevel; pace: TripPace; likeTags: string[] }
}

export interface TripOptions {
  mustVisit?: Array<{ name?: string }> | null
  likeTags?: string[] | null
  likeTagMax?: number
}

/** A factor of a plan's score. `value` and `weight` are from 0 to 1. */
export interface TripFactor {
  key: string
  name: string
  source: string
  value?: number
  weight?: number
  contribution: NumberLike
}

export interface TripNode {
  /** Time of day; unique within the day. */
  period: string
  title: string
  /** 0 for free. */
  priceCent?: Cents
  category?: string
  durationMin?: number
  transport?: string
  tips?: string
}

export interface TripDay {
  day: number
  date: string
  weekday: string
  theme: string
  weather?: { text: string }
  traffic?: { text: string }
  /** What visitors say about the places. */
  sentiment?: { text: string }
  nodes: TripNode[]
  staySuggest?: string
  mealSuggest?: string
}

export interface TripNotice {
  no: number
  /** Read it with `noticeLevel`. */
  level?: string
  levelText?: string
  typeText: string
  title: string
  content: string
  /** The data that the notice is based on. */
  basis?: string
}

/** A trip plan in a list. */
export interface TripPlanRow {
  planId: Id
  planNo: string
  planTitle: string
  destination: string
  startDate: string
  dayCount: number
  transport: string
  transportText?: string
  /** How well the plan fits the request, up to 100. */
  score: NumberLike
  spotCount?: number
  /** How often the plan was saved to a phone. */
  saveCount?: number
  noticeCount?: number
  likeTags?: string[] | null
}

export interface TripPlanRecord extends TripPlanRow {
  totalKm: NumberLike
  estCostCent?: Cents
  /** From 0 to 1. */
  confidence?: number
  modelVersion: NumberLike
  factors?: TripFactor[] | null
  itinerary?: TripDay[] | null
  notices?: TripNotice[] | null
  /** Preferences that the model doesn't support. Only in the response of `ecTripApi.plan`. */
  droppedTags?: string[] | null
}

export interface TripTrendDay {
  date: string
  /** Short date for charts, like "01-31". */
  label?: string
  userCount?: number
  planCount?: number
  /** Number of parks with plans on that day. Only in the figures of all parks together. */
  tenantCount?: number
  avgScore?: NumberLike
  avgDays?: NumberLike
}

export interface NamedCount {
  name: string
  cnt?: number
}

export interface NoticeCount {
  title: string
  level?: string
  levelText?: string
  cnt?: number
}

/** Figures of all trip plans, of one park or of all parks. */
export interface TripFigures {
  scopeText?: string
  totalPlans?: number
  totalUsers?: number
  last15Users?: number
  todayPlans?: number
  avgScore?: NumberLike
  totalSaves?: number
  trend?: TripTrendDay[] | null
  sampleTotal?: number
  transportDist?: Array<{ code?: string; cnt?: number }> | null
  likeTagDist?: NamedCount[] | null
  noticeTotal?: number
  /** Plans with at least one notice. */
  noticePlanCount?: number
  noticeLevelDist?: Array<NamedCount & { code?: string }> | null
  noticeDist?: NamedCount[] | null
  topNotices?: NoticeCount[] | null
}

export interface TripModelOverview extends TripFigures {
  model?: { version?: number; mae?: NumberLike; r2?: NumberLike } | null
  /** Samples that no training has used yet. */
  samplePending?: number
  weights?: Array<{ key: string; name: string; source: string; weight?: number }> | null
  /** Requested kinds of places. */
  typeDist?: NamedCount[] | null
}

export interface TripGlobalSummary extends TripFigures {
  scope?: string
  tenantCount?: number
  modelCount?: number
  tenants?: Array<{
    tenantName: string
    planCount: number
    userCount: number
    avgScore?: NumberLike
    saveCount?: number
  }> | null
  features?: Array<{ key: string; name: string; source: string }> | null
}

export const TRAIN_TRIGGERS = { AUTO: '自动', MANUAL: '手动', SCHEDULE: '定时' } as const

/** A training of the model. */
export interface TripModelVersion {
  version: number
  trainSamples: number
  /** Mean absolute error. */
  mae: NumberLike
  /** Coefficient of determination: 1 is a perfect fit. */
  r2: NumberLike
  costMs: number
  triggerBy?: string
  at: string
}

export interface TripTraining {
  /** False if the model was not changed; `message` tells why. */
  success?: boolean
  message?: string
  version?: number
}
