/*
 * Lists the shop's screens for visitors, with path, title and component. Each component is behind
 * an `import()`, so its code is loaded only when the screen is needed.
 */
import { pagesOf } from '@/core/routes'

const page = pagesOf('ec-h5')

/**
 * The detail page of an order sets `name` after the spread, so that it replaces any name from
 * `page`.
 */
export const visitorRoutes = [
  page('category', '商品分类', () => import('./ec-h5-category/Category.vue')),
  page('product/:id', '商品详情', () => import('./ec-h5-product/ProductDetail.vue')),
  page('cart', '购物车', () => import('./ec-h5-cart/Cart.vue')),
  page('orders', '我的订单', () => import('./ec-h5-orders/Orders.vue')),
  {
    ...page('order/:orderNo', '订单详情', () => import('./ec-h5-order-detail/OrderDetail.vue')),
    name: 'ec-h5-order-detail',
  },
  page('coupons', '我的优惠券', () => import('./ec-h5-coupons/CouponMine.vue')),
  page('address', '收货地址', () => import('./ec-h5-address/Address.vue')),
  page('product-list', '商品列表', () => import('./ec-h5-product-list/ProductList.vue')),
  page('pay/:orderNo', '收银台', () => import('./ec-h5-pay/Pay.vue')),
  page('verify/:orderNo', '核销码', () => import('./ec-h5-verify/Verify.vue')),
]
