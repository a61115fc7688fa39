/*
 * Describes the login page of each console and finds the entry for a key. The mapped type demands
 * one entry for each `ConsoleKey`, whose `key` equals its property name. `consoleEntry` compares
 * its argument with `CONSOLE_KEYS`, so undefined, an empty string or an unknown key gives the
 * unified entry. The functions in `admission.ts` then take the entry: `roles` decides who may sign
 * in, `home` where that leads. Moving an entry can change refusal messages: SELLER is sent to
 * `seller` only because it precedes `handheld`. Entries with empty `roles` admit everyone, but are
 * never suggested.
 */
import type { RoleCode } from '@/core/records/accounts'
import { CONSOLE_KEYS, type ConsoleKey } from '@/core/session/consoles'

/** The login page of a console. */
export interface ConsoleEntry {
  /**
   * Compared with the result of `consoleOfRoute`: after signing in, a requested page opens only if
   * both are equal. For demo accounts, 'unified' is an exception that accepts the page of any
   * console. A new key has to be added to the session's consoles as well, since the type and the
   * lookup both come from there.
   */
  key: ConsoleKey
  /** The console's short name. */
  chip: string
  /** Sent with every sign-in on this page, exactly as written here. */
  terminal: string
  /**
   * The full name, which may differ from `chip`: the entry `gate` has '核验终端' here, but a refusal
   * sends users to '手持机 / 闸机核销端'. Changing this name therefore leaves the refusal messages as they
   * are.
   */
  name: string
  /**
   * A single string, even where it enumerates several functions with ' · ' between them. Separate
   * items with icons belong in `features`.
   */
  subtitle: string
  /**
   * The name of an icon, not a component. Its type is a plain string, so the compiler accepts any
   * spelling, and the test of the menu icons covers the menus only, not the names in this
   * registry.
   */
  icon: string
  /** Darkest first. */
  gradient: [string, string, string]
  /**
   * Set independently of the gradient, so a change of one doesn't carry over to the other. It
   * equals the middle colour in `admin` (#0e7490), but not in `seller`, where the accent is
   * #2563eb and the middle colour #1d4ed8. Where `ink` is set, it differs from this colour too:
   * `agency` has the accent #0891b2 and the ink #0e7490.
   */
  accent: string
  /** The colour of text and buttons, if the middle colour of the gradient is too light for them. */
  ink?: string
  /** The path that opens after signing in. If empty, the home page of the user's role. */
  home: string
  /** The roles that may sign in here. If empty, all may. */
  roles: RoleCode[]
  /** The demo accounts on this page; all of them if not set. */
  accounts?: string[]
  /**
   * Describes the console and grants nothing: who may sign in depends on `roles` alone. Each entry
   * has four items at present, but the type doesn't enforce that number, so a layout that relies
   * on it has to be checked when items are added or removed.
   */
  features: Array<{ icon: string; t: string }>
  /**
   * The type allows no other value, so an entry without this preference omits the field instead of
   * naming another tab. It is independent of `standalone`: `h5` and `repair` set both, `checker`
   * and `handheld` only the latter.
   */
  defaultTab?: 'sms'
  /** Hides the links to other consoles. */
  standalone?: true
}

