/** An outside sales channel that earns a commission on the orders it brings. Money in yuan. */
export interface Distributor {
  id: number
  name: string
  contact?: string
  contactName?: string
  phone?: string
  status: number
  /** Percent of the order's amount. */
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
  distributorCount?: number
  totalCommission?: number
  pendingCommission?: number
  totalOrders?: number
  orderCount?: number
  totalAmount?: number
}
