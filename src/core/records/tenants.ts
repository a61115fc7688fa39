import type { Cents } from '@/core/lib/money'
import type { Id } from './common'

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

export const TENANT_STATUS = { 0: '正常', 1: '已锁定' } as const

export const SCENIC_TYPES = {
  ancient_town: '古城景区',
  nature: '自然风光景区',
  museum: '博物馆',
  block: '街区',
  playground: '游乐场',
  relic: '文物景区',
} as const

export const TENANT_INDUSTRIES = {
  scenic: '景区',
  park: '园区',
  museum: '博物馆',
  theater: '影剧院',
} as const

/** How far the use of a tenant's products is stopped. */
export interface TenantUse {
  moduleCount?: number
  suspended?: boolean
  suspendScopeDesc?: string
  suspendAt?: string
  suspendReason?: string
  /** None stands for all that the tenant subscribes to. */
  suspendedModuleNames?: string[]
}

/** One customer of the platform, with its ticketing and its commerce side. */
export interface TenantRecord extends TenantUse {
  tenantId: number
  name: string
  tenantCode: string
  contacts?: TenantContact[]
  /** Older tenants have only this one. */
  contactName?: string
  contactPhone?: string
  scenicTypeDesc?: string
  /** The last day of its term. */
  expireDate?: string
  daysLeft?: number
  userCount?: number
  deviceCount?: number
  moduleNames?: string[]
  status: keyof typeof TENANT_STATUS
  statusDesc?: string
  ecEnabled?: boolean
  ecPackageType?: string
  ecPackageName?: string
  ecStatus?: number
  ecStatusDesc?: string
  ecExpireTime?: string
  ecLockedTime?: string
  ecAdminAccount?: string
}

export interface TenantQuery {
  keyword?: string
  status?: TenantRecord['status']
  suspended?: boolean
}

export interface TenantCreateRequest {
  name: string
  tenantCode: string
  scenicType: string
  scenicAddress?: string
  businessLicense?: string
  industry: string
  /** The code of a commerce package. */
  packageType?: string
  /** A year from now when left out. */
  expireDate?: string
  contacts: TenantContact[]
}

/** A code that the service keeps free for nobody: two operators may be given the same. */
export interface NextTenantCode {
  tenantCode: string
  /** How it is made up. */
  desc?: string
}

export interface TenantRechargeRequest {
  amountCent: Cents
  payChannel: BillingPayChannel
  /** Renews the term, and lifts a lock. */
  newExpireDate?: string
  voucher?: string
}

/** What a stop of use closes. */
export const SUSPEND_SCOPES = { ALL: '全部已订阅产品', MODULE: '仅所选产品' } as const

export interface TenantSuspendRequest {
  scope: keyof typeof SUSPEND_SCOPES
  /** The codes of the products to close. The newest request holds: others that were closed open again. */
  modules?: string[]
  reason?: string
}

export interface SuspendReply {
  /** A sentence for the operator. */
  tip?: string
  lockedModuleCount?: number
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
  unitPriceCent?: Cents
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

/** How a subscription is settled, with the months that are sent for it. */
export const SETTLE_TYPES = {
  YEAR: { text: '按年', months: 12 },
  MONTH: { text: '按月', months: 1 },
} as const

export type SettleType = keyof typeof SETTLE_TYPES

/** The service takes the prices from its own catalogue. */
export interface ModuleSubscribeRequest {
  tenantId: Id
  settleType: SettleType
  modules: Array<{ code: string; unitPriceCent: Cents; duration: number }>
}

/** What a tenant owes the platform for a period, or has paid. */
export interface SettlementStatement {
  billingNo: string
  tenantId: Id
  periodStart: string
  periodEnd: string
  amountCent?: Cents
  /** The same with two decimals. */
  amountYuan: string
  /** A code of `BILLING_PAY_CHANNELS`, once it is paid. */
  payChannel?: string
  /** 1 stands for paid. */
  status: number
  /** 1 stands for invoiced. */
  invoiceStatus: number
  createTime: string
}

export interface SettlementStatements {
  items?: SettlementStatement[]
  totalCent?: Cents
}

export const ONBOARD_PAY_METHODS = {
  online: '线上',
  offline: '线下',
} as const

/** A fee in yuan as it is typed, down to the cent. */
export const FEE_PATTERN = /^\d+(\.\d{1,2})?$/

/** What a customer was opened with, and what it agreed to. */
export interface OnboardRequest {
  province: string
  city: string
  name: string
  /** A code of the scenic types, or a type in the operator's own words. */
  scenicType: string
  serviceItems: string[]
  contractStart: string
  contractEnd: string
  feeYuan: string | number
  payMethod: keyof typeof ONBOARD_PAY_METHODS
  contactName: string
  /** Stays as it was when it is left out. */
  contactPhone?: string
  remark: string
}

/** What the platform issues to a new customer. */
export interface OnboardResult {
  name?: string
  regionText?: string
  /** Province, city and four digits: "33020001". */
  scenicIdNo?: string
  tenantCode?: string
  mainDbName?: string
  backupDbName?: string
  /** The super-administrator's account, unless the operator types another. */
  suggestAccount?: string
}

/** A customer with its contract. */
export interface OnboardedTenant extends OnboardResult, TenantUse, Partial<Omit<OnboardRequest, 'name'>> {
  tenantId: number
  name: string
  scenicTypeDesc?: string
  serviceItemsText?: string
  payMethodDesc?: string
  /** Empty until one was assigned. */
  adminAccount?: string
}

export interface AdminAssignRequest {
  username?: string
  password?: string
}

/** The only reply that ever carries the first password. */
export interface AdminAssignResult {
  tenantName?: string
  scenicIdNo?: string
  username?: string
  password?: string
}

/** The databases of a customer. */
export interface TenantDbArchive {
  /** Stands for the customer in their names. */
  dbAbbr?: string
  dbCreatedAt?: string
  mainDbName?: string
  backupDbName?: string
  healthy?: boolean
  healthTip?: string
  terminalCount?: number
  terminals?: Array<{ typeDesc: string; mac?: string; dbName?: string; dbCreatedAt?: string }>
  counts?: TableCount[]
  /** Rows that belong to no customer. */
  warnings?: TableCount[]
}

export interface TableCount {
  label: string
  table: string
  rows: number
}
