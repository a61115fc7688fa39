import { page } from '@/core/routes'

export const visitorRoutes = [
  page('category', 'ec-h5-category', '商品分类', () => import('./ec-h5-category/Category.vue')),
  page('product/:id', 'ec-h5-product', '商品详情', () => import('./ec-h5-product/ProductDetail.vue')),
  page('cart', 'ec-h5-cart', '购物车', () => import('./ec-h5-cart/Cart.vue')),
  page('orders', 'ec-h5-orders', '我的订单', () => import('./ec-h5-orders/Orders.vue')),
  page(
    'order/:orderNo',
    'ec-h5-order-detail',
    '订单详情',
    () => import('./ec-h5-order-detail/OrderDetail.vue'),
  ),
  page('coupons', 'ec-h5-coupons', '我的优惠券', () => import('./ec-h5-coupons/CouponMine.vue')),
  page('address', 'ec-h5-address', '收货地址', () => import('./ec-h5-address/Address.vue')),
  page(
    'product-list',
    'ec-h5-product-list',
    '商品列表',
    () => import('./ec-h5-product-list/ProductList.vue'),
  ),
  page('pay/:orderNo', 'ec-h5-pay', '收银台', () => import('./ec-h5-pay/Pay.vue')),
  page('verify/:orderNo', 'ec-h5-verify', '核销码', () => import('./ec-h5-verify/Verify.vue')),
]
