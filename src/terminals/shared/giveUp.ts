import { confirmed } from '@/core/use/actions'
import type { WindowCartLine } from './cart'

/**
 * Asks before the seller turns away from lines without an answer: their tickets may be paid for. Nothing has
 * the focus, so that no key that was meant for the sale answers.
 */
export async function mayGiveUp(
  lines: WindowCartLine[],
  action: '删除' | '修改' | '接待下一位游客' | '返回首页' | '离线出票' | '退出登录',
): Promise<boolean> {
  const names = lines.filter(({ unknown }) => unknown).map(({ name }) => `「${name}」`)
  if (!names.length) return true
  return confirmed(`${names.join('、')}结果未知，可能已经收款出票，请先重试确认。仍要${action}吗？`, {
    title: '结果未知',
    confirmButtonText: action,
    cancelButtonText: '返回',
    autofocus: false,
  })
}
