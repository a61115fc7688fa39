import type { Cents, Yuan } from '@/core/lib/money'
import type { Id } from '../common'
import type { ProductType } from './products'

export const EC_ORDER_STATUS = {
  0: '待支付',
  1: '待使用',
  2: '待发货',
  3: '已发货',
  4: '已完成',
  5: '已核销',
  6: '退款中',
  7: '已退款',
  8: '已取消',
} as const

/** The codes of `EC_ORDER_STATUS` by name. */
export const EC_ORDER_STATUS_CODES = {
  unpaid: 0,
  toUse: 1,
  toShip: 2,
  shipped: 3,
  done: 4,
  verified: 5,
  refunding: 6,
  refunded: 7,
  cancelled: 8,
}

/** Whether the goods are on their way or have arrived. */
export const isShippedStatus = (status: number): boolean =>
  status === EC_ORDER_STATUS_CODES.shipped || status === EC_ORDER_STATUS_CODES.done

export const EC_PAY_METHODS = {
  MEMBER_BALANCE: '会员余额（一户三账）',
  WECHAT: '微信支付',
  ALIPAY: '支付宝',
  /** Set by the service if the member account paid a part and a third party the rest. */
  MEMBER_COMBO: '会员抵扣 + 第三方组合',
} as const
export type EcPayMethod = keyof typeof EC_PAY_METHODS

/** A person in a booking. */
export interface Traveller {
  name: string
  /** A code of `CERT_TYPES`. */
  certType: string
  certNo: string
  phone?: string
  /** Required if the traveller is under 14. */
  guardian?: string
}

export interface EcOrderCreateRequest {
  cartItems: Array<{ productId?: Id; skuId?: Id; quantity: number }>
  productType: ProductType
  couponId?: Id
  bookDate?: string
  visitors?: Traveller[]
}

export interface EcOrderLine {
  detailId: Id
  coverImage?: string
  productName: string
  skuName?: string
  price: number
  quantity: number
  amount: number
  /** Can differ from that of the order, which is "TICKET" as soon as one line is a ticket. */
  productType?: ProductType
  /** True if this line was verified. The lines of an order can be verified one by one. */
  verified?: boolean
}

/** A commerce order. Amounts are in yuan. */
export interface EcOrder {
  orderNo: string
  /** A code of `EC_ORDER_STATUS`. */
  status: number
  /** 0 unpaid, 1 paid, 2 refunded. */
  payStatus: number
  /** 1 verified. */
  verifyStatus?: number
  productType: ProductType
  /** Numbers of the ticket orders, joined by "、"; only for paid tickets. */
  ticketOrderNo?: string
  details: EcOrderLine[]
  totalAmount: number
  payAmount: number
  couponDeductAmount?: number
  couponCode?: string
  payMethod?: string
  createTime: string
  /** Where the order was placed, as text. */
  channel?: string
  buyerName?: string
  userName?: string
  logisticsCompany?: string
  trackingNo?: string
  /** Delivery address; missing if nothing is shipped. For merchants also missing once they have shipped. */
  receiverName?: string
  receiverPhone?: string
  receiverAddress?: string
  /** Only in lists: the products in one line. A merchant only gets its own part of the order. */
  productName?: string
  quantity?: number
  amount?: number
}

/** A visitor's request for a refund. */
export interface EcRefundRequest {
  refundNo: string
  orderNo: string
  amountYuan: Yuan
  reason?: string
  /** "AUTO" if the service decides; any other value if a person decides. */
  auditType: string
  /** 0 waiting for the decision, 1 in progress, 2 rejected, 3 refunded. */
  status: number
  createTime: string
}

/** Result of verifying an order in the office. */
export interface EcVerifyResult {
  valid?: boolean
  /** A `LIGHT_COLORS` code. */
  lightColor?: string
  resultCode?: string
  voiceText?: string
}

export interface CourierCompany {
  code?: string
  name: string
  phone?: string
}

/** Records a shipment. The office sends the receiver, too; for merchants, the order already has it. */
export interface ShipmentRequest {
  orderNo: string
  /** Code of the courier; only sent by the office. */
  companyCode?: string
  /** Code or name of the courier; only sent by merchants. */
  company?: string
  trackingNo: string
  receiver?: string
  phone?: string
  address?: string
}

/**
 * How the member account pays an order: first gift money, then principal, then points. A third party pays the
 * rest.
 */
export interface MemberPayPlan {
  memberOpened: boolean
  amountCent: Cents
  giftCent: Cents
  principalCent: Cents
  pointUsed: number
  pointDeductCent: Cents
  thirdPartyCent: Cents
  availableCent: Cents
  pointBalance: number
}

/** A payment by a third party. */
export interface ThirdPartyPayment {
  payNo: string
  /** Page on which the visitor pays or cancels. If missing, the setting `paymentPage` is used. */
  payUrl?: string
}

export interface MemberPayResult extends Partial<ThirdPartyPayment> {
  paid: boolean
  needThirdPay: boolean
  memberCent: Cents
}

export interface MyOrderRow {
  bizType: string
  bizTypeName?: string
  orderNo: string
  status: number
  statusText?: string
  productType?: string
  title?: string
  subtitle?: string
  coverImage?: string
  createTime: string
  amountYuan?: Yuan | string
  detailUrl?: string
  message?: string
  logisticsCompany?: string
  trackingNo?: string
}

export interface OrderTypeCount {
  bizType: string
  bizTypeName: string
  count: number
}

/**
 * Where a parcel was. Couriers send the same values under several names; the required fields are always
 * present.
 */
export interface ShippingTrace {
  companyName: string
  trackingNo: string
  orderNo?: string
  statusDesc?: string
  state?: string
  traces: TracePoint[]
  list?: TracePoint[]
}

export interface TracePoint {
  timeText: string
  time?: string
  acceptTime?: string
  status: string
  desc: string
  description?: string
  context?: string
}
