import { page, soon } from '@/core/routes'

export const routes = [
  page('dashboard', 'ec-admin-dashboard', '数据看板', soon, 'ec:report:view'),
  page(
    'product/list',
    'ec-admin-product-list',
    '商品列表',
    () => import('./ec-admin-product-list/ProductList.vue'),
    'ec:product:manage',
  ),
  page(
    'product/category',
    'ec-admin-product-category',
    '商品分类',
    () => import('./ec-admin-product-category/ProductCategory.vue'),
    'ec:product:manage',
  ),
  page('order/list', 'ec-admin-order-list', '订单查询', soon, 'ec:order:verify'),
  page('order/verify', 'ec-admin-order-verify', '核销管理', soon, 'ec:order:verify'),
  page('order/refund', 'ec-admin-order-refund', '退订审核', soon, 'ec:order:refund'),
  page('merchant/list', 'ec-admin-merchant-list', '商家列表', soon, 'ec:merchant:manage'),
  page(
    'merchant/settlement',
    'ec-admin-merchant-settlement',
    '结算与提现',
    () => import('./ec-admin-merchant-settlement/MerchantSettlement.vue'),
    'ec:merchant:manage',
  ),
  page('distribution', 'ec-admin-distribution', '分销管理', soon, 'ec:dist:manage'),
  page('logistics', 'ec-admin-logistics', '物流管理', soon, 'ec:order:verify'),
  page('member-account', 'ec-admin-member-account', '会员三账', soon, 'member:account:manage'),
  page('annual-pass', 'ec-admin-annual-pass', '年卡中心', soon, 'annual:pass:manage'),
  page('realname', 'ec-admin-realname', '实名预约', soon, 'realname:book:manage'),
  page('ticket', 'ec-admin-ticket', '票务集成', soon, 'ec:report:view'),
  page('merchant/ops', 'ec-admin-merchant-ops', '商家运营授权', soon, 'ec:merchant:grant'),
  page(
    'product/section',
    'ec-admin-product-section',
    '板块商品管理',
    () => import('./ec-admin-product-section/ProductSections.vue'),
    'ec:product:admin',
  ),
]
