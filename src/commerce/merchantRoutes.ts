/*
 * Lists the pages of the merchant's back office for the router. Unlike the administration's
 * entries, these carry no code, and each component is imported only when its function is called.
 */
import { pagesOf } from '@/core/routes'

const page = pagesOf('ec-merchant')

export const routes = [
  page('dashboard', '经营概览', () => import('./ec-merchant-dashboard/Dashboard.vue')),
  page('product', '商品管理', () => import('./ec-merchant-product/MerchantProducts.vue')),
  page('order', '订单管理', () => import('./ec-merchant-order/Orders.vue')),
  page('settlement', '结算提现', () => import('./ec-merchant-settlement/Settlement.vue')),
  page('setting', '店铺设置', () => import('./ec-merchant-setting/ShopSetting.vue')),
  page('ops', '运营后台', () => import('./ec-merchant-ops/MerchantOps.vue')),
]
