/*
 * Derives the summary figures and display texts of the edge nodes from their last reports. Missing
 * fields count as 0 or as not reported, so incomplete nodes are still included.
 */
import { formatDate, formatDateTime } from '@/core/lib/dates'
import { formatThousands } from '@/core/lib/money'
import type { EdgeNode } from '@/core/records/cloud'

/** With thousands separators. A missing count is shown as 0. */
export const countText = (count: number | undefined): string => formatThousands(count ?? 0)

/** Cuts off milliseconds and the time zone. */
export const timeText = (time: string | undefined): string => formatDateTime(time).slice(0, 19)

export const backupText = ({ last_backup_at: time, last_backup_file: file }: EdgeNode): string =>
  file ? `${timeText(time)} · ${file}` : '尚未上报备份'

/**
 * Adds the raw counts and formats the sum last, because the formatted text has separators.
 */
const totalText = (nodes: EdgeNode[], field: 'order_count' | 'check_count') =>
  countText(nodes.reduce((sum, node) => sum + (node[field] ?? 0), 0))

/**
 * `today` can be passed in to make the result independent of the clock.
 */
export function edgeFigures(nodes: EdgeNode[], today = formatDate()) {
  const offline = nodes.filter((node) => node.offline_flag).length
  // Compares the text of the date, so `today` must be in the form 2026-01-31. No time zone is
  // converted.
  const backedUp = nodes.filter((node) => node.last_backup_at?.startsWith(today)).length
  return [
    { label: '节点总数', value: nodes.length, hint: '已装单机版的电脑' },
    { label: '在线', value: nodes.length - offline, hint: '3 分钟内有心跳' },
    { label: '离线', value: offline, hint: '超时未上报，本地仍在售票' },
    { label: '今日已备份', value: backedUp, hint: '备份默认每日 03:00' },
    {
      label: '本地订单合计',
      value: totalText(nodes, 'order_count'),
      hint: `核销 ${totalText(nodes, 'check_count')} 次`,
    },
  ]
}
