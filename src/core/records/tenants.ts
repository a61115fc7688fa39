import type { Cents } from '@/core/lib/money'
import type { Id } from './common'

/** A message from the platform's operator to a tenant. */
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

/** Whether the tenant's products are suspended. */
export interface TenantUse {
  /** Number of subscribed products. */
  moduleCount?: number
  suspended?: boolean
  suspendScopeDesc?: string
  suspendAt?: string
  suspendReason?: string
  /** Empty if all subscribed products are suspended. */
  suspendedModuleNames?: string[]
}

/** A customer of the platform. Fields that begin with `ec` are about its commerce side. */
export interface TenantRecord extends TenantUse {
  tenantId: number
  name: string
  tenantCode: string
  contacts?: TenantContact[]
  /** Older tenants have only this contact, and no `contacts`. */
  contactName?: string
  contactPhone?: string
  scenicTypeDesc?: string
  /** Last day of the subscription. */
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
  /** One year from now by default. */
  expireDate?: string
  contacts: TenantContact[]
}

/** A suggested code. It isn't reserved: two operators can get the same one. */
export interface NextTenantCode {
  tenantCode: string
  /** Explains the parts of the code. */
  desc?: string
}

export interface TenantRechargeRequest {
  amountCent: Cents
  payChannel: BillingPayChannel
  /** New last day of the subscription. An extension also unlocks the tenant. */
  newExpireDate?: string
  voucher?: string
}

/** Which products a suspension affects. */
export const SUSPEND_SCOPES = { ALL: '全部已订阅产品', MODULE: '仅所选产品' } as const

export interface TenantSuspendRequest {
  scope: keyof typeof SUSPEND_SCOPES
  /** For "MODULE": codes of the products to suspend. All others can be used again. */
  modules?: string[]
  reason?: string
}

export interface SuspendReply {
  /** A message for the operator. */
  tip?: string
  lockedModuleCount?: number
}

export interface PlatformBrand {
  name: string
  shortName?: string
  hasLogo?: boolean
  logoUrl: string
}

/** Products that a tenant can subscribe to, each with its icon. The service may have more. */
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

/** A product, and whether the tenant subscribes to it. */
export interface ModuleCatalogEntry {
  moduleCode: string
  moduleName: string
  /** Per year; 0 if missing. */
  unitPriceCent?: Cents
  subscribed: boolean
}

/** How tenants pay the platform. "cash" can't be chosen, but older bills can have it. */
export const BILLING_PAY_CHANNELS = {
  unionpay: '银联',
  wx: '微信',
  alipay: '支付宝',
  offline: '线下',
  cash: '现金',
} as const

export type BillingPayChannel = keyof typeof BILLING_PAY_CHANNELS

/** How often a subscription is billed. `months` is sent as its `duration`. */
export const SETTLE_TYPES = {
  YEAR: { text: '按年', months: 12 },
  MONTH: { text: '按月', months: 1 },
} as const

export type SettleType = keyof typeof SETTLE_TYPES

/** The service uses its own prices, not those sent here. */
export interface ModuleSubscribeRequest {
  tenantId: Id
  settleType: SettleType
  modules: Array<{ code: string; unitPriceCent: Cents; duration: number }>
}

/** A tenant's bill for a period. */
export interface SettlementStatement {
  billingNo: string
  tenantId: Id
  periodStart: string
  periodEnd: string
  amountCent?: Cents
  /** Like "1200.00". */
  amountYuan: string
  /** A code of `BILLING_PAY_CHANNELS`; missing until the bill is paid. */
  payChannel?: string
  /** 1 paid; any other value not paid. */
  status: number
  /** 1 if there is an invoice. */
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

/** A fee in yuan with up to two decimals. */
export const FEE_PATTERN = /^\d+(\.\d{1,2})?$/

/** Creates or changes a customer with its contract. */
export interface OnboardRequest {
  province: string
  city: string
  name: string
  /** A code of `CloudDicts.scenicTypes`, or free text. */
  scenicType: string
  serviceItems: string[]
  /** "2027-01-31", like `contractEnd`. */
  contractStart: string
  contractEnd: string
  feeYuan: string | number
  payMethod: keyof typeof ONBOARD_PAY_METHODS
  contactName: string
  /** If left out, the stored number stays. */
  contactPhone?: string
  remark: string
}

/** Codes and names that the platform has created for a customer. */
export interface OnboardResult {
  name?: string
  regionText?: string
  /** Codes of province and city, then four digits: "33020001". */
  scenicIdNo?: string
  tenantCode?: string
  mainDbName?: string
  backupDbName?: string
  /** Suggested user name for the customer's administrator. */
  suggestAccount?: string
}

/** A customer with its contract. */
export interface OnboardedTenant extends OnboardResult, TenantUse, Partial<Omit<OnboardRequest, 'name'>> {
  tenantId: number
  name: string
  scenicTypeDesc?: string
  serviceItemsText?: string
  payMethodDesc?: string
  /** User name of the customer's administrator; empty until there is one. */
  adminAccount?: string
}

/** The service chooses what is left out. */
export interface AdminAssignRequest {
  username?: string
  password?: string
}

/** The initial password is only in this response. It can't be loaded later. */
export interface AdminAssignResult {
  tenantName?: string
  scenicIdNo?: string
  username?: string
  password?: string
}

/** The databases of a customer. */
export interface TenantDbArchive {
  /** Short name of the customer, used in the names of its databases. */
  dbAbbr?: string
  /** A date, like "2027-01-31"; also for each terminal. */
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
