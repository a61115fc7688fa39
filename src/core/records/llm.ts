import type { Yuan } from '@/core/lib/money'

/** Features of the client that have a local model. */
export const LLM_MODULES = {
  TRIP: '行程规划',
  COMFORT: '游客舒适度',
} as const

export type LlmModule = keyof typeof LLM_MODULES

/** What can answer a request to a model, cheapest first. */
export const LLM_ENGINES = {
  LOCAL: '本地小模型',
  CACHE: '缓存复用',
  CLOUD: '云端大模型',
} as const

export type LlmEngine = keyof typeof LLM_ENGINES

/** A request to a model, as the log lists it. */
export interface LlmCallLog {
  id: number
  moduleName: string
  scene: string
  engine: string
  engineText: string
  /** The provider and model that answered; may be empty. */
  providerCode?: string
  modelName?: string
  totalTokens: number
  savedTokens: number
  latencyMs: number
  /** Identifies the caller; missing for the platform's own requests. */
  visitorKey?: string
  createTime: string
}

export interface LlmLedgerFilter {
  module?: LlmModule
  engine?: LlmEngine
  /** Part of a provider, a model or a `visitorKey`. */
  keyword?: string
}

export interface LlmLedgerPage {
  items: LlmCallLog[]
  total: number
  page: number
  size: number
}

/** An external provider of large models. Its API key never reaches the client, only a masked form. */
export interface LlmProvider {
  id: number
  providerCode: string
  providerName: string
  vendor?: string
  apiStyle?: string
  baseUrl: string
  modelName: string
  /** From 1 to 999. */
  priority: number
  /** In tokens. */
  contextWindow?: number
  /** In yuan per 1,000 tokens, like `outputPrice`. */
  inputPrice: number
  outputPrice: number
  hasKey: boolean
  apiKeyMasked?: string
  /** True without an API key: requests are then only simulated, at no cost. */
  simulated: boolean
  /** 1 enabled, 0 disabled. */
  enabled: number
  lastTestTime?: string
  /** 1 if the last connection test succeeded. */
  lastTestOk?: number
  lastTestMs?: number
  remark?: string
}

/** Saves a provider, or with `clearKey` deletes its API key. */
export type LlmProviderSave =
  | (Pick<
      LlmProvider,
      'id' | 'providerCode' | 'providerName' | 'baseUrl' | 'modelName' | 'priority' | 'remark'
    > & {
      /** If left out, the stored key stays. */
      apiKey?: string
      inputPrice: number | string
      outputPrice: number | string
    })
  | { id: number; providerCode: string; clearKey: true }

export interface LlmInferRequest {
  module: LlmModule
  features: Record<string, number>
  visitorKey: string
}

export interface LlmInferResult {
  engine: string
  score: number
  level: string
  tokenCost: number
  savedTokens: number
  reason?: string
  advice?: string
}

export interface LocalModelVersion {
  version: string
  sampleCount: number
  /** Mean absolute error in a leave-one-out test. */
  looMae: number
  /** Coefficient of determination: 1 is a perfect fit. */
  r2: number
  /** 1 for the version in use. */
  isCurrent: number
  lastTrainTime?: string
}

/** A small model of the platform itself. */
export interface LocalModel {
  module: LlmModule
  moduleName: string
  modelCode: string
  algo?: string
  featureCount: number
  deployed: boolean
  deployText?: string
  version?: string
  status?: string
  /** Mean absolute error in a leave-one-out test. */
  looMae?: number | string
  /** Mean absolute error for the training samples. */
  mae?: number | string
  accuracy?: number | string
  r2?: number | string
  sampleCount?: number
  /** Samples created by `llmApi.distill`; part of `sampleCount`. */
  distillCount?: number
  servedToday?: number
  lastTrainTime?: string
  weights?: Array<{ key: string; weight: number }>
  trainable: boolean
  pendingSamples: number
  minTrainSamples: number
  versions?: LocalModelVersion[]
}

export interface DistillResult {
  created: number
  fromUserData: number
  fromTemplate: number
  /** True if no provider was really called. */
  simulated: boolean
  tokens: number
}

export interface LocalTrainResult {
  /** Missing after the first training. */
  prevVersion?: string
  version: string
  looMae: number
  mae: number
  trainCostMs: number
}

export interface LlmTrendDay {
  label: string
  calls?: number
  savedTokens?: number
}

/** Totals since the start. Only `trend` is limited to the requested days. */
export interface LlmOverview {
  scopeText?: string
  scope?: string
  totalCalls?: number
  localCalls?: number
  cacheCalls?: number
  cloudCalls?: number
  /** Share of the requests that needed no tokens, from 0 to 1. */
  localRate?: number
  usedTokens?: number
  costYuan?: Yuan
  savedTokens?: number
  /** Share of the tokens that were saved, from 0 to 1. */
  savedRate?: number
  estimatedAllCloudCostYuan?: Yuan
  byModule?: Array<{
    moduleName: string
    calls: number
    localCalls: number
    cacheCalls: number
    cloudCalls: number
    savedTokens: number
  }>
  byEngine?: Array<{ engineText: string; calls: number; usedTokens: number; savedTokens: number }>
  trend?: LlmTrendDay[]
  models?: LocalModel[]
}
