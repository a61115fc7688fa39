import type { Yuan } from '@/core/lib/money'

/** A shop around the park, as visitors see it. */
export interface NearbyStore {
  merchantId: number
  storeName: string
  /** A code of the merchants' categories, with its label, sign and colour. */
  categoryCode?: string
  categoryDesc?: string
  categoryIcon?: string
  categoryColor?: string
  coverImage?: string
  images?: string[]
  /** From the position that was sent, ready to be shown. */
  distanceText?: string
  /** 1: the platform recommends it. */
  hotRecommend?: number
  /** Out of five. */
  goodsScore?: number
  /** The platform's own, out of a hundred. */
  score?: number
  commentCount?: number
  openTime?: string
  businessScope?: string
  intro?: string
  notice?: string
  /** The same twice: as one text, and as its items. */
  featuredProducts?: string
  featuredProductList?: string[]
  address?: string
  /** A landmark that visitors are led to. */
  navAddress?: string
  longitude?: number | null
  latitude?: number | null
  contactPhone?: string
  /** The link that dials it; a store without one can't be called. */
  phoneCallable?: string
  canExpress?: boolean
  canPickup?: boolean
  /** 1: it takes no orders here. */
  displayOnly?: number
  onSaleCount?: number
  /** The best-selling ones; only a single store brings them. */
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

/** Who can be asked to collect, in the order in which they are tried. */
export const COLLECT_PROVIDERS = {
  DOUBAO: '豆包（火山方舟）',
  QWEN: '通义千问',
  DEEPSEEK: 'DeepSeek',
  HUNYUAN: '腾讯混元',
} as const
export type CollectProvider = keyof typeof COLLECT_PROVIDERS

/** Who has collected, as the ledger of runs names it. */
export const COLLECTED_BY = {
  DOUBAO: '豆包',
  QWEN: '通义千问',
  DEEPSEEK: 'DeepSeek',
  HUNYUAN: '混元',
  /** Nobody had a key, or everybody failed: the service's own reference set was taken. */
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

/** How the texts of a collected merchant were judged. */
export const AUDIT_STATUS = {
  PASSED: '通过',
  BLOCKED: '已拦截',
  PENDING: '待复核',
} as const
export type AuditStatus = keyof typeof AUDIT_STATUS

/** What the service says for a centre that nobody has set. */
export const NO_CENTRE = '（未配置）'

export interface NearbyOverview {
  subscribed?: boolean
  /** 0 or less: due. */
  daysToNextRun?: number | null
  merchantCount?: number
  facilityCount?: number
  blockedCount?: number
  pendingAuditCount?: number
  config?: { centerName?: string; radiusKm?: number; exists?: boolean }
}

/** How it is collected; read and written in whole. */
export interface NearbyConfig {
  centerName: string
  centerLng: number | null
  centerLat: number | null
  radiusKm: number
  refreshIntervalDays: number
  /** Empty: whoever the platform would ask. */
  providerCode: CollectProvider | ''
  /** 1: the service collects by itself on the day it is due. */
  autoRefresh: number
  remark: string
}

export interface NearbyRunResult {
  merchantPassed?: number
  merchantBlocked?: number
  facilityPassed?: number
  facilityBlocked?: number
  /** Models were asked, and all of them failed. */
  degraded?: boolean
  degradeReason?: string
  /** No model could be asked. */
  simulated?: boolean
}

/** A collected merchant. What the office governs it by comes only when it is asked for. */
export interface AiNearbyMerchant {
  id: number
  merchantName: string
  address?: string
  joinedAt?: string
  distanceKm?: number
  /** 1: from the reference set. */
  simulated?: number
  providerCode?: string
  auditStatus?: string
  displayOnly?: number
  nextRefreshAt?: string
  daysToRefresh?: number
  /** 1: visitors see it. */
  status?: number
}

export interface AiNearbyFacility {
  id?: number
  facilityName: string
  facilityType?: string
  address?: string
  distanceKm?: number
  simulated?: number
}

/** A run in the ledger. */
export interface NearbyCollectTask {
  taskNo: string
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
  /** After a fallback: who was tried, and why it failed. */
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

/** What a hit does: the content is dropped, or somebody looks at it. */
export const WORD_LEVELS = {
  BLOCK: '拦截（直接不入库）',
  REVIEW: '复核（进人工队列）',
} as const
export type WordLevel = keyof typeof WORD_LEVELS

/** Found anywhere in a text, or only as the whole of it. */
export const MATCH_TYPES = { CONTAIN: '包含', EXACT: '精确' } as const

export interface SensitiveWord {
  id: number | null
  word: string
  category: WordCategory
  level: WordLevel
  matchType: keyof typeof MATCH_TYPES
  /** 0: kept, but not applied. */
  status: number
  remark: string
}

export interface SensitiveWordStats {
  total?: number
  blockCount?: number
  reviewCount?: number
  /** By codes of `WORD_CATEGORIES`. */
  byCategory?: Record<string, number>
}

export const AUDIT_BIZ_TYPES = {
  AI_MERCHANT: 'AI 商家',
  AI_FACILITY: 'AI 设施',
  MERCHANT_INTRO: '商家简介',
  PRODUCT: '商品',
  NICKNAME: '昵称',
} as const

/** A text that hit a word, waiting for a person or judged already. */
export interface ContentAuditItem {
  id: number
  refName: string
  bizType?: string
  hitWords?: string[]
  hitCategory?: string
  level?: string
  contentText?: string
  createTime?: string
  /** "PENDING" while it waits. */
  auditStatus?: string
  /** "PASSED" when it was released; anything else is a violation. */
  action?: string
}
