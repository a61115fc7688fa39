/*
 * Serves the operator's console for upgrading tenants and reading the version history. Issuing an
 * upgrade writes one record per chosen tenant to the upgrade book and, if at least one succeeded,
 * a single entry to the version log. The tenant list and the upgrade history read from the book,
 * while the log view and the current version read from the log. Releases and issued upgrades share
 * that log and are told apart by `tenantCount`.
 */
import {
  ALL_SYSTEMS,
  UPGRADE_SYSTEMS,
  type PlatformVersionInfo,
  type UpgradeIssueResult,
  type UpgradeRecord,
  type UpgradeRequest,
  type UpgradeTenantRow,
  type VersionLogEntry,
} from '../../src/core/records/cloud'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { idIn, arrayOf, oneOf, type Fields } from '../core/input'
import { asAdded, filtered, listOf } from '../core/lists'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { tenants, type Tenant } from '../tenants/tenantBook'
import { linesOf, upgradeOf, upgrades, UPGRADE_STATUS, versionsOf, type Upgrade } from './upgradeBook'
import {
  releaseOf,
  SYSTEM_LINES,
  versionLog,
  type SystemLine,
  type UpgradeTarget,
  type VersionChange,
} from './versionLog'

/**
 * Any target without an entry in `UPGRADE_SYSTEMS` is shown as all systems.
 */
const targetName = (target: UpgradeTarget): string =>
  UPGRADE_SYSTEMS.find(({ key }) => key === target)?.name ?? '全部系统'

/**
 * A failed upgrade reached no versions, so its text is empty.
 */
const versionText = (versions: Upgrade['reached']): string => Object.values(versions).join(' / ')

/** The highest version; "V3.10.0" is higher than "V3.9.0". */
const highest = (versions: string[]): string | undefined =>
  versions.sort((a, b) => a.localeCompare(b, 'en', { numeric: true })).at(-1)

/**
 * Compares across systems: with ticket at V3.8.0 and commerce at V3.5.2 the result is V3.8.0.
 * Systems without a release are left out, and the result is undefined if none has one.
 */
const newestOf = (scope: Scope, lines: readonly SystemLine[] = SYSTEM_LINES): string | undefined =>
  highest(lines.flatMap((line) => releaseOf(scope, line)?.toVer ?? []))

function tenantRow(tenant: Tenant, { scope }: Call): UpgradeTenantRow {
  const { tenantId, name, scenicIdNo, tenantCode } = tenant
  // Holds only the systems the tenant subscribes to, so the version of another system stays
  // undefined in the row.
  const versions = versionsOf(scope, tenant)
  const systemKeys = linesOf(tenant)
  // The last attempt may have failed. The row then shows the failure next to the versions of
  // earlier successful upgrades, since `versionsOf` skips records that reached nothing.
  const last = upgrades(scope)
    .where((upgrade) => upgrade.tenantId === tenantId)
    .at(-1)
  return {
    tenantId,
    tenantName: name,
    scenicIdNo,
    tenantCode,
    systemKeys,
    systems: UPGRADE_SYSTEMS.filter(({ key }) => systemKeys.includes(key as SystemLine)),
    ticketVersion: versions.ticket,
    ecVersion: versions.ecommerce,
    lastStatus: last?.status,
    lastStatusDesc: last?.statusDesc,
    lastTargetDesc: last && targetName(last.target),
    lastTime: last?.time,
  }
}

const request: Fields<UpgradeRequest> = {
  tenantIds: arrayOf(idIn(tenants), 3000),
  target: oneOf([ALL_SYSTEMS, ...SYSTEM_LINES]),
}

