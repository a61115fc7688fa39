/*
 * All permissions, as the tree in which a role's permissions are chosen. Routes, menus and buttons can only use
 * these codes. The client imports nothing but the type, so the tree isn't in its build.
 */
import type { PermissionNode } from './roles'

/**
 * `Code` is the union of the codes in the node and its whole subtree, because `children` reuses
 * the same parameter. A parent's type therefore still knows the codes of entries several levels
 * below it, which `Permission` relies on.
 */
export interface PermissionPoint<Code extends string = string> extends Pick<PermissionNode, 'name' | 'type'> {
  /**
   * Not unique in the tree: a page with buttons has the same code as its "查看" entry, so a lookup
   * or a list key needs `type` as well. The static type is wider than the value: for the page
   * "menu:ota" it also admits "ota:manage", the code of its button.
   */
  code: Code
  /** The next level of the tree. */
  children: PermissionPoint<Code>[]
}

/**
 * A leaf of the tree. `Code extends string` lets TypeScript infer the literal, so
 * `button('card:issue', …)` is a `PermissionPoint<'card:issue'>`. With a plain `string` parameter,
 * the literal would be lost here and in each parent above.
 */
const button = <Code extends string>(code: Code, name: string): PermissionPoint<Code> => ({
  type: 'button',
  code,
  name,
  children: [],
})

/** A page with buttons also has the entry "查看". Without it, a role could not have the page alone. */
const page = <Code extends string, Buttons extends string = never>(
  code: Code,
  name: string,
  ...buttons: PermissionPoint<Buttons>[]
): PermissionPoint<Code | Buttons> => ({
  type: 'menu',
  code,
  name,
  children: buttons.length ? [{ type: 'data', code, name: '查看', children: [] }, ...buttons] : [],
})

/** A group of pages, with the buttons that several pages or a terminal have in common. */
const section = <Code extends string, Pages extends string>(
  code: Code,
  name: string,
  ...pages: PermissionPoint<Pages>[]
): PermissionPoint<Code | Pages> => ({ type: 'menu', code, name, children: pages })

/**
 * Has no type annotation on purpose of inference: as `PermissionPoint[]`, `Code` would fall back
 * to `string`, and `Permission` would accept any text. The place in the tree, not the prefix of a
 * code, decides the group, as "member:account:manage" under "menu:ec" shows. For example,
 * "menu:dashboard" gets two children, "查看" with its own code and the button "scenic:info:edit",
 * while "menu:scenic" has no buttons and so no children. Nothing here reports a code that is
 * entered twice.
 */
export const PERMISSIONS = [
  page('menu:dashboard', '首页看板', button('scenic:info:edit', '编辑景区资料')),
  page('menu:scenic', '景区管理'),
  page('menu:system:user', '用户管理'),
  section(
    'menu:ticket',
    '售票管理',
    page(
      'menu:ticket:type',
      '票型设置',
      button('ticket:type:edit', '编辑票型'),
      button('ticket:channel:auth', '渠道授权'),
    ),
    page('menu:ticket:stock', '库存配额', button('stock:quota:edit', '调整配额')),
    page('menu:ticket:mode', '售票模式', button('ticket:mode:edit', '设置售票模式')),
    page('menu:ticket:schedule', '排班管理'),
    page('menu:ticket:shift', '班次交班'),
  ),
  section(
    'menu:order',
    '订单与退换票',
    page('menu:order:list', '订单查询'),
    page('menu:order:refund', '退票管理'),
    button('order:refund:full', '全额退票'),
    button('order:refund:custom', '自定义金额退票与授权'),
    button('order:exchange', '换票'),
  ),
  section(
    'menu:card',
    '会员卡管理',
    page('menu:card:list', '卡档案'),
    button('card:issue', '发卡与补卡'),
    button('card:activate', '激活'),
    button('card:freeze', '冻结与解冻'),
    button('card:refund', '退卡'),
  ),
  page('menu:report', '报表管理', button('report:export', '导出报表'), button('report:analysis', '经营分析')),
  page('menu:agency', '旅行社管理', button('agency:manage', '维护旅行社')),
  page('menu:team:review', '团队票审核', button('team:review', '审核团队票')),
  page('menu:ota', 'OTA 配置', button('ota:manage', '维护渠道')),
  page('menu:sentiment', '舆情研判'),
  section(
    'menu:equipment',
    '设备',
    page('menu:device', '设备管理'),
    page('menu:device:monitor', '设备监控'),
    page('menu:device:offline', '手持机离线'),
    button('device:activate', '激活设备'),
    button('device:cmd', '下发指令'),
  ),
  section(
    'menu:repair',
    '检修工单',
    page('menu:repair:order', '工单处理', button('repair:order:urge', '催单')),
    page('menu:repair:staff', '检修人员与报表', button('repair:staff:edit', '维护检修人员')),
  ),
  page('menu:system:ui', '界面外观', button('ui:bg:manage', '更换背景图')),
  page('menu:team:book', '旅行社后台 · 团队票预约'),
  section(
    'menu:ec',
    '电商管理后台',
    button('ec:menu', '管理后台里的「电商中心」入口'),
    page('ec:report:view', '数据看板与票务集成'),
    page('ec:product:manage', '商品与分类'),
    page('ec:product:admin', '板块商品管理'),
    page('ec:order:verify', '订单、核销与物流'),
    page('ec:order:refund', '退订审核'),
    page('member:account:manage', '会员三账'),
    page('annual:pass:manage', '年卡中心'),
    page('realname:book:manage', '实名预约'),
    page('ec:merchant:manage', '商家与结算'),
    page('ec:merchant:grant', '商家运营授权'),
    page('ec:dist:manage', '分销管理'),
    page('ec:guide:manage', '导览点位与路线'),
    page('ec:facility:manage', '周边服务'),
    page('ec:tourguide:manage', '导游预约'),
    page('ec:hanfu:manage', '汉服租赁'),
    page('ec:appointment:manage', '预约项目、记录与黑名单'),
    page('ec:drive:manage', '自驾游管理'),
    page('ec:buddy:manage', '周边搭子'),
    page('ec:module:manage', '首页模块配置'),
    page('ec:theme:manage', '界面主题'),
    page('ec:skin:manage', '皮肤管理'),
    page('ec:welcome:manage', '滚动欢迎语'),
    page('ec:comfort:manage', '舒适度模型'),
    page('ec:trip:manage', '行程规划'),
    page('ec:ai:manage', 'AI 小助手'),
    page('menu:ec:ai:nearby', 'AI 周边商家库'),
    page('ec:platform:info:manage', '平台运营信息'),
    page('ec:suggestion:manage', '投诉建议'),
  ),
  section(
    'menu:cloud',
    '云端运营中心（仅对平台账号生效）',
    page('menu:cloud:ops', '运营中心'),
    page('menu:cloud:tenant', '租户管理'),
    page('menu:cloud:module', '模块订购'),
    page('menu:cloud:billing', '结算单'),
    page('menu:cloud:role', '角色与权限'),
    page('menu:cloud:ec:overview', '电商运营大屏'),
    page('menu:cloud:ec:package', '套餐管理'),
    page('menu:cloud:ec:billing', '电商续费与结算'),
  ),
]

/**
 * Reads `code` of the top-level nodes only, yet covers the nested ones, since `page` and `section`
 * merge their children's codes into their own type. "menu:repair" thus contributes
 * "repair:order:urge", two levels down. Renaming or removing a code above makes the compiler
 * reject places that still use the old one as a `Permission`.
 */
export type Permission = (typeof PERMISSIONS)[number]['code']
