import { formatMoney } from '@/core/lib/money'
import { confirmed } from '@/core/ui/actions'
import { paidIn, type SaleLine } from './cart'

/**
 * Asks before the seller turns away from lines without an answer: their tickets may be paid for. Nothing has
 * the focus, so that no key that was meant for the sale answers.
 */
export async function mayGiveUp(
  lines: SaleLine[],
  action: '删除' | '修改' | '接待下一位游客' | '返回首页' | '离线出票' | '交班' | '退出登录',
): Promise<boolean> {
  const open = lines.filter(({ unknown }) => unknown)
  if (!open.length) return true
  const names = open.map(({ name }) => `「${name}」`).join('、')
  const heldCent = paidIn(open, 'cash')
  const cash = heldCent ? `暂留的现金 ${formatMoney(heldCent)} 也还没有结清。` : ''
  return confirmed(`${names}结果未知，可能已经收款出票，请先重试确认。${cash}仍要${action}吗？`, {
    title: '结果未知',
    confirmButtonText: action,
    cancelButtonText: '返回',
    autofocus: false,
  })
}
