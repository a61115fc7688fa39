import { h, onScopeDispose } from 'vue'
import { useRouter } from 'vue-router'
import { stockApi } from '@/core/api/stock'
import type { StockAlert } from '@/core/records/stock'
import { useInterval } from '@/core/use/interval'
import type { useFrameDialogs } from './frameDialogs'

const POLL_EVERY_MS = 60_000
const MAX_LINES = 6

/** Shows a dialog when tickets run low, once for each alert. Does nothing while `isNeeded` returns false. */
export function useStockAlerts(
  isNeeded: () => boolean,
  showDialog: ReturnType<typeof useFrameDialogs>,
): void {
  const router = useRouter()
  const shown = new Set<string>()

  // Ends only when the dialog is closed, so there are no requests while it is open.
  async function poll(): Promise<void> {
    if (!isNeeded()) return
    const pending = await stockApi.alertPending({ urgentOnly: 1 }).catch(() => [])
    const newAlerts = pending.filter(({ id }) => !shown.has(String(id)))
    for (const { id } of newAlerts) shown.add(String(id))
    if (!newAlerts.length || !isNeeded()) return
    const answer = await showDialog(dialogOf(newAlerts))
    if (answer === 'confirmed') void router.push('/admin/ticket/stock?tab=alert')
  }

  useInterval(poll, POLL_EVERY_MS, { immediate: true })

  // After the user has changed alerts or their limits, the remaining alerts are shown again.
  const showAllAgain = () => shown.clear()
  window.addEventListener('tp-stock-alert-changed', showAllAgain)
  onScopeDispose(() => window.removeEventListener('tp-stock-alert-changed', showAllAgain))
}

const dialogOf = (alerts: StockAlert[]) => ({
  title: `低库存提醒（${alerts.length} 条）`,
  content: [
    ...alerts
      .slice(0, MAX_LINES)
      .map(({ ticketTypeName, date, leftQty, threshold }) =>
        h('p', [
          `· ${ticketTypeName || '-'} · `,
          h('b', date),
          ' · 余票 ',
          h('b', { class: 'low' }, leftQty),
          ` 张（阈值 ${threshold}）`,
        ]),
      ),
    alerts.length > MAX_LINES && h('p', { class: 'soft' }, `…等共 ${alerts.length} 条`),
    alerts.every(({ notified }) => notified) &&
      h('small', { class: 'soft' }, '已同步短信通知景区管理员（手机号脱敏留痕）。'),
  ],
  confirm: '去处理',
  cancel: '知道了',
})
