/** A notice of the platform's operator to a tenant. */
export interface TenantNotice {
  noticeId: number
  title: string
  content: string
}

export interface TenantContact {
  name: string
  phone: string
}

export interface PlatformBrand {
  name: string
  shortName?: string
  hasLogo?: boolean
  logoUrl: string
}

/** The product modules that a tenant can subscribe to, each with its icon. The catalogue may know more of them. */
export const PRODUCT_MODULE_CODES = {
  ticket: 'Ticket',
  ecommerce: 'ShoppingBag',
  app: 'Calendar',
  theater: 'Film',
  traffic: 'Van',
  hotel: 'House',
  consume: 'KnifeFork',
  specialty: 'Goods',
  hanfu: 'Brush',
  cockpit: 'Odometer',
  marketing: 'Share',
} as const

/** A module of the platform's catalogue, as it stands with one tenant. */
export interface ModuleCatalogEntry {
  moduleCode: string
  moduleName: string
  /** The price of a year. */
  unitPriceCent?: number
  subscribed: boolean
}

/** How tenants pay the platform. Cash is only shown, never offered. */
export const BILLING_PAY_CHANNELS = {
  unionpay: '银联',
  wx: '微信',
  alipay: '支付宝',
  offline: '线下',
  cash: '现金',
} as const

export type BillingPayChannel = keyof typeof BILLING_PAY_CHANNELS
