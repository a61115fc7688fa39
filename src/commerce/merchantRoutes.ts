import { page } from '@/core/routes'

export const routes = [
  page(
    'dashboard',
    'ec-merchant-dashboard',
    '经营概览',
    () => import('./ec-merchant-dashboard/Dashboard.vue'),
  ),
  page(
    'product',
    'ec-merchant-product',
    '商品管理',
    () => import('./ec-merchant-product/MerchantProducts.vue'),
  ),
  page('order', 'ec-merchant-order', '订单管理', () => import('./ec-merchant-order/Orders.vue')),
  page(
    'settlement',
    'ec-merchant-settlement',
    '结算提现',
    () => import('./ec-merchant-settlement/Settlement.vue'),
  ),
  page('setting', 'ec-merchant-setting', '店铺设置', () => import('./ec-merchant-setting/ShopSetting.vue')),
  page('ops', 'ec-merchant-ops', '运营后台', () => import('./ec-merchant-ops/MerchantOps.vue')),
]
