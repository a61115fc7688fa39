import type { Cents } from '@/core/lib/money'
import type { Id } from './common'
import type { CardKind } from './tickets'

export const CARD_STATUS = { 0: '已挂失', 1: '正常', 2: '已冻结', 3: '已退卡' } as const

/** Cards are sold under channel codes of their own, not under those of tickets. */
export const CARD_SALE_CHANNELS = {
  h5: '线上 H5',
  window: '窗口',
  kiosk: '自助机',
  ota: 'OTA 平台',
  agent: '旅行社',
  dist: '全民分销',
} as const

/** How a member of a card stands to its main holder. */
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

/** A member card as the list shows it. */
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
  /** The selling channel's own number and name. */
  channelId?: string
  channelName?: string
  purchaseTime: string
  priceCent: Cents
  /** 1 once activated: from then on the card is valid and cannot be refunded. */
  activateStatus: number
  activateMode?: ActivateMode
  activateModeDesc?: string
  validDays: number
  /** Empty until activation. */
  validStart?: string
  validEnd?: string
  isFamilyCard: boolean
  /** The main holder included. */
  memberCount?: number
  status: CardStatus
  statusDesc: string
  /** 1 once refunded. */
  refundStatus: number
  /** 1 when the service would refund it. */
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
  activateStatus?: number
  status?: CardStatus
  saleChannel?: CardSaleChannel
  channelId?: string
  /** Bought from this day on, and up to the other. */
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

/** A card issued at a window. */
export interface CardIssueRequest {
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
  /** The main holder first; left out when there is nobody else. */
  members?: CardMemberWrite[]
}

export interface CardActivateRequest {
  cardNo: string
  activateMode: ActivateMode
  /** Where a gate activates. */
  deviceId?: Id | null
  gateId?: Id
  /** Checked against the card's members when given. */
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
