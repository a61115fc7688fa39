import { inConsole, open, page, soon } from '@/core/routes'

export const adminRoutes = [
  page('device-offline', 'admin-device-offline', '手持机离线', soon, 'menu:device:offline'),
]

export const sellerRoutes = [
  page('sell', 'seller-sell', '售票开单', () => import('./seller-sell/Sell.vue')),
  page('shift', 'seller-shift', '我的班次', () => import('./seller-shift/ShiftBoard.vue')),
  page('orders', 'seller-orders', '订单查询', () => import('./seller-orders/MyOrders.vue')),
  page('refund', 'seller-refund', '退票换票', () => import('./seller-refund/RefundExchange.vue')),
  page('flow', 'seller-flow', '我的流水', () => import('./seller-flow/MyFlow.vue')),
]

/** These fill the screen: gate, checker, handheld and kiosk have no frame. */
export const terminalRoutes = [
  inConsole(
    'gate',
    page('/gate', 'gate', '核验终端', () => import('./gate/Verify.vue')),
  ),
  inConsole('checker', page('/checker', 'checker', '检票终端', soon)),
  inConsole('handheld', page('/handheld', 'handheld', '手持机售检票', soon)),
  open(page('/kiosk', 'kiosk', '自助售票机', soon)),
]
