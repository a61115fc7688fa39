import { page } from '@/core/routes'
import { frameFirst } from './frameFirst'

export const visitorRoutes = [
  page(
    'home',
    'ec-h5-home',
    '商城首页',
    frameFirst(() => import('./ec-h5-home/Home.vue')),
  ),
  page('mine', 'ec-h5-mine', '我的', () => import('./ec-h5-mine/Mine.vue')),
  page('favorites', 'ec-h5-favorites', '我的收藏', () => import('./ec-h5-favorites/Favorites.vue')),
  page('footprint', 'ec-h5-footprint', '浏览足迹', () => import('./ec-h5-footprint/Footprint.vue')),
  page(
    'more-modules',
    'ec-h5-more-modules',
    '全部服务',
    () => import('./ec-h5-more-modules/MoreModules.vue'),
  ),
  page('settings', 'ec-h5-settings', '我的设置', () => import('./ec-h5-settings/Settings.vue')),
]
