import type { Cents, Yuan } from '@/core/lib/money'

/** A seller's cash shift. Any field may be missing. */
export interface ShiftSummary {
  /** True while the shift is open. */
  onDuty?: boolean
  shiftNo?: string
  operatorName?: string
  beginTime?: string
  /** Missing while the shift is open. */
  endTime?: string
  saleQty?: number
  saleAmountYuan?: string
  refundAmountYuan?: string
  /** Negative when refunds exceed sales. */
  netAmountYuan?: string
  netAmountCent?: Cents
  payBreakdown?: ShiftPayments[]
  /** Cash that should be in the drawer. */
  cashCent?: Cents
  /** Replaces a missing `cashCent`. */
  cashYuan?: Yuan
  /** Counted cash minus expected cash; missing before the handover. */
  diffCent?: Cents
  statusDesc?: string
  tip?: string
}

/** What a shift took by one payment method. */
export interface ShiftPayments {
  payMethod: string
  payMethodDesc?: string
  amountCent?: Cents
  /** Number of payments. */
  count?: number
}

export interface ShiftOpenRequest {
  /** Cash in the drawer at the start. */
  cashCent?: Cents
  remark?: string
}

export interface ShiftCloseRequest {
  /** Cash counted at the end. */
  handoverCent?: Cents
  remark?: string
}

export interface ShiftCloseResult {
  tip?: string
  saleAmountCent?: Cents
  diffCent?: Cents
}
