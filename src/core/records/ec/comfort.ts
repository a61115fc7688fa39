import type { Figure } from '@/core/lib/money'

/** What the rating is worked out from: how full the park is, the interest online, and the weather. */
export interface ComfortFeatures {
  load?: Figure
  /** An older name of `load`. */
  loadRate?: Figure
  heat?: Figure
  weather?: Figure
  rain?: Figure
}

/** The inputs by name, each with the words for where it comes from. */
export interface ComfortSources {
  ticketBooked?: string
  ecView?: string
  webView?: string
  weather?: string
}

export interface ComfortReading {
  /** 0 to 100. */
  comfortScore?: Figure
  levelText?: string
  /** 1 for empty to 5 for full. */
  crowdLevel?: Figure
  features?: ComfortFeatures
  /** In place of `features`, where the service has only the inputs. */
  raw?: ComfortFeatures
  dataSource?: ComfortSources
  ticketBooked?: number
  ecView?: number
  webView?: number
  weatherTemp?: number
}

export const TRAIN_TRIGGERS = { AUTO: '自动', MANUAL: '手动' } as const

/** One training of the model. */
export interface ComfortGrowthPoint {
  version: number
  mae: Figure
  r2: Figure
  trainSamples: Figure
  triggerBy?: string
}

export interface ComfortOverview {
  current?: ComfortReading | null
  model?: { version?: number; lastTrainTime?: string; mae?: Figure; r2?: Figure } | null
  /** Where tickets were booked in the last 24 hours. */
  channels?: Array<{ channelText: string; cnt: number; pct: number }> | null
  growth?: ComfortGrowthPoint[] | null
  sampleTotal?: number
  samplePending?: number
  autoTrainThreshold?: number
  retentionDays?: number
  maxSamplesKeep?: number
}

export interface ComfortSample {
  sampleTime: string
  ticketBooked: number
  ticketCapacity: number
  ecView: number
  webView: number
  weatherTemp: number
  comfortScore: number
  sampleWeight: number
  isTrainUsed: number
}

export interface ComfortTraining {
  /** False when it changed nothing; `message` says why. */
  success?: boolean
  message?: string
  version?: number
}

/** Where visitors ask for the rating. */
export const COMFORT_ENTRY_CHANNELS = {
  H5: 'H5 欢迎页',
  GUIDE: '电子导览',
  MINIAPP: '小程序',
  APP: 'APP',
  UNKNOWN: '未标注',
} as const

/** One day of all parks together. */
export interface GlobalComfortTrendDay {
  date: string
  /** The date as it stands under a chart. */
  label?: string
  userCount?: number
  callCount?: number
  tenantCount?: number
  avgScore?: Figure
}

/** Users are counted by their devices; who gives none counts as a call only. */
export interface GlobalComfortSummary {
  scope?: string
  scopeText?: string
  last30Users?: number
  todayUsers?: number
  totalUsers?: number
  totalCalls?: number
  last30Calls?: number
  tenantCount?: number
  last30AvgScore?: Figure
  last7AvgScore?: Figure
  /** Calls of one user. */
  repeatRate?: Figure
  trend?: GlobalComfortTrendDay[] | null
  tenants?: Array<{
    tenantName: string
    tenantCode: string
    callCount: number
    userCount: number
    avgScore?: Figure
  }> | null
  channels?: Array<{ code: string; cnt: number; userCount: number }> | null
}
