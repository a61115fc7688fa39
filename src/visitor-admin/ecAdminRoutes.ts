/*
 * Lists the management pages of the ec-admin group as routes, all built by one helper. Each entry
 * gives a path, a title, a function that imports the component, and a code ending in manage. The
 * import runs when that function is called, so loading this list doesn't load the pages.
 */
import { pagesOf } from '@/core/routes'

/**
 * Binds the group once, so the paths below are relative: the tests open theme as /ec/admin/theme.
 */
const page = pagesOf('ec-admin')

/**
 * Codes may be shared: both guide pages use ec:guide:manage and the three appointment pages use
 * ec:appointment:manage. The other pages have a code of their own, so changing a shared one
 * affects several entries.
 */
export const routes = [
  page('guide/poi', '导览点位', () => import('./ec-admin-guide-poi/GuidePoi.vue'), 'ec:guide:manage'),
  page('guide/route', '游览路线', () => import('./ec-admin-guide-route/GuideRoutes.vue'), 'ec:guide:manage'),
  page('tour-guide', '导游预约', () => import('./ec-admin-tour-guide/TourGuides.vue'), 'ec:tourguide:manage'),
  page('hanfu', '汉服租赁', () => import('./ec-admin-hanfu/HanfuStyles.vue'), 'ec:hanfu:manage'),
  page('facility', '周边服务', () => import('./ec-admin-facility/Facilities.vue'), 'ec:facility:manage'),
  page(
    'appointment/project',
    '预约项目',
    () => import('./ec-admin-appointment-project/AppointmentProjects.vue'),
    'ec:appointment:manage',
  ),
  page(
    'appointment/record',
    '预约记录',
    () => import('./ec-admin-appointment-record/AppointmentRecords.vue'),
    'ec:appointment:manage',
  ),
  page(
    'appointment/blacklist',
    '黑名单',
    () => import('./ec-admin-appointment-blacklist/AppointmentBlacklist.vue'),
    'ec:appointment:manage',
  ),
  page(
    'suggestion',
    '投诉建议',
    () => import('./ec-admin-suggestion/Suggestions.vue'),
    'ec:suggestion:manage',
  ),
  page('theme', '界面主题', () => import('./ec-admin-theme/Themes.vue'), 'ec:theme:manage'),
  page('module', '首页模块配置', () => import('./ec-admin-module/Modules.vue'), 'ec:module:manage'),
  page('buddy', '周边搭子', () => import('./ec-admin-buddy/Buddies.vue'), 'ec:buddy:manage'),
  page('welcome', '滚动欢迎语', () => import('./ec-admin-welcome/WelcomeTexts.vue'), 'ec:welcome:manage'),
  page('skin', '皮肤管理', () => import('./ec-admin-skin/Skins.vue'), 'ec:skin:manage'),
  page('drive', '自驾游管理', () => import('./ec-admin-drive/Drive.vue'), 'ec:drive:manage'),
  page(
    'platform',
    '平台运营信息',
    () => import('./ec-admin-platform/PlatformInfo.vue'),
    'ec:platform:info:manage',
  ),
]
