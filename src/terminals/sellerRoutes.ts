import { page } from '@/core/routes'

export const routes = [
  page('sell', 'seller-sell', '售票开单', () => import('./seller-sell/Sell.vue')),
  page('shift', 'seller-shift', '我的班次', () => import('./seller-shift/ShiftBoard.vue')),
  page('orders', 'seller-orders', '订单查询', () => import('./seller-orders/MyOrders.vue')),
  page('refund', 'seller-refund', '退票换票', () => import('./seller-refund/RefundExchange.vue')),
  page('flow', 'seller-flow', '我的流水', () => import('./seller-flow/MyFlow.vue')),
]
