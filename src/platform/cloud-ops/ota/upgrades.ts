import {
  ALL_SYSTEMS,
  type UpgradeIssueResult,
  type UpgradeRequest,
  type UpgradeSystem,
  type UpgradeTenantRow,
} from '@/core/records/cloud'
import type { StatusTable } from '@/core/ui/statusTable'

/** Colours only, because the service sends the texts. */
export const UPGRADE_STATUS: StatusTable = { 2: { type: 'success' }, 3: { type: 'danger' } }

export const ALL_SYSTEMS_NAME = '全部系统（一键全量）'

export const targetName = (systems: readonly UpgradeSystem[], target: string): string =>
  target === ALL_SYSTEMS ? ALL_SYSTEMS_NAME : (systems.find(({ key }) => key === target)?.name ?? target)

/** Returns the key for the name of an upgraded system. Any other name means all systems. */
const targetKeyOf = (systems: readonly UpgradeSystem[], desc?: string): string =>
  systems.find(({ name }) => name === desc)?.key ?? ALL_SYSTEMS

/** Whether all of the customers were upgraded to the target since `before` was loaded. */
export function isIssued(
  { tenantIds, target }: UpgradeRequest,
  systems: readonly UpgradeSystem[],
  now: UpgradeTenantRow[],
  before: UpgradeTenantRow[],
): boolean {
  const lastTimes = new Map(before.map(({ tenantId, lastTime }) => [tenantId, lastTime]))
  const upgraded = now.filter(
    ({ tenantId, lastTime, lastTargetDesc }) =>
      lastTime !== lastTimes.get(tenantId) && targetKeyOf(systems, lastTargetDesc) === target,
  )
  const reached = new Set(upgraded.map(({ tenantId }) => tenantId))
  return tenantIds.every((tenantId) => reached.has(tenantId))
}

/** Customers that have the selected system, if any, and whose name or codes contain the keyword. */
export function filterTenants(
  tenants: UpgradeTenantRow[],
  system: string,
  keyword: string,
): UpgradeTenantRow[] {
  const wanted = keyword.trim().toLowerCase()
  return tenants.filter(
    ({ systemKeys, tenantName, scenicIdNo, tenantCode }) =>
      (!system || systemKeys?.includes(system)) &&
      [tenantName, scenicIdNo, tenantCode].some((text) => text?.toLowerCase().includes(wanted)),
  )
}

export function resultText({ total, success, failed, failedNames, toVer }: UpgradeIssueResult): string {
  const names = failedNames?.length ? `（${failedNames.join('、')}）` : ''
  const version = toVer ? `，版本已更新至 ${toVer}` : ''
  return `升级指令已下发：目标 ${total} 家，成功 ${success} 家，失败 ${failed} 家${names}${version}`
}
