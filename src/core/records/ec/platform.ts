import type { NumberLike } from '@/core/lib/money'
import type { EcPageQuery, Id } from '../common'
import type { BillingPayChannel } from '../tenants'

/** Limits of a package, like `{ account: 50, device: 20 }`. */
export type PackageQuota = Record<string, unknown>

/** A package of the commerce platform: a price for a number of days. */
export interface PackagePlan {
  planId?: number
  /** Replaces a missing `planId`. */
  id?: number
  planName: string
  /** `code` and `name` replace a missing `planCode` and `planName`. */
  code?: string
  name?: string
  /** Tenants and renewals refer to the package by this code. */
  planCode: string
  /** In yuan. */
  price: number
  durationDays?: number
  /** An object, or an object as JSON text. */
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

/** A tenant's order to extend its package. */
export interface RenewalOrder {
  renewalNo?: string
  /** Replaces a missing `renewalNo`. */
  orderNo?: string
  tenantName?: string
  planName?: string
  /** In yuan. */
  amount?: number
  durationDays?: number
  /** A code of `BILLING_PAY_CHANNELS`. */
  payChannel?: string
  /** 0 unpaid, 1 paid. Only the service can change it. */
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

/** The renewals of one month. Amounts are in yuan. */
export interface RenewalBillingSummary {
  totalAmount?: number
  orderCount?: number
  paidAmount?: number
  paidCount?: number
  pendingAmount?: number
}

/** A tenant with a commerce side, for selects. */
export interface EcTenant {
  tenantId: Id
  name: string
}

/** The commerce side of a tenant. */
export interface EcTenantDetail {
  /** Code of the tenant's package. */
  packageType?: string
  status?: number
  statusDesc?: string
  expireTime?: string
  lockedTime?: string
  adminAccount?: string
  /** The service keeps the tenant's data until this day. */
  graceEndDate?: string
}

/** Fields that are left out stay unchanged. */
export interface EcTenantUpdate {
  tenantId: Id
  tenantName: string
  contactName?: string
  contactPhone?: string
  packageType?: string
  expireTime?: string
  remark?: string
}

/** Services send time and text under different names. Use the first one that is present. */
export interface TenantLifecycleEvent {
  time?: string
  createTime?: string
  node?: string
  stage?: string
  event?: string
  name?: string
  remark?: string
  /** True if the event needs attention. */
  warning?: boolean
  /** True if the event is in the past. */
  done?: boolean
}

/** Totals of the commerce platform over all tenants. Amounts are in yuan. */
export interface EcPlatformOverview {
  tenantCount?: number
  activeTenantCount?: number
  totalSalesAmount?: NumberLike
  todaySalesAmount?: NumberLike
  orderCount?: number
  todayOrderCount?: number
  /** Products on sale. */
  productCount?: number
  /** Number of visitors. */
  userCount?: number
}

/** Sales in yuan are in `salesAmount`, or else in `amount`. */
interface EcSales {
  salesAmount?: NumberLike
  amount?: NumberLike
  orderCount?: number
}

export interface EcTrendDay extends EcSales {
  date: string
}

export interface EcTenantRank extends EcSales {
  tenantName?: string
  /** Replaces a missing `tenantName`. */
  name?: string
}

/** Number of tenants that have a package. */
export interface EcPlanShare {
  planName?: string
  /** Replaces a missing `planName`. */
  name?: string
  count?: number
}
