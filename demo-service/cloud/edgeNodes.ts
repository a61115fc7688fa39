import type { EdgeNode } from '../../src/core/records/cloud'
import { platformWide, records, type Scope } from '../core/world'
import { tenants } from '../tenants/tenantBook'

/** A node reports every minute, and counts as offline after three missed reports. */
const HEARTBEAT_MS = 60_000

interface StoredNode extends Omit<EdgeNode, 'offline_flag' | 'tenant_name' | 'last_heartbeat_at'> {
  tenantId?: number
  /** When its reports stopped. Undefined for a node that still reports. */
  silentSince?: number
}

/** Tenant id, computer, version, tables, megabytes, orders, checks, hours since the last report. */
type Line = [number | undefined, string, string, number, number, number, number, number?]

const LINES: Line[] = [
  [1, '东大门售票亭', '2.4.1', 86, 412, 38_214, 36_902],
  [1, '码头检票室', '2.4.1', 86, 268, 12_870, 24_655],
  [2, '雾栖山游客中心', '2.4.1', 86, 196, 17_431, 16_880],
  [4, '岩画遗址窗口', '2.3.0', 82, 74, 5206, 5011, 31],
  [5, '汀兰湿地北门', '2.4.0', 86, 121, 9318, 9040],
  [8, '灯影巷服务点', '2.4.1', 86, 158, 14_022, 13_507],
  [undefined, '新装电脑', '2.4.1', 86, 3, 0, 0],
]

/** The time of the last nightly backup (03:00) before the given time. */
function backupBefore(scope: Scope, time: number): string {
  const backup = new Date(time)
  backup.setHours(3, 0, 0, 0)
  if (backup.getTime() > time) backup.setDate(backup.getDate() - 1)
  return scope.time(backup.getTime() - scope.now())
}

const nodes = platformWide(
  records<StoredNode>('node_code', (scope) =>
    LINES.map(([tenantId, name, version, tables, megabytes, orders, checks, hoursSilent], index) => ({
      tenantId,
      node_name: name,
      node_code: `EDGE-${String(index + 1).padStart(4, '0')}`,
      app_version: version,
      db_table_count: tables,
      db_size_mb: megabytes,
      order_count: orders,
      check_count: checks,
      silentSince: hoursSilent && scope.now() - hoursSilent * 3600_000,
    })),
  ),
)

export const edgeNodes = (scope: Scope): EdgeNode[] =>
  nodes(scope)
    .all()
    .map(({ tenantId, silentSince, ...node }) => {
      const now = scope.now()
      const heartbeat = silentSince ?? now - (now % HEARTBEAT_MS)
      const backup = tenantId ? backupBefore(scope, heartbeat) : undefined
      return {
        ...node,
        tenant_name: tenants(scope).find(tenantId)?.name,
        offline_flag: now - heartbeat > 3 * HEARTBEAT_MS,
        last_heartbeat_at: scope.time(heartbeat - now),
        last_backup_at: backup,
        last_backup_file: backup && `ticket-${backup.slice(0, 10).replaceAll('-', '')}.db.gz`,
      }
    })
