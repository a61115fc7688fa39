/*
 * Defines the demo accounts from a table of lines and derives their ids and phone numbers from the
 * order of the lines. The first line gets id 1 and the base number, the second id 2 and the next
 * number, so inserting or moving a line changes the accounts below it. Tests use some of these ids
 * and numbers directly, and `roles` takes its remarks from the card texts.
 */
import type { RoleCode } from '../../src/core/records/accounts'
import type { DemoAccount } from '../../src/core/settings'

/**
 * The fields are read by position, so their order must match the destructuring in `people`. `role`
 * is only the label on the card; `roleCode` decides what the account may do.
 */
type Line = [
  username: string,
  realName: string,
  roleCode: RoleCode | 'VISITOR',
  role: string,
  tagType: DemoAccount['tagType'],
  to: string,
  desc: string,
]

/* prettier-ignore */
const LINES: Line[] = [
  ['admin', '陆望川', 'PLATFORM_ADMIN', '平台运营', 'danger', '/cloud/ops', '云端运营中心 · 租户 / 模块 / 计费 / 运维大屏'],
  ['manager', '沈知远', 'SCENIC_ADMIN', '景区管理员', 'primary', '/admin/dashboard', '景区管理后台全功能 · 票型 / 库存 / 订单 / 报表'],
  ['seller01', '周小满', 'SELLER', '售票员', 'success', '/seller/sell', 'PC 售票工作台 · 开单收款出票 / 交班'],
  ['gate01', '韩立秋', 'INSPECTOR', '检票员', 'warning', '/gate', '手持机 / 闸机核销 · 扫码验票语音播报'],
  ['leader01', '顾长风', 'LEADER', '班长', 'info', '/cockpit', '领导驾驶舱 · 经营总览与趋势'],
  ['finance01', '苏明细', 'FINANCE', '财务', 'info', '/admin/report', '报表与结算 · 导出对账'],
  ['merchant01', '唐阿婆', 'MERCHANT', '商家', 'warning', '/ec/merchant/dashboard', '商家工作台 · 商品 / 订单 / 结算'],
  ['agency01', '乔同行', 'AGENCY', '旅行社', 'success', '/agency/team', '旅行社后台 · 团队票预约与授信结算'],
  ['tourist01', '叶初晴', 'VISITOR', '游客', 'info', '/ec/h5/home', '游客端电商App平台 · 商城 / 门票 / 会员卡'],
  ['repair01', '石敢当', 'MAINTAINER', '检修员', 'warning', '/repair', '设备检修端 · 我的工单 / 确认收到 / 汇报进度'],
  ['kiosk01', '自助机', 'KIOSK', '自助售取票机', 'primary', '/kiosk', '大厅自助机 · 游客自己购票与取票'],
]

/** The demo accounts: ten people and a kiosk. The same people appear in the rota and the repair staff. */
export const people = LINES.map(([username, realName, roleCode, role, tagType, to, desc], index) => ({
  userId: index + 1,
  username,
  realName,
  roleCode,
  phone: roleCode === 'KIOSK' ? '' : String(13900010001 + index),
  /** The account's card on the login page. */
  card: { username, role, tagType, to, desc },
}))
