/**
 * Holds the development status of the platform as constant data, so it can be shown without asking
 * the service. The built and planned helpers set the done flag and the list collects their
 * entries, with those of one group next to each other. supportedModules is a separate list of
 * module codes, and a change in one does not carry over to the other.
 */
export interface Capability {
  group: string
  item: string
  done: boolean
  note: string
}

/**
 * Takes the same arguments in the same order as planned, so an entry is marked as finished by
 * changing the helper's name alone.
 */
const built = (group: string, item: string, note: string): Capability => ({ group, item, done: true, note })
const planned = (group: string, item: string, note: string): Capability => ({
  group,
  item,
  done: false,
  note,
})

/** Development status of the platform, independent of a tenant's subscription. */
export const buildProgress: Capability[] = [
  built('核心票务', '票型配置 / 库存配额 / 上下架', '对应 C 组接口，含分时段配额与超卖防护'),
  built('核心票务', '售票下单 / 支付出票 / 二维码签发', '对应 D 组接口，幂等下单 + HMAC 签名票面'),
  built('核心票务', '扫码核销 / 一票一用 / 闸机防抖', '对应 E 组核销接口，含离线补传'),
  built('核心票务', '退票（全额 / 自定义授权）', '对应 D 组退票接口，双权限点校验'),
  built('经营分析', '首页看板 / 报表 / 领导驾驶舱', '对应 F 组接口，含 CSV 导出'),
  built('经营分析', '舆情研判与差评工单闭环', '对应 G 组接口，含合规提示'),
  built('设备物联', '设备纳管 / 心跳 / 远程指令', '对应 E 组设备接口，指令含回执'),
  built('云端运营', '租户 / 模块订购 / 计费 / 运维大屏', '对应 B 组接口，平台超管专用'),
  planned(
    '预约与影剧院',
    '影剧院场次 / 座位锁定',
    '数据表已就绪（t_show_session / t_seat_lock），服务层待实现',
  ),
  planned(
    '渠道分销',
    'OTA 对接 / 分销商 / 佣金结算',
    '数据表已就绪（t_channel_config / t_agent / t_commission）',
  ),
  planned('支付通道', '真实微信/支付宝回调', '当前为演示态直付；回调入口 /api/v1/pay/callback 已预留'),
  planned('离线同步', '断网队列重放 / 差异对账', '数据表已就绪（t_sync_queue / t_sync_diff）'),
]

/** Modules that the platform service already supports. */
export const supportedModules = ['ticket', 'cockpit', 'app']
