import type { ALL_SYSTEMS } from '../../src/core/records/cloud'
import { platformWide, records, type Scope } from '../core/world'

/** The systems that are released and upgraded. A tenant subscribes to them as modules with the same codes. */
export const SYSTEM_LINES = ['ticket', 'ecommerce'] as const
export type SystemLine = (typeof SYSTEM_LINES)[number]
export type UpgradeTarget = SystemLine | typeof ALL_SYSTEMS

export interface VersionChange {
  id: number
  target: UpgradeTarget
  fromVer?: string
  toVer: string
  title: string
  items: string[]
  /** The number of tenants that an upgrade reached. Undefined for a release. */
  tenantCount?: number
  releaseTime: string
  operator: string
}

/** Days ago, line, version, title, changes. */
type Release = [number, SystemLine, string, string, string[]]

const RELEASES: Release[] = [
  [420, 'ticket', 'V3.6.0', '票务核心重构', ['订单与库存分开计算', '窗口售票支持组合支付']],
  [410, 'ecommerce', 'V3.4.0', '商城与预约合并', ['预约服务并入电商平台', '商品支持多规格']],
  [190, 'ticket', 'V3.7.0', '分时预约', ['按时段放票与限流', '团队预约一码入园', '退票规则可按票型设置']],
  [120, 'ecommerce', 'V3.5.0', '会员账户', ['储值、赠送金与积分合并扣款', '优惠券适用范围可按商家设置']],
  [75, 'ticket', 'V3.7.4', '检票提速', ['闸机核验平均缩短 0.4 秒', '身份证读卡重复刷卡只计一次']],
  [30, 'ecommerce', 'V3.5.2', '例行维护', []],
  [12, 'ticket', 'V3.8.0', '离线售票', ['断网时手持机继续售票', '恢复联网后自动补传订单']],
]

export const versionLog = platformWide(
  records<VersionChange>('id', (scope) =>
    RELEASES.map(([daysAgo, target, toVer, title, items], index) => ({
      target,
      fromVer: RELEASES.slice(0, index).findLast(([, line]) => line === target)?.[2],
      toVer,
      title,
      items,
      releaseTime: `${scope.day(-daysAgo)} 02:00:00`,
      operator: '发布平台',
    })),
  ),
)

/** The newest release of a system, now or at an earlier time. */
export const releaseOf = (scope: Scope, line: SystemLine, time = scope.time()): VersionChange | undefined =>
  versionLog(scope)
    .where(
      ({ target, tenantCount, releaseTime }) =>
        target === line && tenantCount === undefined && releaseTime <= time,
    )
    .at(-1)
