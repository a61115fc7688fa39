import type { Cents } from '@/core/lib/money'
import type { Id, PageQuery } from './common'

export const SALE_SLOTS = ['A-08:00-12:00', 'B-12:00-15:00', 'C-15:00-18:00'] as const

/** Slot of a quota for the whole day. */
export const ALL_SLOTS = 'ALL'

export const PAY_METHODS = {
  wx: '微信',
  alipay: '支付宝',
  unionpay: '银联',
  cash: '现金',
  card: '会员卡',
} as const

export type PayMethod = keyof typeof PAY_METHODS

/** How a price difference is collected when tickets are exchanged. */
export const EXCHANGE_PAY_METHODS = {
  cash: '现金',
  wx: '微信',
  alipay: '支付宝',
  cloud: '云闪付',
} as const

export type ExchangePayMethod = keyof typeof EXCHANGE_PAY_METHODS

/** Channels in the filter of the order search. Orders can have others, with a label from the service. */
export const SALE_CHANNELS = {
  window: '窗口售票',
  self_kiosk: '自助机',
  self: '微信小程序',
  ota_douyin: '抖音',
  ota_meituan: '美团',
  ota_ctrip: '携程',
  ota_fliggy: '飞猪',
  ota_tongcheng: '同程',
  ota_qunar: '去哪儿',
  dist: '分销商',
} as const

export const TICKET_ORDER_STATUS = {
  0: '待支付',
  1: '已支付',
  2: '已核销',
  3: '部分退',
  4: '已退款',
  5: '已取消',
} as const

/** Fields by which an order can be found. */
export type OrderQueryField = 'orderNo' | 'ticketNo' | 'idNo' | 'phone' | 'name' | 'qrcode'

export type OrderQuery = { limit: number } & Partial<Record<OrderQueryField, string>>

export interface OrderPageQuery extends PageQuery {
  keyword?: string
  channel?: string
  status?: number
  /** First and last day on which the order was placed, like "2027-01-31". */
  dateFrom?: string
  dateTo?: string
  checkStatus?: 'CHECKED' | 'UNCHECKED'
  /** Number or location of a gate. */
  checkGate?: string
}

export interface OrderCert {
  name: string
  idNo: string
  phone?: string
  /** "idcard", or "phone" if only the phone number is known. */
  certType: string
}

export interface TicketOrderCreateRequest {
  ticketTypeId: Id
  qty: number
  /** One holder per ticket, for types that need real names. */
  certs: OrderCert[]
  channel: string
  bookDate?: string
  slot?: string
  consentFlag?: boolean
  idempotencyKey?: string
  remark?: string
}

export interface TicketOrderCreated {
  orderNo: string
  totalAmountCent: Cents
  qrcode: string
  /** A PNG in base64, with or without a "data:" prefix. */
  qrcodeImageBase64: string
}

export interface TicketOrderPayRequest {
  orderNo: string
  payMethod: string
  /** Cash received for the whole checkout, not only for this order. */
  receivedCent?: Cents
}

export interface TicketOrderPaid {
  amountCent: Cents
  bookDate: string
  slot: string
  qrcode: string
  qrcodeImageBase64: string
  items: Array<{ itemId: Id; ticketNo: string }>
  voiceText?: string
  /** Printed on the ticket if present, like the two below. */
  saleMode?: string
  sellTime?: string
  validUntil?: string
}

/** How many tickets an ID number holds and may still buy. Refunded tickets don't count. */
export interface IdHoldInfo {
  heldCount: number
  limit: number
  remain: number
}

export interface TicketOrderItem {
  ticketNo: string
  ticketTypeName: string
  holderName: string
  priceCent: Cents
  amountCent: Cents
  usedCount: number
  maxUseCount: number
  checkTime?: string
  checkGateName?: string
  statusDesc: string
}

export interface OrderPayment {
  payNo?: string
  tradeNo?: string
  payMethodDesc: string
  amountCent?: Cents
  payTime?: string
  createTime?: string
}

/** A ticket order. Names, phone numbers and ID numbers of persons are masked. */
export interface TicketOrder {
  orderNo: string
  channelName: string
  scenicId: number
  scenicName: string
  spotName?: string
  ticketTypeId: number
  ticketTypeName: string
  personCount: number
  amountCent: Cents
  amountYuan: string
  refundAmountCent?: Cents
  /** 1 paid. */
  payStatus: number
  payStatusDesc: string
  /** A code of `TICKET_ORDER_STATUS`. */
  status: number
  statusDesc: string
  checkCount?: number
  checkGateName?: string
  checkGates?: string[]
  checkGateCode?: string
  checkGateLocation?: string
  checkTime?: string
  checkMethod?: string
  bookDate: string
  /** Like "A-08:00-12:00"; empty for an order without a slot. */
  slot?: string
  buyerName?: string
  buyerPhone?: string
  idNo?: string
  createTime: string
  /** True if the order was exchanged for another one. */
  exchanged?: boolean
  qrcode?: string
  /** Only in the detail of a paid order. */
  qrcodeImageBase64?: string
  items?: TicketOrderItem[]
  payments?: OrderPayment[]
}

/** Totals of a seller's own paid orders in a range of days. */
export interface MyFlowSummary {
  orderCount?: number
  ticketCount?: number
  saleAmountYuan?: string
  refundAmountYuan?: string
  netAmountYuan?: string
  exchangeCount?: number
  dateFrom?: string
  dateTo?: string
}

export interface MyFlowQuery {
  dateFrom?: string
  dateTo?: string
  /** An order number. */
  keyword?: string
}

export interface TicketOrderExchangeRequest {
  orderNo: string
  newTicketTypeId: number
  newBookDate?: string | null
  /** If null, the service chooses a slot with tickets left. */
  newSlot?: string | null
  channel?: string
  payMethod: ExchangePayMethod
  receivedCent?: Cents | null
  reason?: string
}

export interface TicketOrderExchangeResult {
  oldOrderNo: string
  newOrderNo?: string
  refundAmountYuan: string
  newAmountYuan: string
  /** Any other value means "EVEN", too. */
  diffDirection: 'REFUND_TO_GUEST' | 'COLLECT_FROM_GUEST' | 'EVEN'
  diffYuan: string
  voiceText?: string
}
