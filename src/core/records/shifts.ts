import type { Cents, Yuan } from '@/core/lib/money'
/** A seller's cash shift. Any field may be missing. */
export interface ShiftSummary {
  /** True while the shift is open. */
  onDuty?: boolean
  shiftNo?: string
  operatorName?: string
  beginTime?: string
  /** None while the shift is open. */
  endTime?: string
  saleQty?: number
  saleAmountYuan?: string
  refundAmountYuan?: string
  /** Negative when refunds exceed sales. */
  netAmountYuan?: string
  netAmountCent?: Cents
  payBreakdown?: ShiftPayments[]
  /** What should be in the drawer. */
  cashCent?: Cents
  /** The same in yuan, from a service that sends no cents. */
  cashYuan?: Yuan
  /** Counted cash less what should have been there; none before the handover. */
  diffCent?: Cents
  statusDesc?: string
  tip?: string
}

/** What a shift took in one way of paying. */
export interface ShiftPayments {
  payMethod: string
  payMethodDesc?: string
  amountCent?: Cents
  count?: number
}

export interface ShiftOpenRequest {
  /** The float put into the drawer. */
  cashCent?: Cents
  remark?: string
}

export interface ShiftCloseRequest {
  /** The cash counted at handover. */
  handoverCent?: Cents
  remark?: string
}

export interface ShiftCloseResult {
  tip?: string
  saleAmountCent?: Cents
  diffCent?: Cents
}
