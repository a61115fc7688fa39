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
  netAmountCent?: number
  payBreakdown?: ShiftPayments[]
  /** What should be in the drawer. */
  cashCent?: number
  /** The same in yuan, from a service that sends no cents. */
  cashYuan?: number
  /** Counted cash less what should have been there; none before the handover. */
  diffCent?: number
  statusDesc?: string
  tip?: string
}

/** What a shift took in one way of paying. */
export interface ShiftPayments {
  payMethod: string
  payMethodDesc?: string
  amountCent?: number
  count?: number
}

export interface ShiftOpenRequest {
  /** The float put into the drawer. */
  cashCent?: number
  remark?: string
}

export interface ShiftCloseRequest {
  /** The cash counted at handover. */
  handoverCent?: number
  remark?: string
}

export interface ShiftCloseResult {
  tip?: string
  saleAmountCent?: number
  diffCent?: number
}
