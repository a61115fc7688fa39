import type { StatusTable } from '@/core/ui/statusTable'

/** How far a merchant's entry has come. */
export const MERCHANT_STATUS = {
  0: { text: '待审核', type: 'warning' },
  1: { text: '已通过', type: 'success' },
  2: { text: '已驳回', type: 'danger' },
  3: { text: '待补正', type: 'info' },
  4: { text: '已停用', type: 'info' },
} as const satisfies StatusTable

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

/** One merchant, as the office and its own shop settings read it. */
export interface Merchant {
  merchantId: number
  merchantName: string
  applyNo?: string
  status: number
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
