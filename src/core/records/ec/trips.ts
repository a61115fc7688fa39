import type { Cents, Figure } from '@/core/lib/money'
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

/** The kinds of place and the likes to choose from, as long as the service names none. */
export const MUST_VISIT_DEFAULTS: readonly string[] = [
  ...['古城', '自然风光', '网红街区', '博物馆', '游乐场', '夜游', '徒步', '小众线路'],
]
export const LIKE_TAG_DEFAULTS: readonly string[] = [
  ...['美食', '拍照打卡', '购物', '遛娃', '咖啡', '爬山', '露营'],
  ...['冲浪', '民宿', '民俗', '徒步', '休闲', '钓鱼', '看海'],
]

/** The longest trip that is planned, with the day on which it begins. */
export const MOST_TRIP_DAYS = 15

/** How much a reminder matters, the most first. */
export const NOTICE_LEVELS = {
  HIGH: '强烈建议',
  MID: '注意',
  LOW: '提示',
} as const
export type NoticeLevel = keyof typeof NOTICE_LEVELS

/** The services write the codes in either case; an unknown one, or none, counts as the least. */
export const noticeLevel = (code: string | null | undefined): NoticeLevel => {
  const written = code?.toUpperCase()
  return fromTable(NOTICE_LEVELS, written) ? (written as NoticeLevel) : 'LOW'
}

/** What a visitor asks for. */
export interface TripRequest {
  destination: string
  /** "2027-01-31" */
  startDate: string
  days: number
  transport: TripTransport
  /** Kinds of place, by their names. */
  mustVisit: string[]
  /** The device whose plans these are. */
  visitorKey: string
  preference: { budgetLevel: BudgetLevel; pace: TripPace; likeTags: string[] }
}

export interface TripOptions {
  mustVisit?: Array<{ name?: string }> | null
  likeTags?: string[] | null
  likeTagMax?: number
}

/** One of the things that a plan was weighed by; the fractions are of 1. */
export interface TripFactor {
  key: string
  name: string
  source: string
  value?: number
  weight?: number
  contribution: Figure
}

export interface TripNode {
  /** The time of day, which no other node of the day has. */
  period: string
  title: string
  /** 0 is free. */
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
  /** What visitors say of the places. */
  sentiment?: { text: string }
  nodes: TripNode[]
  staySuggest?: string
  mealSuggest?: string
}

export interface TripNotice {
  no: number
  level?: string
  levelText?: string
  typeText: string
  title: string
  content: string
  /** What it rests on. */
  basis?: string
}

/** A plan as lists have it. */
export interface TripPlanRow {
  planId: Id
  planNo: string
  planTitle: string
  destination: string
  startDate: string
  dayCount: number
  transport: string
  transportText?: string
  /** How well it suits, of 100. */
  score: Figure
  spotCount?: number
  /** How often it was saved to a phone. */
  saveCount?: number
  noticeCount?: number
  likeTags?: string[] | null
}

export interface TripPlanRecord extends TripPlanRow {
  totalKm: Figure
  estCostCent?: Cents
  confidence?: number
  modelVersion: Figure
  factors?: TripFactor[] | null
  itinerary?: TripDay[] | null
  notices?: TripNotice[] | null
  /** Likes that the model doesn't know; only in the answer to the request. */
  droppedTags?: string[] | null
}

export interface TripTrendDay {
  date: string
  /** The date as it stands under a chart. */
  label?: string
  userCount?: number
  planCount?: number
  /** Parks whose visitors planned that day; only where all are counted together. */
  tenantCount?: number
  avgScore?: Figure
  avgDays?: Figure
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

/** What is known of many plans, of one park or of all. */
export interface TripFigures {
  scopeText?: string
  totalPlans?: number
  totalUsers?: number
  last15Users?: number
  todayPlans?: number
  avgScore?: Figure
  totalSaves?: number
  trend?: TripTrendDay[] | null
  sampleTotal?: number
  transportDist?: Array<{ code?: string; cnt?: number }> | null
  likeTagDist?: NamedCount[] | null
  noticeTotal?: number
  /** Plans that have any. */
  noticePlanCount?: number
  noticeLevelDist?: Array<NamedCount & { code?: string }> | null
  noticeDist?: NamedCount[] | null
  topNotices?: NoticeCount[] | null
}

export interface TripModelOverview extends TripFigures {
  model?: { version?: number; mae?: Figure; r2?: Figure } | null
  /** Samples that no training has used yet. */
  samplePending?: number
  weights?: Array<{ key: string; name: string; source: string; weight?: number }> | null
  /** By the kinds of place that had to be in. */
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
    avgScore?: Figure
    saveCount?: number
  }> | null
  features?: Array<{ key: string; name: string; source: string }> | null
}

export const TRAIN_TRIGGERS = { AUTO: '自动', MANUAL: '手动', SCHEDULE: '定时' } as const

/** One training of the model. */
export interface TripModelVersion {
  version: number
  trainSamples: number
  /** The mean error, and how much of the differences it explains. */
  mae: Figure
  r2: Figure
  costMs: number
  triggerBy?: string
  at: string
}

export interface TripTraining {
  /** False when it changed nothing; `message` says why. */
  success?: boolean
  message?: string
  version?: number
}
