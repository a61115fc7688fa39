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

/** What its codes mean, for whoever decides by them. */
export const SHOP_STATUS = {
  open: 0,
  toUse: 1,
  toShip: 2,
  shipped: 3,
  done: 4,
  verified: 5,
  refunding: 6,
  refunded: 7,
  cancelled: 8,
} as const

/** On its way, and arrived. */
export const isSent = (status: number): boolean =>
  status === SHOP_STATUS.shipped || status === SHOP_STATUS.done

export const EC_PAY_METHODS = {
  MEMBER_BALANCE: '会员余额（一户三账）',
  WECHAT: '微信支付',
  ALIPAY: '支付宝',
  /** Set by the service on an order that member account and third party paid together. */
  MEMBER_COMBO: '会员抵扣 + 第三方组合',
} as const
export type EcPayMethod = keyof typeof EC_PAY_METHODS

/** A traveller line of a booking. */
export interface Traveller {
  name: string
  certType: string
  certNo: string
  phone?: string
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
  /** An order with a ticket is one for tickets, whatever is to be sent beside it. */
  productType?: ProductType
  /** Where the things of one order are used one by one. */
  verified?: boolean
}

/** A commerce order; money in yuan. */
export interface EcOrder {
  orderNo: string
  status: number
  payStatus: number
  verifyStatus?: number
  productType: ProductType
  ticketOrderNo?: string
  details: EcOrderLine[]
  totalAmount: number
  payAmount: number
  couponDeductAmount?: number
  couponCode?: string
  payMethod?: string
  createTime: string
  /** Where it was bought, as text. */
  channel?: string
  buyerName?: string
  userName?: string
  logisticsCompany?: string
  trackingNo?: string
  /** Where its parcel goes; missing for what isn't sent. */
  receiverName?: string
  receiverPhone?: string
  receiverAddress?: string
  /** In lists, its goods in a line. A merchant reads its own part of the order. */
  productName?: string
  quantity?: number
  amount?: number
}

/** A visitor's wish to give an order back. */
export interface EcRefundRequest {
  refundNo: string
  orderNo: string
  amountYuan: Yuan
  reason?: string
  /** "AUTO" when no person decides. */
  auditType: string
  status: number
  createTime: string
}

/** What the gate's rules say of an order that the office verifies. */
export interface EcVerifyResult {
  valid?: boolean
  lightColor?: string
  resultCode?: string
  voiceText?: string
}

export interface CourierCompany {
  code?: string
  name: string
  phone?: string
}

/** A parcel as the office records it; the receiver stands in the order already when a merchant ships. */
export interface ShipmentRequest {
  orderNo: string
  /** The code of a courier, from the office. */
  companyCode?: string
  /** A courier's code or any name, from a merchant. */
  company?: string
  trackingNo: string
  receiver?: string
  phone?: string
  address?: string
}

/** How the member account pays an order: gift money, principal, points, and a third party for the rest. */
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

/** A payment that a third party takes. */
export interface ThirdPartyPayment {
  payNo: string
  /** The payment side's page, where the visitor pays or leaves it; without one, the deployment's setting names it. */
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

/** Where a parcel was. Couriers name the same things in several ways; the visitor's names are always there. */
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
