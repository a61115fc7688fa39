/** What a package holds, such as `{ account: 50, device: 20 }`: items and their limits. */
export type PackageQuota = Record<string, unknown>

/** The commerce platform as it is sold to tenants: a price for so many days. */
export interface PackagePlan {
  planId?: number
  /** Stands for `planId` where that is missing. */
  id?: number
  planName: string
  /** Renewals and tenants name their plan by it. */
  planCode: string
  /** In yuan. */
  price: number
  durationDays?: number
  /** Some plans bring it as JSON text. */
  quota?: PackageQuota | string | null
  description?: string
}
