import type { Cents } from '@/core/lib/money'
import type { Id } from './common'
import type { ThirdPartyPayment } from './ec/orders'

/** `from` is the growth that a level requires. `card` and `next` are texts on the visitor's card. */
export const MEMBER_LEVELS = {
  NORMAL: { label: '普通', card: '普通会员', from: 0, colour: '#94a3b8', next: '银卡（1000 成长值）' },
  SILVER: { label: '银卡', card: '银卡会员', from: 1000, colour: '#64748b', next: '金卡（5000 成长值）' },
  GOLD: { label: '金卡', card: '金卡会员', from: 5000, colour: '#d4a843', next: '黑金（20000 成长值）' },
  BLACK: { label: '黑金', card: '黑金会员', from: 20_000, colour: '#1f2937', next: '已达最高等级' },
} as const
export type MemberLevel = keyof typeof MEMBER_LEVELS

export const MEMBER_STATUS = { NORMAL: '正常', LOST: '挂失', CLOSED: '注销' } as const
export type MemberStatus = keyof typeof MEMBER_STATUS

/** A visitor's account with level, balance and points. */
export interface MemberAccountRecord {
  accountId: Id
  userId: Id
  /** Some services leave out the name and phone number. */
  nameMask?: string
  phoneMask?: string
  /** A code of `MEMBER_STATUS`. */
  status?: string
  identity?: { levelCode?: string; growth?: number }
  balance?: { principalCent?: Cents; giftCent?: Cents; frozenCent?: Cents; availableCent?: Cents }
  point?: { balance?: number }
}

export const LEDGER_TYPES = {
  RECHARGE: '充值',
  GIFT: '赠送金',
  CONSUME: '消费',
  POINTS_USE: '积分抵扣',
  POINTS_EARN: '积分获得',
  REFUND: '退款',
  FREEZE: '冻结',
  UNFREEZE: '解冻',
  ADJUST: '调账',
  EXPIRE: '过期',
} as const
export type LedgerType = keyof typeof LEDGER_TYPES

export const MEMBER_BOOKS = { BALANCE: '储值账', POINT: '积分账' } as const
export type MemberBook = keyof typeof MEMBER_BOOKS

export interface MemberLedgerEntry {
  id: Id
  bizNo?: string
  /** A code of `LEDGER_TYPES`. */
  bizType: string
  /** A code of `MEMBER_BOOKS`. */
  accountType: string
  /** 1 income of the member; any other value an expense. */
  direction?: number
  /** In cents; for "POINT", the number of points. */
  amountCent: Cents
  payMethod?: string
  merchantName?: string
  snapshotPrincipal?: number
  snapshotPoint?: number
  createTime: string
}

export const RECHARGE_CHANNELS = { WECHAT: '微信', ALIPAY: '支付宝', CASH: '现金' } as const
export type RechargeChannel = keyof typeof RECHARGE_CHANNELS

/** Sums of all accounts. */
export interface MemberTotals {
  accountCount?: number
  principalCent?: Cents
  giftCent?: Cents
  frozenCent?: Cents
  availableCent?: Cents
  pointTotal?: number
  abnormalCount?: number
}

/** Sending the same `bizNo` again doesn't book a second recharge. */
export interface MemberRecharge {
  userId: number
  cent: Cents
  giftCent: Cents
  channel: RechargeChannel
  bizNo: string
}

/** With a `payNo`, the money still has to be paid. Sending the same request again shows whether it was. */
export type MemberRechargeReply = MemberAccountRecord & Partial<ThirdPartyPayment>

export interface MemberPayment {
  userId: number
  amountCent: Cents
  usePoint: boolean
  bizNo: string
}

/** How a payment was split. With a `payNo`, `thirdPartyCent` still has to be paid. */
export interface MemberPaySplit extends Partial<ThirdPartyPayment> {
  giftCent: Cents
  principalCent: Cents
  pointUsed: number
  pointDeductCent: Cents
  thirdPartyCent: Cents
  account?: MemberAccountRecord
}

export interface MemberPointsGrant {
  userId: number
  points: number
  growth: number
  bizNo: string
}

export interface MemberAdjustment {
  userId: number
  accountType: MemberBook
  /** In cents, or points; negative to deduct. */
  delta: number
  reason: string
  reviewerId: number | null
}
