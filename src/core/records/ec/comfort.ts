import type { NumberLike } from '@/core/lib/money'

/** Inputs of the rating: how full the park is, the interest online, and the weather. */
export interface ComfortFeatures {
  load?: NumberLike
  /** Older name of `load`. */
  loadRate?: NumberLike
  heat?: NumberLike
  weather?: NumberLike
  rain?: NumberLike
}

/** For each input, a text that tells where it comes from. */
export interface ComfortSources {
  ticketBooked?: string
  ecView?: string
  webView?: string
  weather?: string
}

export interface ComfortReading {
  /** From 0 to 100. */
  comfortScore?: NumberLike
  levelText?: string
  /** From 1 (empty) to 5 (full). */
  crowdLevel?: NumberLike
  features?: ComfortFeatures
  /** Replaces a missing `features`. */
  raw?: ComfortFeatures
  dataSource?: ComfortSources
  ticketBooked?: number
  ecView?: number
  webView?: number
  weatherTemp?: number
}

export const TRAIN_TRIGGERS = { AUTO: '自动', MANUAL: '手动' } as const

/** A training of the model. */
export interface ComfortGrowthPoint {
  version: number
  /** Mean absolute error. */
  mae: NumberLike
  /** Coefficient of determination: 1 is a perfect fit. */
  r2: NumberLike
  trainSamples: NumberLike
  triggerBy?: string
}

export interface ComfortOverview {
  current?: ComfortReading | null
  model?: { version?: number; lastTrainTime?: string; mae?: NumberLike; r2?: NumberLike } | null
  /** Tickets booked in the last 24 hours, by channel; `pct` is in percent. */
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
  /** 1 once a training has used the sample. */
  isTrainUsed: number
}

export interface ComfortTraining {
  /** False if the model was not changed; `message` tells why. */
  success?: boolean
  message?: string
  version?: number
}

/** Where visitors open the rating. */
export const COMFORT_ENTRY_CHANNELS = {
  H5: 'H5 欢迎页',
  GUIDE: '电子导览',
  MINIAPP: '小程序',
  APP: 'APP',
  UNKNOWN: '未标注',
} as const

/** A day's figures of all parks together. */
export interface GlobalComfortTrendDay {
  date: string
  /** Short date for charts, like "01-31". */
  label?: string
  userCount?: number
  callCount?: number
  tenantCount?: number
  avgScore?: NumberLike
}

/** Users are counted by device. Calls without a device id don't count as users. */
export interface GlobalComfortSummary {
  scope?: string
  scopeText?: string
  last30Users?: number
  todayUsers?: number
  totalUsers?: number
  totalCalls?: number
  last30Calls?: number
  tenantCount?: number
  last30AvgScore?: NumberLike
  last7AvgScore?: NumberLike
  /** Average number of calls per user. */
  repeatRate?: NumberLike
  trend?: GlobalComfortTrendDay[] | null
  tenants?: Array<{
    tenantName: string
    tenantCode: string
    callCount: number
    userCount: number
    avgScore?: NumberLike
  }> | null
  channels?: Array<{ code: string; cnt: number; userCount: number }> | null
}
