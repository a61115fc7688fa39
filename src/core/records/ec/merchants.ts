import type { Id } from '../common'

/** How far a merchant's entry has come. */
export const MERCHANT_STATUS = {
  0: '待审核',
  1: '已通过',
  2: '已驳回',
  3: '待补正',
  4: '已停用',
} as const

/** What the office decides of an application. */
export const MERCHANT_AUDIT_RESULTS = { PASS: '通过', REJECT: '驳回', SUPPLEMENT: '待补正' } as const
export type MerchantAuditResult = keyof typeof MERCHANT_AUDIT_RESULTS

/** When a merchant's sales are paid out. */
export const MERCHANT_SETTLE_TYPES = {
  T1: 'T1（次日结算）',
  T7: 'T7（7 天结算）',
  MONTH: 'MONTH（月结）',
} as const

/** The pages of a merchant's back office that the platform opens one by one. */
export const MERCHANT_OPS_PANELS = {
  product: '商品管理',
  order: '订单管理',
  comment: '评价管理',
  settle: '结算提现',
  setting: '店铺设置',
} as const
export type MerchantPanel = keyof typeof MERCHANT_OPS_PANELS

/** What a merchant sells. */
export interface MerchantCategory {
  code: string
  name: string
  icon?: string
  color?: string
  desc?: string
}

/** Marks what belongs to a kind of merchant. */
export const MERCHANT_CATEGORY_COLORS: Readonly<Record<string, string>> = {
  LOCAL_FOOD: '#f59e0b',
  LOCAL_PRODUCT: '#16a34a',
  FARMHOUSE: '#65a30d',
  HANDMADE: '#c026d3',
  TRADITION_SKILL: '#dc2626',
}
export const OTHER_CATEGORY_COLOR = '#0d9488'
/** One merchant, as the office and its own shop settings read it. */
export interface Merchant {
  merchantId: number
  merchantName: string
  applyNo?: string
  status: number
  /** Why its application was turned down or returned. */
  auditRemark?: string
  categoryCode?: string
  categoryDesc?: string
  categoryColor?: string
  contactName?: string
  contactPhone?: string
  openTime?: string
  address?: string
  /** Where visitors are led. */
  navAddress?: string
  longitude?: number | null
  latitude?: number | null
  businessScope?: string
  /** Separated by "、". */
  featuredProducts?: string
  intro?: string
  notice?: string
  coverImage?: string
  images?: string[]
  licenseUrl?: string
  goodsScore?: number
  commentCount?: number
  hotRecommend?: number
  /** Larger ones come first. */
  recommendWeight?: number
  /** It has asked for the recommendation, and nobody has decided. */
  hotApply?: number
  hotApplyDesc?: string
  accountIssued?: number
  merchantAccount?: string
  settleType?: keyof typeof MERCHANT_SETTLE_TYPES
  /** Commission in percent. */
  settleRate?: number
  bankName?: string
  bankAccount?: string
  accountHolder?: string
}

/** Figures of all merchants of a park. */
export interface MerchantAdminOverview {
  total?: number
  /** Wait for the audit. */
  pending?: number
  approved?: number
  /** Approved, and nobody can sign in for them. */
  noAccount?: number
  hotRecommend?: number
  hotApplying?: number
  /** Approved ones without a photo, a text, a position. */
  lackCover?: number
  lackIntro?: number
  lackNav?: number
}

export interface MerchantAudit {
  result: MerchantAuditResult
  /** Why not; an approval has none. */
  remark?: string
}

export interface MerchantAccountIssue {
  merchantAccount?: string
  /** Only for an account that was made now; it is told once and kept nowhere. */
  initPassword?: string
  tip?: string
}

/** A merchant's record as the office writes it, in whole. */
export interface MerchantProfile {
  merchantName: string
  categoryCode: string
  contactName: string
  contactPhone: string
  openTime: string
  address: string
  navAddress: string
  /** Decimal degrees as typed. */
  longitude: string | null
  latitude: string | null
  businessScope: string
  featuredProducts: string
  intro: string
  notice: string
  coverImage: string
  images: string[]
}

/** How well a merchant serves its customers, all in percent. */
export interface MerchantAssessment {
  belowThreshold?: boolean
  refundRate?: number
  refundRateThreshold?: number
  complainRate?: number
  complainRateThreshold?: number
  deliverRate?: number
  deliverRateThreshold?: number
  /** What to warn the merchant of. */
  reasons?: string[]
}

export type MerchantSettleConfig = Required<
  Pick<Merchant, 'settleType' | 'settleRate' | 'bankName' | 'bankAccount' | 'accountHolder'>
