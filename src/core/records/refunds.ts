import type { Cents } from '@/core/lib/money'
import type { PageQuery } from './common'

export const REFUND_TYPES = { FULL: '全额退', CUSTOM: '自定义金额' } as const

export type RefundType = keyof typeof REFUND_TYPES

export const REFUND_STATUS = { 0: '待退款', 1: '已退款', 2: '已驳回' } as const

export interface RefundablePart {
  ticketNo: string
  ticketTypeName: string
  amountCent: Cents
  usedCount: number
  statusDesc: string
}

/** What a refund of the order would be. Services can send further fields, which screens show, too. */
export interface RefundPreview {
  orderNo: string
  refundableCent: Cents
  refundableYuan: string
  paidCent?: Cents
  paidYuan?: string
  payAmountYuan?: string
  checkedQty?: number
  refundedCent?: Cents
  deductCent?: Cents
  tip?: string | null
  rule?: string | null
  items?: RefundablePart[]
}

export interface RefundApplyRequest {
  orderNo: string
  type: RefundType
  /** Only for "CUSTOM". */
  amountCent?: Cents
  reason?: string
  /** Password of a manager who allows a custom amount. */
  authPassword?: string | null
}

export interface RefundRecord {
  refundNo: string
  orderNo: string
  amountYuan: string
  type: RefundType
  reason?: string
  /** 1 if the ticket had already expired. */
  expiredFlag?: number
  expiredFlagDesc?: string
  /** A code of `REFUND_STATUS`. */
  status: number
  refundTime?: string
  createTime: string
}

export interface RefundQuery extends PageQuery {
  orderNo?: string
  status?: number
}
