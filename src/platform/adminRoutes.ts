import { page } from '@/core/routes'

export const routes = [
  page(
    'ui/theme',
    'admin-ui-theme',
    '界面外观',
    () => import('./admin-ui-theme/UiTheme.vue'),
    'menu:system:ui',
  ),
  page('modules', 'admin-modules', '功能模块', () => import('./admin-modules/Modules.vue')),
  page('profile', 'admin-profile', '账号与权限', () => import('./admin-profile/Profile.vue')),
  page('users', 'admin-users', '用户管理', () => import('./admin-users/Users.vue'), 'menu:system:user'),
]
