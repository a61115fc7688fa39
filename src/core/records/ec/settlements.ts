import type { Yuan } from '@/core/lib/money'

/** Figures on the first page of a merchant's back office. Amounts are in yuan. */
export interface MerchantShopStat {
  merchantName?: string
  /** Replaces a missing `merchantName`. */
  shopName?: string
  salesAmount?: number
  todaySalesAmount?: number
  orderCount?: number
  todayOrderCount?: number
  /** Products on sale. */
  productCount?: number
  pendingShipCount?: number
  pendingUseCount?: number
  finishedCount?: number
  verifiedCount?: number
  /** Refund requests without a decision. */
  refundCount?: number
  refundedCount?: number
}

/** A shop's earnings in yuan. The office and the merchants get different fields. */
export interface SettlementSummary {
  // For the office:
  /** Commission in percent. */
  settleRate?: number
  orderAmountYuan?: Yuan
  feeAmountYuan?: Yuan
  settleAmountYuan?: Yuan
  frozenAmountYuan?: Yuan
  withdrawnAmountYuan?: Yuan
  withdrawableAmountYuan?: Yuan
  settledAmountYuan?: Yuan

  // For merchants:
  balance?: number
  pendingSettleAmount?: number
  totalSettledAmount?: number
  /** Requested, but not paid out yet. */
  withdrawingAmount?: number
}

/** The settlement of a period. */
export interface SettlementSheet {
  settleNo?: string
  /** Replaces a missing `settleNo`. */
  settlementNo?: string
  /** 0 not settled yet, 1 settled, 2 frozen. */
  status: number
  createTime?: string

  // For the office:
  /** "2027-01" */
  settlePeriod?: string
  orderAmountYuan?: Yuan
  feeAmountYuan?: Yuan
  settleAmountYuan?: Yuan
  frozenAmountYuan?: Yuan
  settleTime?: string

  // For merchants:
  periodStart?: string
  periodEnd?: string
  amount?: number
}

export const WITHDRAW_STATUS = {
  0: '待审核',
  1: '已打款',
  2: '已驳回',
} as const

/** A payout request. */
export interface WithdrawRecord {
  withdrawNo?: string
  /** A code of `WITHDRAW_STATUS`. */
  status: number
  createTime?: string

  // For the office:
  amountYuan?: Yuan
  auditRemark?: string
  arriveTime?: string

  // For merchants:
  amount?: number
  accountName?: string
  accountNo?: string
}

/** The office only sends `amount`: the service already has the account of the park's own shop. */
export interface WithdrawRequest {
  /** In yuan. */
  amount: number
  accountName?: string
  accountNo?: string
  remark?: string
}
