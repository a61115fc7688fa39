import type { Yuan } from '@/core/lib/money'

/** A shop near the park, as visitors see it. */
export interface NearbyStore {
  merchantId: number
  storeName: string
  /** A `MerchantCategory` code. The next three fields are its label, icon and colour. */
  categoryCode?: string
  categoryDesc?: string
  categoryIcon?: string
  categoryColor?: string
  coverImage?: string
  images?: string[]
  /** Distance from the requested position, like "1.2 km". */
  distanceText?: string
  /** 1 if the platform recommends the shop. */
  hotRecommend?: number
  /** The visitors' rating, up to 5. */
  goodsScore?: number
  /** The platform's rating, up to 100. */
  score?: number
  commentCount?: number
  openTime?: string
  businessScope?: string
  intro?: string
  notice?: string
  /** The same products twice: as one text and as a list. */
  featuredProducts?: string
  featuredProductList?: string[]
  address?: string
  /** Landmark to which visitors are navigated. */
  navAddress?: string
  longitude?: number | null
  latitude?: number | null
  contactPhone?: string
  /** Link that dials the number, like "tel:13900000007"; missing if the shop can't be called. */
  phoneCallable?: string
  canExpress?: boolean
  canPickup?: boolean
  /** 1 if the shop takes no orders in the app. */
  displayOnly?: number
  onSaleCount?: number
  /** The best-selling products; only in the detail. */
  topProducts?: NearbyProduct[]
}

export interface NearbyProduct {
  productId: number
  productName: string
  subtitle?: string
  coverImage?: string
  minPriceYuan?: Yuan
  maxPriceYuan?: Yuan
  salesCount?: number
}

/** Model providers that can collect shops, in the order in which they are tried. */
export const COLLECT_PROVIDERS = {
  DOUBAO: '豆包（火山方舟）',
  QWEN: '通义千问',
  DEEPSEEK: 'DeepSeek',
  HUNYUAN: '腾讯混元',
} as const
export type CollectProvider = keyof typeof COLLECT_PROVIDERS

/** Labels for the source of a collection run. */
export const COLLECTED_BY = {
  DOUBAO: '豆包',
  QWEN: '通义千问',
  DEEPSEEK: 'DeepSeek',
  HUNYUAN: '混元',
  /** The service used its reference data: SIMULATED without any API key, LOCAL after all providers failed. */
  SIMULATED: '未配密钥',
  LOCAL: '降级参考集',
} as const

export const NEARBY_FACILITY_TYPES = {
  PARKING: '停车场',
  TOILET: '公共厕所',
  MEDICAL: '医务室',
  GAS: '加油站',
  CHARGING: '充电桩',
  BANK: '银行网点',
  BUS: '公交站点',
  REST: '休息区',
  WIFI: '公共WiFi',
  OTHER: '其它',
} as const

export const COLLECT_TASK_STATUS = {
  0: '进行中',
  1: '成功',
  2: '失败',
} as const

/** Result of the check of a merchant's texts. */
export const AUDIT_STATUS = {
  PASSED: '通过',
  BLOCKED: '已拦截',
  PENDING: '待复核',
} as const
export type AuditStatus = keyof typeof AUDIT_STATUS

/** The service sends this name if no centre is set. */
export const NO_CENTRE = '（未配置）'

export interface NearbyOverview {
  subscribed?: boolean
  /** 0 or less if the next run is due. */
  daysToNextRun?: number | null
  merchantCount?: number
  facilityCount?: number
  blockedCount?: number
  pendingAuditCount?: number
  config?: { centerName?: string; radiusKm?: number; exists?: boolean }
}

/** Settings of the collection. Saving replaces all of them. */
export interface NearbyConfig {
  centerName: string
  centerLng: number | null
  centerLat: number | null
  radiusKm: number
  refreshIntervalDays: number
  /** Empty for the platform's default. */
  providerCode: CollectProvider | ''
  /** 1 if the service starts due runs by itself. */
  autoRefresh: number
  remark: string
}

export interface NearbyRunResult {
  merchantPassed?: number
  merchantBlocked?: number
  facilityPassed?: number
  facilityBlocked?: number
  /** True if all models failed and the reference data was used. */
  degraded?: boolean
  degradeReason?: string
  /** True if no model could be asked and the reference data was used. */
  simulated?: boolean
}

/** A merchant that the service has collected. */
export interface AiNearbyMerchant {
  id: number
  merchantName: string
  address?: string
  joinedAt?: string

  // Only sent if the request has `detail: true`:
  distanceKm?: number
  /** 1 if it comes from the reference data. */
  simulated?: number
  providerCode?: string
  /** A code of `AUDIT_STATUS`. */
  auditStatus?: string
  displayOnly?: number
  nextRefreshAt?: string
  daysToRefresh?: number
  /** 1 if visitors see it. */
  status?: number
}

export interface AiNearbyFacility {
  id?: number
  facilityName: string
  /** A code of `NEARBY_FACILITY_TYPES`. */
  facilityType?: string
  address?: string
  distanceKm?: number
  simulated?: number
}

/** A collection run. */
export interface NearbyCollectTask {
  taskNo: string
  /** A code of `COLLECT_TASK_STATUS`. */
  status: number
  /** A code of `COLLECTED_BY`. */
  providerCode?: string
  modelName?: string
  radiusKm?: number
  merchantPassed?: number
  merchantBlocked?: number
  facilityPassed?: number
  facilityBlocked?: number
  promptTokens?: number
  completionTokens?: number
  latencyMs?: number
  startTime?: string
  /** After a fallback: the providers that were tried, and why they failed. */
  errMsg?: string
}

export const WORD_CATEGORIES = {
  PORN: '色情',
  GAMBLE: '赌博',
  DRUG: '毒品',
  VIOLENCE: '暴力',
  POLITICS: '政治敏感',
  ABUSE: '辱骂',
  OTHER: '其它',
} as const
export type WordCategory = keyof typeof WORD_CATEGORIES

/** What happens to a text with such a word: it is dropped, or a person reviews it. */
export const WORD_LEVELS = {
  BLOCK: '拦截（直接不入库）',
  REVIEW: '复核（进人工队列）',
} as const
export type WordLevel = keyof typeof WORD_LEVELS

/** Whether the word can be part of the text, or has to be the whole text. */
export const MATCH_TYPES = { CONTAIN: '包含', EXACT: '精确' } as const

export interface SensitiveWord {
  id: number | null
  word: string
  category: WordCategory
  level: WordLevel
  matchType: keyof typeof MATCH_TYPES
  /** 1 in use, 0 not used. */
  status: number
  remark: string
}

export interface SensitiveWordStats {
  total?: number
  blockCount?: number
  reviewCount?: number
  /** The keys are codes of `WORD_CATEGORIES`. */
  byCategory?: Record<string, number>
}

export const AUDIT_BIZ_TYPES = {
  AI_MERCHANT: 'AI 商家',
  AI_FACILITY: 'AI 设施',
  MERCHANT_INTRO: '商家简介',
  PRODUCT: '商品',
  NICKNAME: '昵称',
} as const

/** A text with a sensitive word, and its review. */
export interface ContentAuditItem {
  id: number
  refName: string
  /** A code of `AUDIT_BIZ_TYPES`. */
  bizType?: string
  hitWords?: string[]
  /** A code of `WORD_CATEGORIES`. */
  hitCategory?: string
  /** A code of `WORD_LEVELS`. */
  level?: string
  contentText?: string
  createTime?: string
  /** "PENDING" until the text is reviewed. */
  auditStatus?: string
  /** "PASSED" if the text was released; any other value means a violation. */
  action?: string
}
