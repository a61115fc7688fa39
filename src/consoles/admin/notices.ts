import { h } from 'vue'
import { tenantNoticeApi } from '@/core/api/tenants'
import type { useFrameDialogs } from './frameDialogs'

const SHOWN_AT_ONCE = 3

/** Shows the unread notices of the platform's operator to this tenant. */
export async function showNotices(showDialog: ReturnType<typeof useFrameDialogs>): Promise<void> {
  const notices = await tenantNoticeApi.pending().catch(() => [])
  if (!notices.length) return
  const paragraphs = notices
    .slice(0, SHOWN_AT_ONCE)
    // Oldest first: "service stopped" must come before "service resumed".
    .sort((a, b) => a.noticeId - b.noticeId)
    .flatMap(({ title, content }, i) => [i > 0 && h('hr'), h('p', [h('b', title), h('br'), content])])
  const answer = await showDialog({
    title: notices.length === 1 ? '系统使用提醒' : `系统使用提醒（${notices.length} 条）`,
    content: paragraphs,
    confirm: '我知道了',
  })
  if (answer !== 'unseen') await tenantNoticeApi.markAllRead().catch(() => {})
}
