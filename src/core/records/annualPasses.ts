import type { Cents } from '@/core/lib/money'
import type { Relation } from './cards'
import type { Id, PageQuery } from './common'
import type { ThirdPartyPayment } from './ec/orders'

/** In the order of a pass's life; MANUAL waits for somebody who sees to an issue that failed. */
export const PASS_STATUS = {
  PENDING_PAY: '待支付',
  ISSUING: '出票中',
  ACTIVE: '已生效',
  PARTIAL_USED: '部分使用',
  USED_UP: '已用完',
  EXPIRED: '已过期',
  REFUNDING: '退款中',
  REFUNDED: '已退',
  FROZEN: '已冻结',
  MANUAL: '转人工',
} as const
export type PassStatus = keyof typeof PASS_STATUS

/** A pass that lets nobody in any more, so that its holder may buy a new one. */
export const PASS_OVER: readonly PassStatus[] = ['USED_UP', 'EXPIRED', 'REFUNDING', 'REFUNDED']

/** After so many polls without an issue somebody has to look at the pass. */
export const ISSUE_POLLS = 6

export const PASS_MODES = { UNLIMITED: '无限次', LIMITED: '限次', TIMESLOT: '时段', CROWD: '人群' } as const
export type PassMode = keyof typeof PASS_MODES

export const PASS_VALID_TYPES = {
  DAYS_365: '激活后365天',
  NATURAL_YEAR: '自然年',
  FIXED: '固定区间',
} as const
export type PassValidType = keyof typeof PASS_VALID_TYPES

/** With a `payNo`, its owner has still to pay it. */
export interface AnnualPassRecord extends Partial<ThirdPartyPayment> {
  id: Id
  /** Also the code that its holder shows at the gate. */
  passNo: string
  productName?: string
  status: string
  statusText: string
  prevStatusText?: string
  realnameText?: string
  holderNameMask?: string
  holderCertMask?: string
  /** Empty until the pass is issued. */
  validStart?: string
  validEnd?: string
  validTypeText?: string
  usedTimes?: number
  /** Empty or 0: as often as one likes. */
  totalTimes?: number | null
  remainTimes?: number | string
  issueRetry?: number
  issueMsg?: string
  syncStatus?: string
  lastSyncDate?: string
  /** The holder included. */
  memberCount?: number
}

export interface PassFamilyMember {
  id: Id
  memberName: string
  certNoMask?: string
  relation?: string
  /** 1 while on the pass. */
  status?: number
  /** 1 for the holder. */
  isPrimary?: number
}

export interface PassEntryRecord {
  checkNo: string
  entryDate: string
  spotName?: string
  gateName?: string
}

/** Entries reach the service a day later. */
export interface AnnualPassDetail {
  family?: PassFamilyMember[]
  entries?: PassEntryRecord[]
}

export interface AnnualPassProductWrite {
  productName: string
  passMode: PassMode
  /** Only for LIMITED. */
  totalTimes: number | null
  validType: PassValidType
  priceCent: Cents
  maxMembers: number
  needRealname: 0 | 1
  /** 1 on sale. */
  status: number
}

export interface AnnualPassProduct extends AnnualPassProductWrite {
  id: Id
  passModeText?: string
  validTypeText?: string
}

/** One order number makes one pass, however often it is sent. */
export interface AnnualPassOrder {
  userId: Id
  productId: Id
  orderNo: string
  holderName: string
  certNo: string
  certType: 'idcard'
}

export type AnnualPassOrderReply = { passNo: string } & Partial<ThirdPartyPayment>

export interface PassFamilyWrite {
  passNo: string
  name: string
  certNo: string
  phone: string
  relation: Relation
}

export interface AnnualPassQuery extends PageQuery {
  /** "ALL" for every status. */
  status: string
  /** A part of a pass number, a holder's name or certificate. */
  keyword: string
}
