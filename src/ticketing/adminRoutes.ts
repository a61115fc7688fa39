/*
 * Lists the admin pages for tickets, orders, cards and the scenic area, each with its path, title,
 * component and menu permissions. The components are imported inside functions, so a page's code
 * is loaded only when its function is called.
 */
import { pagesOf } from '@/core/routes'

const page = pagesOf('admin')

/**
 * Where a list of permissions is given, the page's own code comes first and that of its parent
 * menu second.
 */
export const routes = [
  page('scenic/profile', '景区管理', () => import('./admin-scenic-profile/ScenicProfile.vue'), 'menu:scenic'),
  page('ticket/type', '票型设置', () => import('./admin-ticket-type/TicketTypes.vue'), [
    'menu:ticket:type',
    'menu:ticket',
  ]),
  page('ticket/stock', '库存配额', () => import('./admin-ticket-stock/Stock.vue'), [
    'menu:ticket:stock',
    'menu:ticket',
  ]),
  page('ticket/shift', '班次交班', () => import('./admin-ticket-shift/Shift.vue'), [
    'menu:ticket:shift',
    'menu:ticket',
  ]),
  page('ticket/mode', '售票模式', () => import('./admin-ticket-mode/SaleMode.vue'), [
    'menu:ticket:mode',
    'menu:ticket',
  ]),
  page('ticket/schedule', '排班管理', () => import('./admin-ticket-schedule/Schedule.vue'), [
    'menu:ticket:schedule',
    'menu:ticket',
  ]),
  page('order/list', '订单查询', () => import('./admin-order-list/Orders.vue'), [
    'menu:order:list',
    'menu:order',
  ]),
  page('order/refund', '退票管理', () => import('./admin-order-refund/Refunds.vue'), [
    'menu:order:refund',
    'menu:order',
  ]),
  page('card/list', '会员卡管理', () => import('./admin-card-list/Cards.vue'), [
    'menu:card:list',
    'menu:card',
  ]),
]
