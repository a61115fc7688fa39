/*
 * Builds the visitor page list. Each entry gives `page` a name, a title and a dynamic import, so a
 * page's code loads on demand; only the home loader goes through `frameFirst`.
 */
import { pagesOf } from '@/core/routes'
import { frameFirst } from './frameFirst'

const page = pagesOf('ec-h5')

export const visitorRoutes = [
  page(
    'home',
    '商城首页',
    frameFirst(() => import('./ec-h5-home/Home.vue')),
  ),
  page('mine', '我的', () => import('./ec-h5-mine/Mine.vue')),
  page('favorites', '我的收藏', () => import('./ec-h5-favorites/Favorites.vue')),
  page('footprint', '浏览足迹', () => import('./ec-h5-footprint/Footprint.vue')),
  page('more-modules', '全部服务', () => import('./ec-h5-more-modules/MoreModules.vue')),
  page('settings', '我的设置', () => import('./ec-h5-settings/Settings.vue')),
]
