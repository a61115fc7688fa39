/*
 * Defines the side menu of the shop's administration console as plain data. An entry either leads
 * to a page under /ec/admin/ and names the permission for it, or is a group that has only a title,
 * an icon and its `children`. Groups are one level deep and have no permission of their own, so
 * access is decided at the pages inside them. The order of the entries is the order of the menu.
 */
import type { MenuEntry } from '../shared/menu'

/**
 * Pages can share a permission, so granting one may open several entries: "ec:order:verify" covers
 * the order search, the verification and the logistics, while refunds need "ec:order:refund". In
 * the same way, "ec:report:view" covers both the dashboard and the ticket integration at the end.
 * Within a group, the more sensitive page can have its own permission, as "ec:product:admin" for
 * the sections and "ec:merchant:grant" for the merchants' authorisation. The strings don't all
 * start with "ec:", as "member:account:manage" and "menu:ec:ai:nearby" show, so code must compare
 * them whole and not by prefix.
 */
export const EC_ADMIN_MENU: MenuEntry[] = [
  { title: '数据看板', path: '/ec/admin/dashboard', icon: 'DataBoard', perm: 'ec:report:view' },
  {
    title: '商品管理',
    icon: 'Goods',
    children: [
      { title: '商品列表', path: '/ec/admin/product/list', icon: 'Files', perm: 'ec:product:manage' },
      { title: '商品分类', path: '/ec/admin/product/category', icon: 'Menu', perm: 'ec:product:manage' },
      { title: '板块商品管理', path: '/ec/admin/product/section', icon: 'Picture', perm: 'ec:product:admin' },
    ],
  },
  {
    title: '订单中心',
    icon: 'List',
    children: [
      { title: '订单查询', path: '/ec/admin/order/list', icon: 'Search', perm: 'ec:order:verify' },
      { title: '核销管理', path: '/ec/admin/order/verify', icon: 'Finished', perm: 'ec:order:verify' },
      { title: '退订审核', path: '/ec/admin/order/refund', icon: 'RefreshLeft', perm: 'ec:order:refund' },
      { title: '物流管理', path: '/ec/admin/logistics', icon: 'Van', perm: 'ec:order:verify' },
    ],
  },
  {
    title: '会员与卡券',
    icon: 'CreditCard',
    children: [
      { title: '会员三账', path: '/ec/admin/member-account', icon: 'Wallet', perm: 'member:account:manage' },
      { title: '年卡中心', path: '/ec/admin/annual-pass', icon: 'Calendar', perm: 'annual:pass:manage' },
      { title: '实名预约', path: '/ec/admin/realname', icon: 'Postcard', perm: 'realname:book:manage' },
    ],
  },
  {
    title: '商家管理',
    icon: 'Shop',
    children: [
      {
        title: '商家列表',
        path: '/ec/admin/merchant/list',
        icon: 'OfficeBuilding',
        perm: 'ec:merchant:manage',
      },
      {
        title: '结算与提现',
        path: '/ec/admin/merchant/settlement',
        icon: 'Money',
        perm: 'ec:merchant:manage',
      },
      { title: '商家运营授权', path: '/ec/admin/merchant/ops', icon: 'Key', perm: 'ec:merchant:grant' },
    ],
  },
  { title: '分销管理', path: '/ec/admin/distribution', icon: 'Connection', perm: 'ec:dist:manage' },
  {
    title: '景区服务',
    icon: 'MapLocation',
    children: [
      { title: '导览点位', path: '/ec/admin/guide/poi', icon: 'Location', perm: 'ec:guide:manage' },
      { title: '游览路线', path: '/ec/admin/guide/route', icon: 'Share', perm: 'ec:guide:manage' },
      { title: '周边服务', path: '/ec/admin/facility', icon: 'Coffee', perm: 'ec:facility:manage' },
      { title: '导游预约', path: '/ec/admin/tour-guide', icon: 'User', perm: 'ec:tourguide:manage' },
      { title: '汉服租赁', path: '/ec/admin/hanfu', icon: 'Avatar', perm: 'ec:hanfu:manage' },
    ],
  },
  {
    title: '项目预约',
    icon: 'Calendar',
    children: [
      {
        title: '预约项目',
        path: '/ec/admin/appointment/project',
        icon: 'Collection',
        perm: 'ec:appointment:manage',
      },
      {
        title: '预约记录',
        path: '/ec/admin/appointment/record',
        icon: 'Tickets',
        perm: 'ec:appointment:manage',
      },
      {
        title: '黑名单',
        path: '/ec/admin/appointment/blacklist',
        icon: 'CircleClose',
        perm: 'ec:appointment:manage',
      },
    ],
  },
  {
    title: '自驾与搭子',
    icon: 'Van',
    children: [
      { title: '自驾游管理', path: '/ec/admin/drive', icon: 'Compass', perm: 'ec:drive:manage' },
      { title: '周边搭子', path: '/ec/admin/buddy', icon: 'UserFilled', perm: 'ec:buddy:manage' },
    ],
  },
  {
    title: '运营配置',
    icon: 'Operation',
    children: [
      { title: '首页模块配置', path: '/ec/admin/module', icon: 'Grid', perm: 'ec:module:manage' },
      { title: '界面主题', path: '/ec/admin/theme', icon: 'Brush', perm: 'ec:theme:manage' },
      { title: '皮肤管理', path: '/ec/admin/skin', icon: 'MagicStick', perm: 'ec:skin:manage' },
      { title: '滚动欢迎语', path: '/ec/admin/welcome', icon: 'Bell', perm: 'ec:welcome:manage' },
      { title: '舒适度模型', path: '/ec/admin/comfort', icon: 'TrendCharts', perm: 'ec:comfort:manage' },
    ],
  },
  {
    title: '内容与智能',
    icon: 'ChatDotRound',
    children: [
      { title: 'AI 小助手', path: '/ec/admin/ai', icon: 'ChatDotRound', perm: 'ec:ai:manage' },
      { title: 'AI 周边商家库', path: '/ec/admin/ai-nearby', icon: 'Aim', perm: 'menu:ec:ai:nearby' },
      {
        title: '平台运营信息',
        path: '/ec/admin/platform',
        icon: 'Document',
        perm: 'ec:platform:info:manage',
      },
      {
        title: '投诉建议',
        path: '/ec/admin/suggestion',
        icon: 'ChatLineSquare',
        perm: 'ec:suggestion:manage',
      },
    ],
  },
  { title: '票务集成', path: '/ec/admin/ticket', icon: 'Link', perm: 'ec:report:view' },
]
