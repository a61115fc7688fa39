import { ALL_SYSTEMS } from '../../src/core/records/cloud'
import { platformWide, records, type Scope } from '../core/world'
import { tenants, type Tenant } from '../tenants/tenantBook'
import { releaseOf, SYSTEM_LINES, type SystemLine, type UpgradeTarget } from './versionLog'

type Versions = Partial<Record<SystemLine, string>>

/** An upgrade of one tenant. */
export interface Upgrade {
  id: number
  tenantId: number
  target: UpgradeTarget
  before: Versions
  /** Empty when it failed. */
  reached: Versions
  status: number
  statusDesc: string
  operator: string
  time: string
}

export const UPGRADE_STATUS = { done: 2, failed: 3 } as const

export const linesOf = ({ modules }: Tenant): SystemLine[] =>
  SYSTEM_LINES.filter((line) => modules.includes(line))

/** What a tenant runs: where its upgrades brought it, else what there was when it was opened. */
export function versionsOf(scope: Scope, tenant: Tenant, past = upgrades(scope).all()): Versions {
  const own = past.filter(({ tenantId }) => tenantId === tenant.tenantId)
  const versionOf = (line: SystemLine) =>
    own.findLast(({ reached }) => reached[line])?.reached[line] ??
    releaseOf(scope, line, `${tenant.createdOn} 23:59:59`)?.toVer
  return Object.fromEntries(linesOf(tenant).map((line) => [line, versionOf(line)]))
}

/** Brings the lines of a tenant that are meant to their newest release, unless something stands against it. */
export function upgradeOf(
  scope: Scope,
  tenant: Tenant,
  { target, operator, time = scope.time() }: Pick<Upgrade, 'target' | 'operator'> & { time?: string },
  past?: Upgrade[],
): Omit<Upgrade, 'id'> {
  const lines = linesOf(tenant).filter((line) => target === ALL_SYSTEMS || target === line)
  const running = versionsOf(scope, tenant, past)
  const hindrance = !lines.length ? '未订购该系统' : tenant.locked ? '租户已锁定' : undefined
  return {
    tenantId: tenant.tenantId,
    target,
    before: Object.fromEntries(lines.map((line) => [line, running[line]])),
    reached: hindrance
      ? {}
      : Object.fromEntries(lines.map((line) => [line, releaseOf(scope, line, time)?.toVer])),
    status: hindrance ? UPGRADE_STATUS.failed : UPGRADE_STATUS.done,
    statusDesc: hindrance ?? '升级成功',
    operator,
    time,
  }
}

/** The last rounds, each for a part of the tenants, so that some are behind. */
const ROUNDS: Array<{ daysAgo: number; target: UpgradeTarget; every: number }> = [
  { daysAgo: 70, target: 'ticket', every: 1 },
  { daysAgo: 28, target: 'ecommerce', every: 2 },
  { daysAgo: 10, target: 'ticket', every: 4 },
]

function pastUpgrades(scope: Scope): Upgrade[] {
  const past: Upgrade[] = []
  for (const { daysAgo, target, every } of ROUNDS) {
    const day = scope.day(-daysAgo)
    const reached = tenants(scope)
      .where(
        (tenant) => !tenant.locked && tenant.createdOn < day && linesOf(tenant).includes(target as never),
      )
      .filter((_, at) => at % every === 0)
    for (const tenant of reached) {
      const issue = { target, operator: '陆望川', time: `${day} 01:30:00` }
      past.push({ id: past.length + 1, ...upgradeOf(scope, tenant, issue, past) })
    }
  }
  return past
}

export const upgrades = platformWide(records<Upgrade>('id', pastUpgrades))
