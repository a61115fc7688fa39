/** A partner that earns a commission on the orders it brings. Amounts are in yuan. */
export interface Distributor {
  id: number
  name: string
  contact?: string
  /** Replaces a missing `contact`. */
  contactName?: string
  phone?: string
  /** 0 waiting for the decision, 1 approved, 2 rejected. */
  status: number
  /** Commission in percent of the order amount. */
  rate?: number | null
  totalCommission?: number
  pendingCommission?: number
  createTime?: string
}

export interface CommissionLine {
  orderNo: string
  orderAmount: number
  commission: number
  settled: boolean
  createTime?: string
}

export interface DistributionPerformance {
  totalDistributors?: number
  /** Replaces a missing `totalDistributors`. */
  distributorCount?: number
  totalCommission?: number
  pendingCommission?: number
  totalOrders?: number
  /** Replaces a missing `totalOrders`. */
  orderCount?: number
  totalAmount?: number
}
