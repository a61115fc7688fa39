import type { Id } from './common'

export const SALE_SLOTS = ['A-08:00-12:00', 'B-12:00-15:00', 'C-15:00-18:00'] as const

/** The day's total, a quota that is not split by slot. */
export const ALL_SLOTS = 'ALL'

export const PAY_METHODS = {
  wx: '微信',
  alipay: '支付宝',
  unionpay: '银联',
  cash: '现金',
  card: '会员卡',
} as const

export type PayMethod = keyof typeof PAY_METHODS

/** The channels that the order search offers; others appear with the service's own label. */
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

export const REFUND_TYPES = { FULL: '全额退', CUSTOM: '自定义金额' } as const
export type RefundType = keyof typeof REFUND_TYPES

export interface OrderCert {
  name: string
  idNo: string
  phone?: string
  certType: string
}

export interface TicketOrderCreateRequest {
  ticketTypeId: Id
  qty: number
  /** One holder a ticket, for types that need real names. */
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
  totalAmountCent: number
  qrcode: string
  qrcodeImageBase64: string
}

export interface TicketOrderPayRequest {
  orderNo: string
  payMethod: string
  /** Cash of the whole checkout. */
  receivedCent?: number
}

export interface TicketOrderPaid {
  amountCent: number
  bookDate: string
  slot: string
  qrcode: string
  qrcodeImageBase64: string
  items: Array<{ itemId: Id; ticketNo: string }>
  voiceText?: string
}

export interface TicketOrderItem {
  ticketNo: string
  ticketTypeName: string
  holderName: string
  priceCent: number
  amountCent: number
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
  amountCent?: number
  payTime?: string
  createTime?: string
}

/** A ticket order as every console reads it; names and numbers of persons arrive masked. */
export interface TicketOrder {
  orderNo: string
  channelName: string
  scenicId: number
  scenicName: string
  spotName?: string
  ticketTypeId: number
  ticketTypeName: string
  personCount: number
  amountCent: number
  amountYuan: string
  refundAmountCent?: number
  payStatus: number
  payStatusDesc: string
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
  slot?: string
  buyerName?: string
  buyerPhone?: string
  idNo?: string
  createTime: string
  /** The order was exchanged for another. */
  exchanged?: boolean
  qrcode?: string
  items?: TicketOrderItem[]
  payments?: OrderPayment[]
}
