/*
 * Builds the four cards above the list of renewals from one month's summary, deriving the number
 * of pending orders and the payment rate from the two counts.
 */
import { formatYuan } from '@/core/lib/money'
import type { RenewalBillingSummary } from '@/core/records/ec/platform'
import type { FigureCard } from '@/core/ui/FigureCards.vue'

/** Figure cards of the renewals in a month. */
export function renewalFigures(month: string, summary: RenewalBillingSummary): FigureCard[] {
  const { totalAmount, paidAmount, pendingAmount, orderCount = 0, paidCount = 0 } = summary
  // Without orders the rate is 0, as 0 / 0 would show NaN%.
  const rate = orderCount ? (paidCount / orderCount) * 100 : 0
  return [
    { label: `${month} 账单合计`, value: formatYuan(totalAmount), hint: `${orderCount} 笔续费单` },
    { label: '已支付', value: formatYuan(paidAmount), hint: `${paidCount} 笔`, tone: 'good' },
    { label: '待支付', value: formatYuan(pendingAmount), hint: `${orderCount - paidCount} 笔`, tone: 'warn' },
    { label: '支付率', value: `${rate.toFixed(1)}%`, hint: '已支付 / 全部' },
  ]
}
