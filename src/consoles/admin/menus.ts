/*
 * Defines the side menus of three consoles as plain data: administrators, travel agencies and the
 * operations centre. An entry either leads to a `path`, or groups `children` one level deep and
 * then has no path or permission of its own. The first two menus are written out by hand, while
 * the third is derived from the list of operations modules.
 */
import { opsModulePath, opsModules } from '@/core/operations/opsModules'
import type { MenuEntry } from '../shared/menu'

/**
 * The order here is the order on screen. `perm` is the permission that an entry needs, and the two
 * entries without it, "功能模块" and "账号与权限", are shown to a finance account as well. "电商中心" leads out
 * of the /admin paths to the shop's own console.
 */
export const ADMIN_MENU: MenuEntry[] = [
  { title: '首页看板', path: '/admin/dashboard', icon: 'DataBoard', perm: 'menu:dashboard' },
  { title: '景区管理', path: '/admin/scenic/profile', icon: 'LocationInformation', perm: 'menu:scenic' },
  { title: '用户管理', path: '/admin/users', icon: 'UserFilled', perm: 'menu:system:user' },
  {
    title: '售票管理',
    icon: 'Ticket',
    children: [
      { title: '票型设置', path: '/admin/ticket/type', icon: 'Files', perm: 'menu:ticket:type' },
      { title: '库存配额', path: '/admin/ticket/stock', icon: 'Calendar', perm: 'menu:ticket:stock' },
      { title: '售票模式', path: '/admin/ticket/mode', icon: 'Switch', perm: 'menu:ticket:mode' },
      { title: '排班管理', path: '/admin/ticket/schedule', icon: 'Calendar', perm: 'menu:ticket:schedule' },
      { title: '班次交班', path: '/admin/ticket/shift', icon: 'Clock', perm: 'menu:ticket:shift' },
    ],
  },
  { title: '设备管理', path: '/admin/device', icon: 'Monitor', perm: 'menu:device' },
  { title: '报表管理', path: '/admin/report', icon: 'TrendCharts', perm: 'menu:report' },
  {
    title: '订单中心',
    icon: 'List',
    children: [
      { title: '订单查询', path: '/admin/order/list', icon: 'Search', perm: 'menu:order:list' },
      { title: '退票管理', path: '/admin/order/refund', icon: 'RefreshLeft', perm: 'menu:order:refund' },
    ],
  },
  { title: '旅行社管理', path: '/admin/agency', icon: 'OfficeBuilding', perm: 'menu:agency' },
  { title: '团队票审核', path: '/admin/team-review', icon: 'UserFilled', perm: 'menu:team:review' },
  { title: 'OTA 配置', path: '/admin/ota', icon: 'Connection', perm: 'menu:ota' },
  { title: '舆情研判', path: '/admin/sentiment', icon: 'ChatDotRound', perm: 'menu:sentiment' },
  {
    title: '会员卡管理',
    icon: 'CreditCard',
    children: [{ title: '卡档案', path: '/admin/card/list', icon: 'CreditCard', perm: 'menu:card:list' }],
  },
  { title: '设备监控', path: '/admin/device-monitor', icon: 'Odometer', perm: 'menu:device:monitor' },
  {
    title: '检修工单',
    icon: 'Tools',
    children: [
      { title: '工单处理', path: '/admin/repair-order', icon: 'Tools', perm: 'menu:repair:order' },
      { title: '检修人员与报表', path: '/admin/repair-staff', icon: 'UserFilled', perm: 'menu:repair:staff' },
    ],
  },
  { title: '界面外观', path: '/admin/ui/theme', icon: 'PictureFilled', perm: 'menu:system:ui' },
  { title: '电商中心', path: '/ec/admin/dashboard', icon: 'Shop', perm: 'ec:menu' },
  { title: '功能模块', path: '/admin/modules', icon: 'Grid' },
  { title: '手持机离线', path: '/admin/device-offline', icon: 'Mobile', perm: 'menu:device:offline' },
  { title: '账号与权限', path: '/admin/profile', icon: 'User' },
]

/**
 * The account page is the same one that administrators use, under /admin. An agency that opens it
 * still sees this menu.
 */
export const AGENCY_MENU: MenuEntry[] = [
  { title: '团队票预约', path: '/agency/team', icon: 'User', perm: 'menu:team:book' },
  { title: '账号与权限', path: '/admin/profile', icon: 'User' },
]

/**
 * A module added to `opsModules` gets its entry here without further changes. All entries share
 * one permission, so the modules can't be permitted one by one.
 */
export const CLOUD_MENU: MenuEntry[] = opsModules.map(({ key, title, icon }) => ({
  title,
  icon,
  path: opsModulePath(key),
  perm: 'menu:cloud:ops',
}))
