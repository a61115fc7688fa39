import type { Yuan } from '@/core/lib/money'
/** What the platform's models are used for. Only trips and comfort have a local model of their own. */
export const LLM_MODULES = {
  TRIP: '行程规划',
  COMFORT: '游客舒适度',
} as const

export type LlmModule = keyof typeof LLM_MODULES

/** What answered a routed model request, the cheapest first. */
export const LLM_ENGINES = {
  LOCAL: '本地小模型',
  CACHE: '缓存复用',
  CLOUD: '云端大模型',
} as const

export type LlmEngine = keyof typeof LLM_ENGINES

/** A routed call in the ledger of tokens. */
export interface LlmCallLog {
  id: number
  moduleName: string
  scene: string
  engine: string
  engineText: string
  /** Of the provider and the model that answered. */
  providerCode?: string
  modelName?: string
  totalTokens: number
  savedTokens: number
  latencyMs: number
  /** Missing for the platform's own calls. */
  visitorKey?: string
  createTime: string
}

export interface LlmLedgerFilter {
  module?: LlmModule
  engine?: LlmEngine
  /** Provider, model or the caller's key. */
  keyword?: string
}

export interface LlmLedgerPage {
  items: LlmCallLog[]
  total: number
  page: number
  size: number
}

/** An outside provider of large models. Of its key only the mask ever arrives. */
export interface LlmProvider {
  id: number
  providerCode: string
  providerName: string
  vendor?: string
  apiStyle?: string
  baseUrl: string
  modelName: string
  /** 1 to 999. */
  priority: number
  /** In tokens. */
  contextWindow?: number
  /** Yuan for a thousand tokens. */
  inputPrice: number
  outputPrice: number
  hasKey: boolean
  apiKeyMasked?: string
  /** Has no key: its calls are played through, without cost. */
  simulated: boolean
  enabled: number
  lastTestTime?: string
  lastTestOk?: number
  lastTestMs?: number
  remark?: string
}

export type LlmProviderSave =
  | (Pick<
      LlmProvider,
      'id' | 'providerCode' | 'providerName' | 'baseUrl' | 'modelName' | 'priority' | 'remark'
    > & {
      /** Left out to keep what the service holds. */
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
  looMae: number
  r2: number
  /** 1 for the one in service. */
  isCurrent: number
  lastTrainTime?: string
}

/** A small model of the platform's own; figures are shown as they are served. */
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
  /** Mean error for samples that the fit hadn't seen, each left out once. */
  looMae?: number | string
  mae?: number | string
  accuracy?: number | string
  r2?: number | string
  sampleCount?: number
  /** Of the samples, those made by feeding. */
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
  /** No provider was really called. */
  simulated: boolean
  tokens: number
}

export interface LocalTrainResult {
  /** Missing after a first training. */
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

/** What the models answered, spent and saved. Only the trend is limited to the days that were asked for. */
export interface LlmOverview {
  scopeText?: string
  scope?: string
  totalCalls?: number
  localCalls?: number
  cacheCalls?: number
  cloudCalls?: number
  /** Share of the requests that took no tokens, 0 to 1. */
  localRate?: number
  usedTokens?: number
  costYuan?: Yuan
  savedTokens?: number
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