>

/** What a shop of the neighbourhood says of itself to join. */
export interface MerchantApplicationWrite {
  categoryCode: string
  merchantName: string
  contactName: string
  contactPhone: string
  /** Separated by "、". */
  featuredProducts: string
  businessScope: string
  openTime: string
  address: string
  navAddress: string
  /** Decimal degrees as typed. */
  longitude: string
  latitude: string
  licenseUrl?: string
  coverImage?: string
  intro: string
  applySource: 'H5'
}

/** How an application stands. Found by its number alone, it names neither contact nor account. */
export interface MerchantApplication {
  /** 0: none was found, and `tip` says why. */
  applied: number
  tip?: string
  applyNo?: string
  merchantName?: string
  status?: number
  statusDesc?: string
  nextStep?: string
  auditRemark?: string
  categoryCode?: string
  categoryDesc?: string
  featuredProducts?: string
  address?: string
  contactName?: string
  contactPhone?: string
  accountIssued?: number
  merchantAccount?: string
}

/** What a merchant may do by itself. */
export interface MerchantGrant {
  /** Closing keeps the rest as it is. */
  opsEnabled: number
  panels: string[]
  priceControl: 'PLATFORM' | 'MERCHANT'
  onlineControl: 'PLATFORM' | 'MERCHANT'
  opsRemark?: string
  opsOpenTime?: string
}

/** A mobile phone's number, or one of the fixed network. */
export const SHOP_PHONE_PATTERN = /^(1[3-9]\d{9}|\d{3,4}-?\d{7,8})$/

/** In yuan; more is a slip. */
export const PRODUCT_PRICE_MAX = 99_999

/** How a merchant's back office stands: what it may do, and its figures. */
export interface MerchantOpsOverview {
  merchant?: { merchantName?: string }
  stats?: {
    productTotal: number
    productOnline: number
    productOffline: number
    orderTotal: number
    commentTotal: number
  }
  /** Codes of `MERCHANT_OPS_PANELS`. */
  panels?: string[]
  canEditPrice?: boolean
  canToggleOnline?: boolean
  opsOpenTime?: string
}

/** One of a merchant's products, as it looks after it itself. Prices in yuan, over all of its SKUs. */
export interface MerchantOpsProduct {
  productName: string
  subtitle?: string
  categoryCode?: string
  coverImage?: string
  images?: string[]
  /** What lists say of it, in one line. */
  brief?: string
  detailContent?: string
  status: number
  statusText?: string
  /** Missing without any SKU. */
  minPrice?: number
  maxPrice?: number
  salesCount?: number
  viewCount?: number
  priceEditable?: boolean
  onlineEditable?: boolean
}

/** The list by kinds of business calls a product's number so, the plain list `id`. */
export interface MerchantSectionProduct extends MerchantOpsProduct {
  productId: Id
}
export interface MerchantListedProduct extends MerchantOpsProduct {
  id: Id
}

export interface MerchantProductContent {
  subtitle: string | null
  coverImage: string | null
  images: string[]
  brief: string | null
  detailContent: string | null
}

/** A merchant's products of one kind of business. */
export interface MerchantProductSection {
  categoryCode?: string
  categoryName?: string
  count: number
  onlineCount: number
  items?: MerchantSectionProduct[]
}

export interface MerchantProductGroups {
  sections?: MerchantProductSection[]
  total?: number
  online?: number
  merchantName?: string
}

/** What a merchant writes of its own record. A position is sent whole or not at all. */
export interface MerchantShopWrite {
  merchantName: string
  contactName: string | null
  contactPhone: string | null
  address: string | null
  navAddress: string | null
  openTime: string | null
  intro: string | null
  businessScope: string | null
  featuredProducts: string | null
  notice: string | null
  coverImage: string | null
  images: string[]
  longitude?: number
  latitude?: number
}

/** A merchant with what it was granted, as the office lists it. */
export interface MerchantOpsGrant extends Partial<MerchantGrant> {
  /** The merchant's. */
  id: number
  merchantName: string
  contactName?: string
  contactPhone?: string
  productCount?: number
}

/** Whoever only opens or closes the back office sends nothing of the rest, which then stays. */
export interface MerchantGrantWrite extends Partial<Omit<MerchantGrant, 'opsOpenTime'>> {
  merchantId: number
  opsEnabled: number
}

/** A page of the back office, as the service offers it for a grant. */
export interface MerchantPanelOffer {
  code: string
  name: string
  desc?: string
}
