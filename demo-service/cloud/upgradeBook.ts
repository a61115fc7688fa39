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
  /** The new versions. Empty when the upgrade failed. */
  reached: Versions
  status: number
  statusDesc: string
  operator: string
  time: string
}

export const UPGRADE_STATUS = { done: 2, failed: 3 } as const

export const linesOf = ({ modules }: Tenant): SystemLine[] =>
  SYSTEM_LINES.filter((line) => modules.includes(line))

/** The versions that a tenant runs: those of its last upgrades, else the newest ones when it was created. */
export function versionsOf(scope: Scope, tenant: Tenant, past = upgrades(scope).all()): Versions {
  const tenantUpgrades = past.filter(({ tenantId }) => tenantId === tenant.tenantId)
  const versionOf = (line: SystemLine) =>
    tenantUpgrades.findLast(({ reached }) => reached[line])?.reached[line] ??
    releaseOf(scope, line, `${tenant.createdOn} 23:59:59`)?.toVer
  return Object.fromEntries(linesOf(tenant).map((line) => [line, versionOf(line)]))
}

function upgradeProblem({ locked }: Tenant, lines: SystemLine[]): string | undefined {
  if (!lines.length) return '未订购该系统'
  return locked ? '租户已锁定' : undefined
}

/** The result of upgrading a tenant to the newest releases of one system or of all. */
export function upgradeOf(
  scope: Scope,
  tenant: Tenant,
  { target, operator, time = scope.time() }: Pick<Upgrade, 'target' | 'operator'> & { time?: string },
  past?: Upgrade[],
): Omit<Upgrade, 'id'> {
  const lines = linesOf(tenant).filter((line) => target === ALL_SYSTEMS || target === line)
  const running = versionsOf(scope, tenant, past)
  const problem = upgradeProblem(tenant, lines)
  return {
    tenantId: tenant.tenantId,
    target,
    before: Object.fromEntries(lines.map((line) => [line, running[line]])),
    reached: problem
      ? {}
      : Object.fromEntries(lines.map((line) => [line, releaseOf(scope, line, time)?.toVer])),
    status: problem ? UPGRADE_STATUS.failed : UPGRADE_STATUS.done,
    statusDesc: problem ?? '升级成功',
    operator,
    time,
  }
}

/** Seeded upgrades. With `every: 2`, only every second tenant was upgraded, so that some run older versions. */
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
      .filter((_, index) => index % every === 0)
    for (const tenant of reached) {
      const issue = { target, operator: '陆望川', time: `${day} 01:30:00` }
      past.push({ id: past.length + 1, ...upgradeOf(scope, tenant, issue, past) })
    }
  }
  return past
}

export const upgrades = platformWide(records<Upgrade>('id', pastUpgrades))
