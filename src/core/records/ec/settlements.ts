import type { Yuan } from '@/core/lib/money'

/** How a shop stands, on its first page. Money in yuan. */
export interface MerchantShopStat {
  merchantName?: string
  shopName?: string
  salesAmount?: number
  todaySalesAmount?: number
  orderCount?: number
  todayOrderCount?: number
  /** On sale. */
  productCount?: number
  pendingShipCount?: number
  pendingUseCount?: number
  finishedCount?: number
  verifiedCount?: number
  /** Asked back, and nobody has decided. */
  refundCount?: number
  refundedCount?: number
}

/** What a shop has earned, in yuan. The office reads the upper names, the merchant the lower ones. */
export interface SettlementSummary {
  /** Commission in percent. */
  settleRate?: number
  orderAmountYuan?: Yuan
  feeAmountYuan?: Yuan
  settleAmountYuan?: Yuan
  frozenAmountYuan?: Yuan
  withdrawnAmountYuan?: Yuan
  withdrawableAmountYuan?: Yuan
  settledAmountYuan?: Yuan

  balance?: number
  pendingSettleAmount?: number
  totalSettledAmount?: number
  /** Asked for, and not paid out yet. */
  withdrawingAmount?: number
}

/** The sales of some days, settled together. */
export interface SettlementSheet {
  settleNo?: string
  settlementNo?: string
  status: number
  createTime?: string

  /** "2027-01" */
  settlePeriod?: string
  orderAmountYuan?: Yuan
  feeAmountYuan?: Yuan
  settleAmountYuan?: Yuan
  frozenAmountYuan?: Yuan
  settleTime?: string

  periodStart?: string
  periodEnd?: string
  amount?: number
}

export const WITHDRAW_STATUS = {
  0: '待审核',
  1: '已打款',
  2: '已驳回',
} as const

export interface WithdrawRecord {
  withdrawNo?: string
  status: number
  createTime?: string

  amountYuan?: Yuan
  auditRemark?: string
  arriveTime?: string

  amount?: number
  accountName?: string
  accountNo?: string
}

/** The office's own shop has one account, which the service knows. */
export interface WithdrawRequest {
  amount: number
  accountName?: string
  accountNo?: string
  remark?: string
}
