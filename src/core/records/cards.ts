import type { Cents } from '@/core/lib/money'
import type { Id } from './common'
import type { CardKind } from './tickets'

export const CARD_STATUS = { 0: '已挂失', 1: '正常', 2: '已冻结', 3: '已退卡' } as const

/** Sale channels of member cards. Tickets have other codes: `SALE_CHANNELS`. */
export const CARD_SALE_CHANNELS = {
  h5: '线上 H5',
  window: '窗口',
  kiosk: '自助机',
  ota: 'OTA 平台',
  agent: '旅行社',
  dist: '全民分销',
} as const

/** A member's relation to the main holder of the card. */
export const RELATIONS = {
  SELF: '本人',
  SPOUSE: '配偶',
  CHILD: '子女',
  PARENT: '父母',
  OTHER: '其他',
} as const

export type CardStatus = keyof typeof CARD_STATUS

export type CardSaleChannel = keyof typeof CARD_SALE_CHANNELS

export type Relation = keyof typeof RELATIONS

export type ActivateMode = 'WINDOW' | 'GATE'

export type CardLogAction =
  'ISSUE' | 'ACTIVATE' | 'FREEZE' | 'UNFREEZE' | 'REFUND' | 'MEMBER_ADD' | 'MEMBER_DEL' | 'VERIFY'

export interface CardMember {
  memberId: number
  name: string
  certNo: string
  phone?: string
  relationDesc: string
  /** 1 for the main holder. */
  isPrimary: number
  usedTimes: number
  lastUseTime?: string
}

export interface CardLogEntry {
  logId: number
  time: string
  action: CardLogAction
  actionDesc: string
  channel?: string
  operatorName?: string
  remark?: string
}

/** A member card in the list. */
export interface MemberCardRecord {
  cardNo: string
  cardKind: CardKind
  cardKindDesc: string
  memberName: string
  memberPhone?: string
  certNo: string
  issueMode: 'ONLINE' | 'OFFLINE'
  issueModeDesc: string
  saleChannelDesc: string
  /** Number and name of the seller within the sale channel, for example of an agency. */
  channelId?: string
  channelName?: string
  purchaseTime: string
  priceCent: Cents
  /** 1 activated: the card is valid and can't be refunded any more. 0 not activated. */
  activateStatus: number
  activateMode?: ActivateMode
  activateModeDesc?: string
  /** Counted from activation. */
  validDays: number
  /** "2027-01-31", like `validEnd`; empty until activation. */
  validStart?: string
  validEnd?: string
  isFamilyCard: boolean
  /** Including the main holder. */
  memberCount?: number
  status: CardStatus
  statusDesc: string
  /** 1 if refunded. */
  refundStatus: number
  /** 1 if the card can be refunded. */
  refundable: number
}

export interface MemberCardDetail extends MemberCardRecord {
  cardId: number
  cardProductName: string
  orderNo?: string
  activateStatusDesc: string
  activateTime?: string
  activateGateId?: Id
  usedTimes?: number
  refundableDesc: string
  refundNo?: string
  refundReason?: string
  members?: CardMember[]
  logs?: CardLogEntry[]
}

export interface CardStats {
  total?: number
  activated?: number
  notActivated?: number
  yearCard?: number
  familyCard?: number
  refunded?: number
}

export interface CardQuery {
  keyword?: string
  cardKind?: CardKind
  /** 1 activated, 0 not activated. */
  activateStatus?: number
  status?: CardStatus
  saleChannel?: CardSaleChannel
  channelId?: string
  /** First and last day of purchase, like "2027-01-31". */
  dateFrom?: string
  dateTo?: string
}

export interface CardMemberWrite {
  name: string
  idNo: string
  phone?: string
  certType?: 'idcard'
  relation: Relation
  primary?: true
}

/** Issues a card at a ticket window. */
export interface CardIssueRequest {
  /** The `ticketTypeId` of the card product. */
  cardProductId: number
  issueMode: 'OFFLINE'
  memberName: string
  memberPhone: string
  certNo: string
  certType: 'idcard'
  saleChannel: CardSaleChannel
  channelId?: string
  channelName?: string
  remark?: string
  /** The main holder first. Left out if there are no other members. */
  members?: CardMemberWrite[]
}

export interface CardActivateRequest {
  cardNo: string
  activateMode: ActivateMode
  /** The gate's device; only for "GATE". */
  deviceId?: Id | null
  gateId?: Id
  /** If sent, it must be the ID number of a member of the card. */
  certNo?: string
}

export interface CardActivateResult {
  cardNo: string
  cardKindDesc: string
  validStart: string
  validEnd: string
  memberName: string
  voiceText: string
}
