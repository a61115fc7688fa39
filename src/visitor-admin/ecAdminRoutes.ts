import { page, soon } from '@/core/routes'

export const routes = [
  page(
    'guide/poi',
    'ec-admin-guide-poi',
    '导览点位',
    () => import('./ec-admin-guide-poi/GuidePoi.vue'),
    'ec:guide:manage',
  ),
  page('guide/route', 'ec-admin-guide-route', '游览路线', soon, 'ec:guide:manage'),
  page('tour-guide', 'ec-admin-tour-guide', '导游预约', soon, 'ec:tourguide:manage'),
  page('hanfu', 'ec-admin-hanfu', '汉服租赁', soon, 'ec:hanfu:manage'),
  page('facility', 'ec-admin-facility', '周边服务', soon, 'ec:facility:manage'),
  page(
    'appointment/project',
    'ec-admin-appointment-project',
    '预约项目',
    () => import('./ec-admin-appointment-project/AppointmentProjects.vue'),
    'ec:appointment:manage',
  ),
  page(
    'appointment/record',
    'ec-admin-appointment-record',
    '预约记录',
    () => import('./ec-admin-appointment-record/AppointmentRecords.vue'),
    'ec:appointment:manage',
  ),
  page(
    'appointment/blacklist',
    'ec-admin-appointment-blacklist',
    '黑名单',
    () => import('./ec-admin-appointment-blacklist/AppointmentBlacklist.vue'),
    'ec:appointment:manage',
  ),
  page('suggestion', 'ec-admin-suggestion', '投诉建议', soon, 'ec:suggestion:manage'),
  page('theme', 'ec-admin-theme', '界面主题', soon, 'ec:theme:manage'),
  page('module', 'ec-admin-module', '首页模块配置', soon, 'ec:module:manage'),
  page('buddy', 'ec-admin-buddy', '周边搭子', soon, 'ec:buddy:manage'),
  page('welcome', 'ec-admin-welcome', '滚动欢迎语', soon, 'ec:welcome:manage'),
  page('skin', 'ec-admin-skin', '皮肤管理', soon, 'ec:skin:manage'),
  page('drive', 'ec-admin-drive', '自驾游管理', soon, 'ec:drive:manage'),
  page('platform', 'ec-admin-platform', '平台运营信息', soon, 'ec:platform:info:manage'),
]
