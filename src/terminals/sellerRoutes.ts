/*
 * Lists the sellers' pages. Each import sits in a function, so a page's code is not loaded
 * together with this list.
 */
import { pagesOf } from '@/core/routes'

const page = pagesOf('seller')

export const routes = [
  page('sell', '售票开单', () => import('./seller-sell/Sell.vue')),
  page('shift', '我的班次', () => import('./seller-shift/ShiftBoard.vue')),
  page('orders', '订单查询', () => import('./seller-orders/MyOrders.vue')),
  page('refund', '退票换票', () => import('./seller-refund/RefundExchange.vue')),
  page('flow', '我的流水', () => import('./seller-flow/MyFlow.vue')),
]
