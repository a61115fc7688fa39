import type { Cents } from '@/core/lib/money'
import type { Relation } from './cards'
import type { Id, PageQuery } from './common'
import type { ThirdPartyPayment } from './ec/orders'

/** In the order of a pass's life. MANUAL: issuing has failed, so staff have to handle the pass. */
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

/** Statuses of a pass that can't be used any more. Its holder may buy a new one. */
export const ENDED_PASS_STATUSES: readonly PassStatus[] = ['USED_UP', 'EXPIRED', 'REFUNDING', 'REFUNDED']

/** After this many polls without success, staff have to handle the pass. */
export const ISSUE_POLLS = 6

export const PASS_MODES = { UNLIMITED: '无限次', LIMITED: '限次', TIMESLOT: '时段', CROWD: '人群' } as const
export type PassMode = keyof typeof PASS_MODES

export const PASS_VALID_TYPES = {
  DAYS_365: '激活后365天',
  NATURAL_YEAR: '自然年',
  FIXED: '固定区间',
} as const
export type PassValidType = keyof typeof PASS_VALID_TYPES

/** A pass with a `payNo` still has to be paid. */
export interface AnnualPassRecord extends Partial<ThirdPartyPayment> {
  id: Id
  /** Also the code that the visitor shows at the gate. */
  passNo: string
  productName?: string
  /** A code of `PASS_STATUS`. */
  status: string
  statusText: string
  /** The status before, for example before the pass was frozen. */
  prevStatusText?: string
  realnameText?: string
  holderNameMask?: string
  holderCertMask?: string
  /** "2027-01-31", like `validEnd`; empty until the pass is issued. */
  validStart?: string
  validEnd?: string
  validTypeText?: string
  usedTimes?: number
  /** Allowed entries; empty or 0 for unlimited. */
  totalTimes?: number | null
  /** Entries left, or "不限次" for unlimited. */
  remainTimes?: number | string
  /** Number of polls so far, up to `ISSUE_POLLS`. */
  issueRetry?: number
  issueMsg?: string
  syncStatus?: string
  lastSyncDate?: string
  /** Including the holder. */
  memberCount?: number
}

export interface PassFamilyMember {
  id: Id
  memberName: string
  certNoMask?: string
  /** A code of `RELATIONS`. */
  relation?: string
  /** 1 while the person is on the pass. */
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

/** An entry appears in `entries` one day later. */
export interface AnnualPassDetail {
  family?: PassFamilyMember[]
  entries?: PassEntryRecord[]
}

export interface AnnualPassProductWrite {
  productName: string
  passMode: PassMode
  /** Allowed entries; null unless `passMode` is "LIMITED". */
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

/** Sending the same `orderNo` again doesn't create a second pass. */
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
  /** A code of `PASS_STATUS`, or "ALL". */
  status: string
  /** Part of a pass number, or of a holder's name or certificate number. */
  keyword: string
}
