import { h, onScopeDispose } from 'vue'
import { useRouter } from 'vue-router'
import { stockApi } from '@/core/api/stock'
import type { StockAlert } from '@/core/records/stock'
import { useInterval } from '@/core/use/interval'
import type { useFrameDialogs } from './frameDialogs'

const POLL_EVERY_MS = 60_000
const LINES = 6

/** Reminds of tickets that run low, each alert once, as long as `wanted` holds. */
export function useStockAlerts(wanted: () => boolean, ask: ReturnType<typeof useFrameDialogs>): void {
  const router = useRouter()
  const shown = new Set<string>()

  // Waits for its dialog, so no poll falls into the time that one is open.
  async function poll(): Promise<void> {
    if (!wanted()) return
    const pending = await stockApi.alertPending({ urgentOnly: 1 }).catch(() => [])
    const news = pending.filter(({ id }) => !shown.has(String(id)))
    for (const { id } of news) shown.add(String(id))
    if (news.length && wanted() && (await ask(dialogOf(news))) === 'confirmed')
      void router.push('/admin/ticket/stock?tab=alert')
  }

  useInterval(poll, POLL_EVERY_MS, { immediate: true })

  const forget = () => shown.clear()
  window.addEventListener('tp-stock-alert-changed', forget)
  onScopeDispose(() => window.removeEventListener('tp-stock-alert-changed', forget))
}

const dialogOf = (alerts: StockAlert[]) => ({
  title: `低库存提醒（${alerts.length} 条）`,
  content: [
    ...alerts
      .slice(0, LINES)
      .map(({ ticketTypeName, date, leftQty, threshold }) =>
        h('p', [
          `· ${ticketTypeName || '-'} · `,
          h('b', date),
          ' · 余票 ',
          h('b', { class: 'low' }, leftQty),
          ` 张（阈值 ${threshold}）`,
        ]),
      ),
    alerts.length > LINES && h('p', { class: 'soft' }, `…等共 ${alerts.length} 条`),
    alerts.every(({ notified }) => notified) &&
      h('small', { class: 'soft' }, '已同步短信通知景区管理员（手机号脱敏留痕）。'),
  ],
  confirm: '去处理',
  cancel: '知道了',
})
