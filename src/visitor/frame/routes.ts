import { page, soon } from '@/core/ui/page'
import { frameFirst } from './frameFirst'

export const visitorRoutes = [
  page(
    'home',
    'ec-h5-home',
    '商城首页',
    frameFirst(() => import('./ec-h5-home/Home.vue')),
  ),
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
  page('mine', 'ec-h5-mine', '我的', soon),
  page('coupons', 'ec-h5-coupons', '我的优惠券', () => import('./ec-h5-coupons/CouponMine.vue')),
  page('favorites', 'ec-h5-favorites', '我的收藏', soon),
  page('address', 'ec-h5-address', '收货地址', () => import('./ec-h5-address/Address.vue')),
  page('footprint', 'ec-h5-footprint', '浏览足迹', soon),
  page(
    'product-list',
    'ec-h5-product-list',
    '商品列表',
    () => import('./ec-h5-product-list/ProductList.vue'),
  ),
  page('pay/:orderNo', 'ec-h5-pay', '收银台', () => import('./ec-h5-pay/Pay.vue')),
  page('verify/:orderNo', 'ec-h5-verify', '核销码', () => import('./ec-h5-verify/Verify.vue')),
  page(
    'more-modules',
    'ec-h5-more-modules',
    '全部服务',
    () => import('./ec-h5-more-modules/MoreModules.vue'),
  ),
  page('settings', 'ec-h5-settings', '我的设置', soon),
]
