/*
 * Lists the pages of the shop's administration for the router. Each entry gives a path, a title, a
 * function that imports the component, and a code such as `ec:order:verify`. As the imports are
 * inside functions, a page's code is fetched only when its function is called.
 */
import { pagesOf } from '@/core/routes'

/**
 * Binds the `ec-admin` area once, so the entries below need only the part of the path that
 * differs.
 */
const page = pagesOf('ec-admin')

/**
 * Codes are shared between pages: the order list, the verification page and logistics all have
 * `ec:order:verify`, and the ticket page has the same code as the dashboard. Changing what such a
 * code stands for affects all of its pages. The product sections have a code of their own,
 * `ec:product:admin`, unlike the product list.
 */
export const routes = [
  page('dashboard', '数据看板', () => import('./ec-admin-dashboard/Dashboard.vue'), 'ec:report:view'),
  page(
    'product/list',
    '商品列表',
    () => import('./ec-admin-product-list/ProductList.vue'),
    'ec:product:manage',
  ),
  page(
    'product/category',
    '商品分类',
    () => import('./ec-admin-product-category/ProductCategory.vue'),
    'ec:product:manage',
  ),
  page('order/list', '订单查询', () => import('./ec-admin-order-list/OrderList.vue'), 'ec:order:verify'),
  page(
    'order/verify',
    '核销管理',
    () => import('./ec-admin-order-verify/OrderVerify.vue'),
    'ec:order:verify',
  ),
  page(
    'order/refund',
    '退订审核',
    () => import('./ec-admin-order-refund/OrderRefund.vue'),
    'ec:order:refund',
  ),
  page(
    'merchant/list',
    '商家列表',
    () => import('./ec-admin-merchant-list/MerchantList.vue'),
    'ec:merchant:manage',
  ),
  page(
    'merchant/settlement',
    '结算与提现',
    () => import('./ec-admin-merchant-settlement/MerchantSettlement.vue'),
    'ec:merchant:manage',
  ),
  page(
    'distribution',
    '分销管理',
    () => import('./ec-admin-distribution/Distribution.vue'),
    'ec:dist:manage',
  ),
  page('logistics', '物流管理', () => import('./ec-admin-logistics/Logistics.vue'), 'ec:order:verify'),
  page(
    'member-account',
    '会员三账',
    () => import('./ec-admin-member-account/MemberAccount.vue'),
    'member:account:manage',
  ),
  page(
    'annual-pass',
    '年卡中心',
    () => import('./ec-admin-annual-pass/AnnualPass.vue'),
    'annual:pass:manage',
  ),
  page('realname', '实名预约', () => import('./ec-admin-realname/RealName.vue'), 'realname:book:manage'),
  page('ticket', '票务集成', () => import('./ec-admin-ticket/TicketBridge.vue'), 'ec:report:view'),
  page(
    'merchant/ops',
    '商家运营授权',
    () => import('./ec-admin-merchant-ops/MerchantOps.vue'),
    'ec:merchant:grant',
  ),
  page(
    'product/section',
    '板块商品管理',
    () => import('./ec-admin-product-section/ProductSections.vue'),
    'ec:product:admin',
  ),
]
