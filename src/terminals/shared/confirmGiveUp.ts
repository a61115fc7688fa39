import { formatMoney } from '@/core/lib/money'
import { confirmed } from '@/core/ui/actions'
import { paidSumOf, type SaleLine } from './cart'

/**
 * Asks for confirmation before the seller gives up lines whose result is unknown: their tickets may be paid for.
 * Returns true at once if there are none. No button has the focus, so that Enter from a scanner or a hasty seller
 * doesn't confirm by accident.
 */
export async function confirmGiveUp(
  lines: SaleLine[],
  action: '删除' | '修改' | '接待下一位游客' | '返回首页' | '离线出票' | '交班' | '退出登录',
): Promise<boolean> {
  const unknownLines = lines.filter(({ unknown }) => unknown)
  if (!unknownLines.length) return true
  const names = unknownLines.map(({ name }) => `「${name}」`).join('、')
  const heldCent = paidSumOf(unknownLines, 'cash')
  const cash = heldCent ? `暂留的现金 ${formatMoney(heldCent)} 也还没有结清。` : ''
  return confirmed(`${names}结果未知，可能已经收款出票，请先重试确认。${cash}仍要${action}吗？`, {
    title: '结果未知',
    confirmButtonText: action,
    cancelButtonText: '返回',
    autofocus: false,
  })
}
