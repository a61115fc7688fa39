/*
 * Turns an order's status number into what a screen shows for it. The label comes from
 * EC_ORDER_STATUS and the rest from DETAILS, both under the same key. A number that
 * EC_ORDER_STATUS lacks gets '未知' in the 'rest' tone.
 */
import { EC_ORDER_STATUS } from '@/core/records/ec/orders'

interface OrderState {
  label: string
  explanation?: string
  /** Colour of the tag. The skin's colour if missing. */
  tone?: 'warn' | 'rest'
}

const DETAILS: Record<keyof typeof EC_ORDER_STATUS, Omit<OrderState, 'label'>> = {
  0: { explanation: '订单待支付，请在 15 分钟内完成支付', tone: 'warn' },
  1: { explanation: '支付成功，到店出示核销码即可使用' },
  2: { explanation: '支付成功，等待商家发货' },
  3: { explanation: '商品已发货，请留意物流信息', tone: 'rest' },
  4: { explanation: '订单已完成' },
  5: { explanation: '订单已核销，欢迎再次光临' },
  6: { explanation: '退款申请处理中', tone: 'warn' },
  7: { explanation: '订单已退款', tone: 'rest' },
  8: { explanation: '订单已取消', tone: 'rest' },
}

/**
 * Narrows the number to a key, so that both tables can be indexed without a cast.
 */
const isKnown = (status: number): status is keyof typeof EC_ORDER_STATUS =>
  Object.hasOwn(EC_ORDER_STATUS, status)

/** Texts and colour of an order's status. */
export const orderStateOf = (status: number): OrderState =>
  isKnown(status) ? { label: EC_ORDER_STATUS[status], ...DETAILS[status] } : { label: '未知', tone: 'rest' }
