/** What the platform's models are used for. Only trips and comfort have a local model of their own. */
export const LLM_MODULES = {
  TRIP: '行程规划',
  COMFORT: '游客舒适度',
} as const

export type LlmModule = keyof typeof LLM_MODULES

/** What answered a routed model request, the cheapest first. */
export const LLM_ENGINES = {
  LOCAL: { text: '本地小模型', type: 'success' },
  CACHE: { text: '缓存复用', type: 'warning' },
  CLOUD: { text: '云端大模型', type: 'danger' },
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