function startUpgrade(call: Call): UpgradeIssueResult {
  const { scope, user } = call
  const fields = call.read(request)
  const target = fields.target as UpgradeTarget
  // A tenant sent twice is upgraded and counted once.
  const chosen = [...new Set(fields.tenantIds)].map((tenantId) => tenants(scope).get(tenantId))
  if (!chosen.length) refuse('请选择要升级的用户')
  // Failures are recorded too, for example for a locked tenant, so that they show up in the
  // history. `done` keeps the order of `chosen`, on which the failed names below depend.
  const done = chosen.map((tenant) =>
    upgrades(scope).add(upgradeOf(scope, tenant, { target, operator: user.realName })),
  )
  const reached = done.filter(({ status }) => status === UPGRADE_STATUS.done)
  // Only systems that at least one tenant really reached. If all systems were requested but the
  // tenants have only ticketing, commerce is not logged.
  const lines = SYSTEM_LINES.filter((line) => reached.some((upgrade) => upgrade.reached[line]))
  const releases = lines.flatMap((line) => releaseOf(scope, line) ?? [])
  const toVer = newestOf(scope, lines)
  // Undefined when no upgrade succeeded, and then nothing is logged. The entry must carry
  // `tenantCount`, because `releaseOf` takes entries without it for releases. It lists the
  // versions of all reached systems, while the response names only the highest.
  if (toVer) {
    versionLog(scope).add({
      target,
      toVer: releases.map((release) => release.toVer).join(' / '),
      title: `下发「${targetName(target)}」升级`,
      items: releases.flatMap(({ items }) => items),
      tenantCount: reached.length,
      releaseTime: scope.time(),
      operator: user.realName,
    })
  }
  // With five tenants chosen and one locked, this gives total 5, success 4 and failed 1, with the
  // locked tenant's name.
  return {
    total: done.length,
    success: reached.length,
    failed: done.length - reached.length,
    failedNames: chosen.filter((_, index) => !reached.includes(done[index]!)).map(({ name }) => name),
    toVer,
  }
}

/**
 * An upgrade is recorded in one step with a single time, so start and finish are equal.
 */
function upgradeRecord(upgrade: Upgrade, { scope }: Call): UpgradeRecord {
  const { name, scenicIdNo } = tenants(scope).get(upgrade.tenantId)
  const { status, statusDesc, operator, time } = upgrade
  return {
    tenantName: name,
    scenicIdNo,
    targetDesc: targetName(upgrade.target),
    fromVer: versionText(upgrade.before),
    toVer: versionText(upgrade.reached),
    status,
    statusDesc,
    operator,
    startTime: time,
    finishTime: time,
  }
}

/** Whether a change concerned several systems or tenants, as code and text. */
function changeScope(target: UpgradeTarget, tenantCount: number): [scope: string, scopeText: string] {
  // Checked first, so an upgrade of all systems counts as multiple even for one tenant.
  if (target === ALL_SYSTEMS) return ['MULTI', '多系统']
  if (tenantCount > 1) return ['MULTI', '多用户']
  return ['SINGLE', tenantCount ? '单用户' : '单系统']
}

/**
 * A release has no `tenantCount` and gets 0 here, which marks its source as a release. Without an
 * earlier version, the change text is the new version alone, with no arrow.
 */
function logEntry({ target, fromVer, toVer, tenantCount = 0, ...change }: VersionChange): VersionLogEntry {
  const [scope, scopeText] = changeScope(target, tenantCount)
  return {
    ...change,
    changeText: [fromVer, toVer].filter(Boolean).join(' → '),
    targetName: targetName(target),
    scope,
    scopeText,
    itemCount: change.items.length,
    hasDetail: change.items.length > 0,
    tenantCount,
    source: tenantCount ? 'OTA' : 'RELEASE',
    sourceText: tenantCount ? 'OTA 下发' : '登记发版',
  }
}

function versionLogs(call: Call): VersionLogEntry[] {
  const { target } = call.query
  const concerned = versionLog(call).where(
    (change) => !target || change.target === target || change.target === ALL_SYSTEMS,
  )
  // The search works on text fields, so the items are joined into `words` for it and dropped again
  // afterwards.
  const rows = concerned.map((change) => ({ ...logEntry(change), words: change.items.join('\n') }))
  return filtered(rows, call, { search: ['changeText', 'title', 'words'] }).map(({ words: _, ...row }) => row)
}

function currentVersion({ scope }: Call): PlatformVersionInfo {
  const log = versionLog(scope).all()
  return {
    versionText: `智慧景区票务系统SaaS-${newestOf(scope)}（自动更新）`,
    lineText: SYSTEM_LINES.map((line) => `${targetName(line)} ${releaseOf(scope, line)?.toVer}`).join(' · '),
    latestTitle: log.at(-1)?.title ?? '',
    logTotal: log.length,
  }
}

export const upgradeArea: Area = allow('PLATFORM_ADMIN', {
  'GET /api/v1/cloud/upgrade/list': listOf(tenants, {
    search: ['name', 'scenicIdNo', 'tenantCode'],
    // Without a system in the query, all tenants are listed.
    only: (tenant, { query: { system } }) => !system || linesOf(tenant).includes(system as SystemLine),
    order: asAdded,
    view: tenantRow,
  }),
  'POST /api/v1/cloud/upgrade/issue': startUpgrade,
  'GET /api/v1/cloud/upgrade/history': listOf(upgrades, { view: upgradeRecord }),
  'GET /api/v1/cloud/version/current': currentVersion,
  'GET /api/v1/cloud/version/logs': versionLogs,
})
