import { h } from 'vue'
import { tenantNoticeApi } from '@/core/api/tenants'
import type { useFrameDialogs } from './frameDialogs'

const SHOWN_AT_ONCE = 3

/** Shows what the platform's operator has told this tenant and nobody has read yet. */
export async function showNotices(ask: ReturnType<typeof useFrameDialogs>): Promise<void> {
  const notices = await tenantNoticeApi.pending().catch(() => [])
  if (!notices.length) return
  const paragraphs = notices
    .slice(0, SHOWN_AT_ONCE)
    // Read from the top, a stop and its end must come in the order in which they happened.
    .sort((a, b) => a.noticeId - b.noticeId)
    .flatMap(({ title, content }, i) => [i > 0 && h('hr'), h('p', [h('b', title), h('br'), content])])
  const answer = await ask({
    title: notices.length === 1 ? '系统使用提醒' : `系统使用提醒（${notices.length} 条）`,
    content: paragraphs,
    confirm: '我知道了',
  })
  if (answer !== 'unseen') await tenantNoticeApi.markAllRead().catch(() => {})
}
