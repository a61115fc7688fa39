import type { Cents, Yuan } from '@/core/lib/money'
import type { PageQuery } from './common'

export const TICKET_CATEGORIES = {
  adult: '成人票',
  child: '儿童票',
  prefer: '优待票',
  group: '团体票',
  link: '联票',
  package: '套票',
  card: '会员卡',
  activity: '活动票',
} as const

export const VALIDITY_TYPES = {
  SINGLE: '单次有效',
  DAY2: '两日有效',
  DAY3: '三日有效',
  DAYS: '指定天数',
  YEAR: '年卡',
} as const

export const VALIDITY_BASES = {
  SELL: '按售出日期起算（普票默认）',
  BOOK: '按游玩日期起算',
} as const

/** Sale mode of a ticket type. An empty code follows the calendar of the scenic area. */
export const MODE_OVERRIDES = {
  '': '跟随景区模式日历',
  REALNAME: '强制实名制预约（一证 1 张）',
  COMMON: '强制普通售票（一证 3 张）',
} as const

export const CARD_KINDS = {
  YEAR: '年卡',
  FAMILY: '家庭卡',
  MONTH: '月卡',
  QUARTER: '季卡',
  STUDENT: '学生卡',
} as const

export const STOCK_MODES = { SLOT: '分时段', DAILY: '按日', UNLIMITED: '不限量' } as const

export type TicketCategory = keyof typeof TICKET_CATEGORIES
export type ValidityType = keyof typeof VALIDITY_TYPES
export type ValidityBase = keyof typeof VALIDITY_BASES
export type ModeOverride = Exclude<keyof typeof MODE_OVERRIDES, ''>
export type CardKind = keyof typeof CARD_KINDS
export type StockMode = keyof typeof STOCK_MODES

/** A ticket type as it is saved. Lists are sent as JSON texts. */
export interface TicketTypeWrite {
  name: string
  category: TicketCategory
  scenicId: number
  /** Like "[1,2]"; "[]" for the whole area. */
  spotIds: string
  /** Like "[1,2]"; "[]" for any entrance. */
  gateIds: string
  priceCent: Cents
  validityType: ValidityType
  /** Null unless `validityType` is "DAYS". */
  validityDays: number | null
  validityBase: ValidityBase
  /** Null follows the calendar of the scenic area. */
  modeOverride: ModeOverride | null
  stockMode: StockMode
  sortNo: number
  /** 1 on sale, 0 off sale. */
  status: number
  /** 1 if each ticket needs a named holder, else 0. */
  needRealname: number
  needFace: number
  /** Null unless `category` is "card". */
  cardKind: CardKind | null
  /** 1 unless `category` is "card". */
  maxMembers: number
  /** Codes of the channels that may sell it; null for all channels of the area. */
  channelLimitJson: string | null
}

export interface TicketType extends Omit<TicketTypeWrite, 'validityBase'> {
  ticketTypeId: number
  priceYuan?: Yuan
  validityBase?: ValidityBase | null
  isCard?: boolean
  cardKindDesc?: string
  channelLimit?: string[]
  channelLimitNames?: string[]
  channelUnlimited?: boolean
}

export interface TicketTypeQuery extends PageQuery {
  keyword?: string
  status?: number
}

export interface TicketTypesOnSaleQuery {
  scenicId?: number
  date?: string
  slot?: string
  /** The sale channel; "window" by default. */
  channel?: string
}

/** A ticket type on sale for an area, a date and a slot. */
export interface TicketTypeOnSale {
  ticketTypeId: number
  name: string
  category?: string
  categoryDesc?: string
  isCard?: boolean
  cardKind?: string | null
  cardKindDesc?: string
  maxMembers?: number
  priceCent: Cents
  priceYuan: string
  /** 0 if missing. */
  stockLeft?: number
  sellable: boolean
  /** True or 1 if each ticket needs a named holder. */
  needRealname?: boolean | number
  validityTypeDesc?: string
}

export interface ChannelOption {
  channelCode: string
  channelName: string
  authorized: boolean
  denyReason?: string
}

/** Whether a product is a member card. Services mark cards in one of two ways. */
export const isCardProduct = ({ isCard, category }: Pick<TicketTypeOnSale, 'isCard' | 'category'>): boolean =>
  !!isCard || category === 'card'

/** `own` are the tenant's channels, `ota` the external platforms that are set up and enabled. */
export interface ChannelOptions {
  own?: ChannelOption[]
  ota?: ChannelOption[]
}
