import type { Figure } from '../../lib/money'
import type { EcPageQuery, Id } from '../common'
import type { BillingPayChannel } from '../tenants'

/** What a package holds, such as `{ account: 50, device: 20 }`: items and their limits. */
export type PackageQuota = Record<string, unknown>

/** The commerce platform as it is sold to tenants: a price for so many days. */
export interface PackagePlan {
  planId?: number
  /** Stands for `planId` where that is missing. */
  id?: number
  planName: string
  /** Stand for `planCode` and `planName` where those are missing. */
  code?: string
  name?: string
  /** Renewals and tenants name their plan by it. */
  planCode: string
  /** In yuan. */
  price: number
  durationDays?: number
  /** Some plans bring it as JSON text. */
  quota?: PackageQuota | string | null
  description?: string
}

export interface PackagePlanWrite {
  planName: string
  planCode: string
  price: number
  durationDays: number
  quota: PackageQuota | null
  description?: string
}

/** A tenant's order of more days on the commerce platform. Only the service knows when it is paid. */
export interface RenewalOrder {
  renewalNo?: string
  /** Stands for `renewalNo` where that is missing. */
  orderNo?: string
  tenantName?: string
  planName?: string
  /** In yuan. */
  amount?: number
  durationDays?: number
  /** A code of `BILLING_PAY_CHANNELS`. */
  payChannel?: string
  /** 0 waits for its payment, 1 is paid. */
  payStatus: number
  createTime?: string
}

export interface RenewalQuery extends EcPageQuery {
  keyword?: string
  payStatus?: number
}

export interface RenewalCreateRequest {
  tenantId: Id
  planCode: string
  durationDays: number
  amount: number
  payChannel: BillingPayChannel
}

/** The renewals of one month; sums in yuan. */
export interface RenewalBillingSummary {
  totalAmount?: number
  orderCount?: number
  paidAmount?: number
  paidCount?: number
  pendingAmount?: number
}

/** A tenant with a commerce side, as a choice offers it. */
export interface EcTenant {
  tenantId: Id
  name: string
}

/** The commerce side of a tenant. */
export interface EcTenantDetail {
  /** The code of its plan. */
  packageType?: string
  status?: number
  statusDesc?: string
  expireTime?: string
  lockedTime?: string
  adminAccount?: string
  /** The tenant's data is kept until then. */
  graceEndDate?: string
}

/** What is left out stays as it is. */
export interface EcTenantUpdate {
  tenantId: Id
  tenantName: string
  contactName?: string
  contactPhone?: string
  packageType?: string
  expireTime?: string
  remark?: string
}

/** Services name time and text of an event in different ways; the first that is there counts. */
export interface TenantLifecycleEvent {
  time?: string
  createTime?: string
  node?: string
  stage?: string
  event?: string
  name?: string
  remark?: string
  /** Needs somebody's attention. */
  warning?: boolean
  /** Lies behind. */
  done?: boolean
}

/** The commerce platform across all tenants; sums in yuan. */
export interface EcPlatformOverview {
  tenantCount?: number
  activeTenantCount?: number
  totalSalesAmount?: Figure
  todaySalesAmount?: Figure
  orderCount?: number
  todayOrderCount?: number
  /** On sale. */
  productCount?: number
  /** Visitors. */
  userCount?: number
}

/** Services name the yuan of a day or tenant in two ways; `salesAmount` counts before `amount`. */
interface EcSales {
  salesAmount?: Figure
  amount?: Figure
  orderCount?: number
}

export interface EcTrendDay extends EcSales {
  date: string
}

export interface EcTenantRank extends EcSales {
  tenantName?: string
  /** Stands for `tenantName` where that is missing. */
  name?: string
}

/** How many tenants have a plan. */
export interface EcPlanShare {
  planName?: string
  /** Stands for `planName` where that is missing. */
  name?: string
  count?: number
}
