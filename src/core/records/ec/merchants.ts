import type { Id } from '../common'

/** Status of a merchant, beginning with its application. */
export const MERCHANT_STATUS = {
  0: '待审核',
  1: '已通过',
  2: '已驳回',
  3: '待补正',
  4: '已停用',
} as const

/** Decisions about an application. */
export const MERCHANT_AUDIT_RESULTS = { PASS: '通过', REJECT: '驳回', SUPPLEMENT: '待补正' } as const
export type MerchantAuditResult = keyof typeof MERCHANT_AUDIT_RESULTS

/** When a merchant's sales are paid out. */
export const MERCHANT_SETTLE_TYPES = {
  T1: 'T1（次日结算）',
  T7: 'T7（7 天结算）',
  MONTH: 'MONTH（月结）',
} as const

/** Pages of a merchant's back office. The platform opens each of them separately. */
export const MERCHANT_OPS_PANELS = {
  product: '商品管理',
  order: '订单管理',
  comment: '评价管理',
  settle: '结算提现',
  setting: '店铺设置',
} as const
export type MerchantPanel = keyof typeof MERCHANT_OPS_PANELS

/** A merchant's type of business. */
export interface MerchantCategory {
  code: string
  name: string
  icon?: string
  color?: string
  desc?: string
}

/** Colours by `MerchantCategory` code. */
export const MERCHANT_CATEGORY_COLORS: Readonly<Record<string, string>> = {
  LOCAL_FOOD: '#f59e0b',
  LOCAL_PRODUCT: '#16a34a',
  FARMHOUSE: '#65a30d',
  HANDMADE: '#c026d3',
  TRADITION_SKILL: '#dc2626',
}
export const OTHER_CATEGORY_COLOR = '#0d9488'

/** A merchant, for the office and for its own shop settings. */
export interface Merchant {
  merchantId: number
  merchantName: string
  applyNo?: string
  /** A code of `MERCHANT_STATUS`. */
  status: number
  /** Why the application was rejected or returned. */
  auditRemark?: string
  categoryCode?: string
  categoryDesc?: string
  categoryColor?: string
  contactName?: string
  contactPhone?: string
  openTime?: string
  address?: string
  /** Landmark to which visitors are navigated. */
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
  /** 1 if the platform recommends the merchant. */
  hotRecommend?: number
  /** Recommended merchants with a larger weight come first. */
  recommendWeight?: number
  /** 1 if the merchant has asked to be recommended and waits for the decision. */
  hotApply?: number
  hotApplyDesc?: string
  /** 1 if the merchant has an account. */
  accountIssued?: number
  merchantAccount?: string
  settleType?: keyof typeof MERCHANT_SETTLE_TYPES
  /** Commission in percent. */
  settleRate?: number
  bankName?: string
  bankAccount?: string
  accountHolder?: string
}

/** Number of merchants in a park, by state. */
export interface MerchantAdminOverview {
  total?: number
  /** Waiting for a decision. */
  pending?: number
  approved?: number
  /** Approved, but without an account. */
  noAccount?: number
  hotRecommend?: number
  hotApplying?: number
  /** Approved, but without a photo. */
  lackCover?: number
  /** Approved, but without an introduction. */
  lackIntro?: number
  /** Approved, but without a position. */
  lackNav?: number
}

export interface MerchantAudit {
  result: MerchantAuditResult
  /** The reason; missing for an approval. */
  remark?: string
}

export interface MerchantAccountIssue {
  merchantAccount?: string
  /** Only present for a new account. It can't be loaded later. */
  initPassword?: string
  tip?: string
}

/** A merchant's record as the office saves it. It replaces the whole record. */
export interface MerchantProfile {
  merchantName: string
  categoryCode: string
  contactName: string
  contactPhone: string
  openTime: string
  address: string
  navAddress: string
  /** Decimal degrees as typed, like `latitude`. */
  longitude: string | null
  latitude: string | null
  businessScope: string
  featuredProducts: string
  intro: string
  notice: string
  coverImage: string
  images: string[]
}

/** A merchant's refunds, complaints and deliveries, in percent. */
export interface MerchantAssessment {
  belowThreshold?: boolean
  refundRate?: number
  refundRateThreshold?: number
  complainRate?: number
  complainRateThreshold?: number
  deliverRate?: number
  deliverRateThreshold?: number
  /** Warnings for the merchant. */
  reasons?: string[]
}

export type MerchantSettleConfig = Required<
  Pick<Merchant, 'settleType' | 'settleRate' | 'bankName' | 'bankAccount' | 'accountHolder'>
>

/** Application of a shop that wants to join the platform. */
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
  /** Decimal degrees as typed, like `latitude`. */
  longitude: string
  latitude: string
  licenseUrl?: string
  coverImage?: string
  intro: string
  applySource: 'H5'
}

/** State of an application. If it was found by its number only, contact and account are missing. */
export interface MerchantApplication {
  /** 0 if there is no application; `tip` tells why. */
  applied: number
  tip?: string
  applyNo?: string
  merchantName?: string
  /** A code of `MERCHANT_STATUS`. */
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

/** What a merchant may do in its back office. */
export interface MerchantGrant {
  /** 1 if the back office is open. Closing it keeps the other fields. */
  opsEnabled: number
  panels: string[]
  priceControl: 'PLATFORM' | 'MERCHANT'
  onlineControl: 'PLATFORM' | 'MERCHANT'
  opsRemark?: string
  opsOpenTime?: string
}

/** A mobile or landline number. */
export const SHOP_PHONE_PATTERN = /^(1[3-9]\d{9}|\d{3,4}-?\d{7,8})$/

/** In yuan. A higher price is probably a typing mistake. */
export const PRODUCT_PRICE_MAX = 99_999

/** What a merchant may do in its back office, and its figures. */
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

/** A merchant's own product. Prices are in yuan, over all of its SKUs. */
export interface MerchantOpsProduct {
  productName: string
  subtitle?: string
  categoryCode?: string
  coverImage?: string
  images?: string[]
  /** One line of text for product lists. */
  brief?: string
  detailContent?: string
  /** A code of `PRODUCT_STATUS`. */
  status: number
  statusText?: string
  /** Missing if the product has no SKU. */
  minPrice?: number
  maxPrice?: number
  salesCount?: number
  viewCount?: number
  priceEditable?: boolean
  onlineEditable?: boolean
}

/** The grouped list of products sends `productId`, the plain list `id`. */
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

/** A merchant's products in one category. */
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

/** What a merchant can change in its own record. Send `longitude` and `latitude` together, or neither. */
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

/** A merchant with its permissions, in the office's list. */
export interface MerchantOpsGrant extends Partial<MerchantGrant> {
  /** The merchant's id. */
  id: number
  merchantName: string
  contactName?: string
  contactPhone?: string
  productCount?: number
}

/** Fields that are left out stay unchanged. */
export interface MerchantGrantWrite extends Partial<Omit<MerchantGrant, 'opsOpenTime'>> {
  merchantId: number
  opsEnabled: number
}

/** A page of the back office that can be opened for a merchant. */
export interface MerchantPanelOffer {
  code: string
  name: string
  desc?: string
}
