import { EC_ORDER_STATUS } from '@/core/records/ec/orders'

interface OrderState {
  label: string
  /** What it means for the visitor, in a sentence. */
  line?: string
  /** The tone of its tag; without one it has the skin's colour. */
  tone?: 'warn' | 'rest'
}

const MORE: Record<keyof typeof EC_ORDER_STATUS, Omit<OrderState, 'label'>> = {
  0: { line: '订单待支付，请在 15 分钟内完成支付', tone: 'warn' },
  1: { line: '支付成功，到店出示核销码即可使用' },
  2: { line: '支付成功，等待商家发货' },
  3: { line: '商品已发货，请留意物流信息', tone: 'rest' },
  4: { line: '订单已完成' },
  5: { line: '订单已核销，欢迎再次光临' },
  6: { line: '退款申请处理中', tone: 'warn' },
  7: { line: '订单已退款', tone: 'rest' },
  8: { line: '订单已取消', tone: 'rest' },
}

const isKnown = (status: number): status is keyof typeof EC_ORDER_STATUS =>
  Object.hasOwn(EC_ORDER_STATUS, status)

/** How visitors read an order's status. */
export const orderState = (status: number): OrderState =>
  isKnown(status) ? { label: EC_ORDER_STATUS[status], ...MORE[status] } : { label: '未知', tone: 'rest' }
