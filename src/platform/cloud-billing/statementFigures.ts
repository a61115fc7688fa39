import { formatMoney } from '@/core/lib/money'
import type { SettlementStatement, SettlementStatements } from '@/core/records/tenants'
import type { Figure } from '@/core/ui/FigureCards.vue'

export const sumOf = (rows: SettlementStatement[]): number =>
  rows.reduce((sum, { amountCent = 0 }) => sum + amountCent, 0)

/** The cards above the statements; without a reply they show no figure rather than a zero. */
export function statementFigures(reply: SettlementStatements | null | undefined): Figure[] {
  const rows = reply?.items ?? []
  const paid = rows.filter(({ status }) => status === 1)
  const open = rows.filter(({ status }) => status !== 1)
  const known = <T>(figure: T) => (reply === undefined ? undefined : figure)
  return [
    {
      label: '账单合计',
      value: known(formatMoney(reply?.totalCent ?? 0)),
      hint: known(`共 ${rows.length} 张结算单`),
    },
    {
      label: '已支付',
      value: known(formatMoney(sumOf(paid))),
      hint: known(`${paid.length} 张`),
      tone: 'good',
    },
    {
      label: '待支付',
      value: known(formatMoney(sumOf(open))),
      hint: known(`${open.length} 张`),
      tone: 'warn',
    },
    {
      label: '已开票',
      value: known(rows.filter(({ invoiceStatus }) => invoiceStatus === 1).length),
      hint: known('张'),
    },
  ]
}
