import { NO_VALUE, yuanOf } from '@/core/lib/money'
import { fromTable } from '@/core/records/common'
import type { RefundPreview } from '@/core/records/refunds'

const LABELS: Record<string, string> = {
  orderNo: '订单号',
  refundableCent: '可退金额（元）',
  refundableYuan: '可退金额',
  paidCent: '已付金额（元）',
  paidYuan: '已付金额',
  payAmountYuan: '实付金额',
  checkedQty: '已核销票数',
  refundedCent: '已退金额（元）',
  deductCent: '手续费（元）',
  tip: '说明',
  rule: '退改规则',
}

function valueText(field: string, value: unknown): string {
  if (value === null || value === undefined || value === '') return NO_VALUE
  return field.endsWith('Cent') && typeof value === 'number' ? yuanOf(value) : String(value)
}

/**
 * All plain values of the reply with their labels, in the same order. Unknown fields keep their name. The list of
 * tickets is left out, also when the service sends null for it.
 */
export const refundFacts = (preview: RefundPreview): Record<string, string> =>
  Object.fromEntries(
    Object.entries(preview)
      .filter(([field, value]) => field !== 'items' && (value === null || typeof value !== 'object'))
      .map(([field, value]) => [fromTable(LABELS, field) ?? field, valueText(field, value)]),
  )
