/*
 * Lists the general admin pages, loaded on demand through dynamic imports. Modules and profile
 * pass no code as fourth argument, unlike the others.
 */
import { pagesOf } from '@/core/routes'

const page = pagesOf('admin')

export const routes = [
  page('ui/theme', '界面外观', () => import('./admin-ui-theme/UiTheme.vue'), 'menu:system:ui'),
  page('modules', '功能模块', () => import('./admin-modules/Modules.vue')),
  page('profile', '账号与权限', () => import('./admin-profile/Profile.vue')),
  page('users', '用户管理', () => import('./admin-users/Users.vue'), 'menu:system:user'),
]