/** In the order of the list on the unified page. For a refused role, the first entry that admits it is suggested. */
export const consoleRegistry: { [Key in ConsoleKey]: ConsoleEntry & { key: Key } } = {
  unified: {
    key: 'unified',
    chip: '统一入口',
    terminal: 'pc',
    name: '智慧景区票务系统',
    subtitle: 'SaaS 云端中心 + 景区本地边缘节点 · 数据主权分离 · 离线可用',
    icon: 'Ticket',
    gradient: ['#0b3a3f', '#0d9488', '#14b8a6'],
    accent: '#0d9488',
    ink: '#0f766e',
    home: '',
    roles: [],
    features: [
      { icon: 'Ticket', t: '全渠道售票' },
      { icon: 'Postcard', t: '票面防伪' },
      { icon: 'DataLine', t: '一屏经营' },
      { icon: 'ChatDotRound', t: '舆情闭环' },
    ],
  },
  admin: {
    key: 'admin',
    chip: '景区管理后台',
    terminal: 'PC 网页',
    name: '智慧景区票务系统管理后台',
    subtitle: '票型 / 库存 / 订单 / 会员卡 / 设备 / 报表 · 一屏管整个景区',
    icon: 'Monitor',
    gradient: ['#083344', '#0e7490', '#22d3ee'],
    accent: '#0e7490',
    home: '/admin/dashboard',
    roles: ['SCENIC_ADMIN', 'FINANCE'],
    accounts: ['manager', 'finance01'],
    features: [
      { icon: 'Ticket', t: '票型与库存' },
      { icon: 'List', t: '订单与退票' },
      { icon: 'CreditCard', t: '会员卡管理' },
      { icon: 'TrendCharts', t: '报表与舆情' },
    ],
  },
  cloud: {
    key: 'cloud',
    chip: '岚峰游途',
    terminal: 'SaaS 超管',
    name: '云端票务SaaS化平台',
    subtitle: '多租户开户 · 模块订购 · 角色权限 · 结算计费 · 运营大屏',
    icon: 'Odometer',
    gradient: ['#1e1b4b', '#4338ca', '#818cf8'],
    accent: '#4f46e5',
    home: '/cloud/ops',
    roles: ['PLATFORM_ADMIN'],
    accounts: ['admin'],
    features: [
      { icon: 'OfficeBuilding', t: '租户全生命周期' },
      { icon: 'Grid', t: '模块订购' },
      { icon: 'Lock', t: '角色与权限' },
      { icon: 'Upload', t: '平台品牌' },
    ],
  },
  seller: {
    key: 'seller',
    chip: 'PC 售票端',
    terminal: '窗口一体机',
    name: 'PC 售票工作台',
    subtitle: '开单 → 实名录入 → 收款找零 → 出票打印 · 窗口一笔单最快 30 秒',
    icon: 'ShoppingCart',
    gradient: ['#0c2d6b', '#1d4ed8', '#60a5fa'],
    accent: '#2563eb',
    home: '/seller/sell',
    roles: ['SELLER'],
    accounts: ['seller01'],
    features: [
      { icon: 'ShoppingCart', t: '票型宫格开单' },
      { icon: 'Postcard', t: '实名 + 刷证' },
      { icon: 'Money', t: '收款找零' },
      { icon: 'Printer', t: '出票打印' },
    ],
  },
  gate: {
    key: 'gate',
    chip: '手持机 / 闸机核销端',
    terminal: '手持终端',
    name: '核验终端',
    subtitle: '扫码 / 会员卡 / 身份证核验 · 红黄绿结果大屏 + 语音播报',
    icon: 'Finished',
    gradient: ['#3b1d00', '#b45309', '#fbbf24'],
    accent: '#b45309',
    home: '/gate',
    roles: ['INSPECTOR'],
    accounts: ['gate01'],
    features: [
      { icon: 'Finished', t: '三模式核验' },
      { icon: 'VideoCamera', t: '大屏结果' },
      { icon: 'Bell', t: '语音播报' },
      { icon: 'Key', t: '快捷键' },
    ],
  },
  cockpit: {
    key: 'cockpit',
    chip: '领导驾驶舱',
    terminal: '大屏',
    name: '领导驾驶舱',
    subtitle: '6 KPI + 3 色趋势 + 售票核销漏斗 + 模块收入 · 实时经营总览',
    icon: 'TrendCharts',
    gradient: ['#020617', '#0f172a', '#334155'],
    accent: '#0ea5e9',
    home: '/cockpit',
    roles: ['LEADER'],
    accounts: ['leader01'],
    features: [
      { icon: 'Odometer', t: '经营 KPI' },
      { icon: 'DataLine', t: '趋势分析' },
      { icon: 'Filter', t: '转化漏斗' },
      { icon: 'PieChart', t: '模块收入' },
    ],
  },
  agency: {
    key: 'agency',
    chip: '旅行社后台',
    terminal: '合作方',
    name: '旅行社后台',
    subtitle: '团队票预约提交 · 审核进度跟踪 · 授信额度与结算对账',
    icon: 'OfficeBuilding',
    gradient: ['#083344', '#0891b2', '#67e8f9'],
    accent: '#0891b2',
    ink: '#0e7490',
    home: '/agency/team',
    roles: ['AGENCY'],
    accounts: ['agency01'],
    features: [
      { icon: 'User', t: '团队预约' },
      { icon: 'Finished', t: '审核进度' },
      { icon: 'Money', t: '授信结算' },
      { icon: 'Postcard', t: '整团核销' },
    ],
  },
  'ec-admin': {
    key: 'ec-admin',
    chip: '电商管理后台',
    terminal: 'PC 网页',
    name: '电商管理后台',
    subtitle: '商品 / 订单 / 核销 / 商家结算 / 导览预约 · 与票务系统打通',
    icon: 'Shop',
    gradient: ['#431407', '#c2410c', '#fb923c'],
    accent: '#ea580c',
    home: '/ec/admin/dashboard',
    roles: ['SCENIC_ADMIN'],
    accounts: ['manager'],
    features: [
      { icon: 'Goods', t: '商品与套餐' },
      { icon: 'Finished', t: '核销打通' },
      { icon: 'Money', t: '商家结算' },
      { icon: 'Van', t: '物流与分销' },
    ],
  },
  'ec-merchant': {
    key: 'ec-merchant',
    chip: '商家工作台',
    terminal: '入驻商家',
    name: '商家工作台',
    subtitle: '本店经营概览 · 商品上下架 · 订单处理 · 结算提现',
    icon: 'Van',
    gradient: ['#3f1d0b', '#9a3412', '#fdba74'],
    accent: '#9a3412',
    home: '/ec/merchant/dashboard',
    roles: ['MERCHANT'],
    accounts: ['merchant01'],
    features: [
      { icon: 'DataBoard', t: '经营概览' },
      { icon: 'Goods', t: '商品管理' },
      { icon: 'List', t: '订单管理' },
      { icon: 'Money', t: '结算提现' },
    ],
  },
  h5: {
    key: 'h5',
    chip: '游客端电商App平台入口',
    terminal: '手机 / App',
    name: '游客端电商App平台',
    subtitle: '逛商城 · 订门票 · 我的订单 · 会员卡',
    icon: 'Iphone',
    gradient: ['#064e3b', '#0d9488', '#5eead4'],
    accent: '#0d9488',
    ink: '#0f766e',
    home: '/ec/h5/home',
    roles: [],
    accounts: [],
    features: [
      { icon: 'Goods', t: '逛商城' },
      { icon: 'Ticket', t: '门票预约' },
      { icon: 'Iphone', t: '手机验证码' },
      { icon: 'CreditCard', t: '会员卡' },
    ],
    defaultTab: 'sms',
    standalone: true,
  },
  checker: {
    key: 'checker',
    chip: '检票端',
    terminal: '安卓 App',
    name: '澜舟检票',
    subtitle: '扫码 / 刷证核销 · 按票型语音播报 · 设备状态与故障上报',
    icon: 'Finished',
    gradient: ['#312e81', '#4f46e5', '#a5b4fc'],
    accent: '#4f46e5',
    home: '/checker',
    roles: ['INSPECTOR'],
    accounts: ['gate01'],
    features: [
      { icon: 'Finished', t: '扫码核销' },
      { icon: 'Bell', t: '按票型播报' },
      { icon: 'Monitor', t: '状态上报' },
      { icon: 'Upload', t: '远程升级' },
    ],
    standalone: true,
  },
  handheld: {
    key: 'handheld',
    chip: '手持机',
    terminal: '安卓 App',
    name: '澜舟手持机',
    subtitle: '售检一体 · 按权限售票或检票 · 断网可售检票，联网自动补传',
    icon: 'Mobile',
    gradient: ['#0f766e', '#0d9488', '#99f6e4'],
    accent: '#0d9488',
    ink: '#0f766e',
    home: '/handheld',
    roles: ['SELLER', 'INSPECTOR'],
    accounts: ['seller01', 'gate01'],
    features: [
      { icon: 'Sell', t: '现场售票' },
      { icon: 'Finished', t: '检票核验' },
      { icon: 'Coin', t: '离线票库' },
      { icon: 'Upload', t: '恢复补传' },
    ],
    standalone: true,
  },
  repair: {
    key: 'repair',
    chip: '检修端',
    terminal: 'h5',
    name: '设备检修端',
    subtitle: '故障工单签收 · 到场与进度汇报 · 完工提交复核',
    icon: 'Tools',
    gradient: ['#3f2d0b', '#a16207', '#fcd34d'],
    accent: '#a16207',
    home: '/repair',
    roles: ['MAINTAINER'],
    accounts: ['repair01'],
    features: [
      { icon: 'Bell', t: '故障通知' },
      { icon: 'Select', t: '确认收到' },
      { icon: 'EditPen', t: '进度汇报' },
      { icon: 'CircleCheck', t: '提交复核' },
    ],
    defaultTab: 'sms',
    standalone: true,
  },
}

/** The entry of a console. Those without a login page of their own, such as the kiosk, get the unified entry. */
export const consoleEntry = (key?: string): ConsoleEntry =>
  consoleRegistry[CONSOLE_KEYS.find((existing) => existing === key) ?? 'unified']
