/*
 * Turns the reply of the billing service into four figure cards. The total is taken from the
 * reply, while the paid, open and invoiced figures are computed from its rows, so they need not
 * add up to the total.
 */
import { formatMoney } from '@/core/lib/money'
import type { SettlementStatement, SettlementStatements } from '@/core/records/tenants'
import type { FigureCard } from '@/core/ui/FigureCards.vue'

export const sumOf = (rows: SettlementStatement[]): number =>
  rows.reduce((sum, { amountCent = 0 }) => sum + amountCent, 0)

/** Figure cards of the statements. Without a reply they show no figures instead of 0. */
export function statementFigures(reply: SettlementStatements | null | undefined): FigureCard[] {
  const rows = reply?.items ?? []
  // Any status but 1 counts as open, so each row falls into exactly one of the two groups.
  const paid = rows.filter(({ status }) => status === 1)
  const open = rows.filter(({ status }) => status !== 1)
  // Only `undefined` means not loaded. A reply of null has no rows and gives zeros.
  const ifLoaded = <T>(figure: T) => (reply === undefined ? undefined : figure)
  return [
    {
      label: '账单合计',
      value: ifLoaded(formatMoney(reply?.totalCent ?? 0)),
      hint: ifLoaded(`共 ${rows.length} 张结算单`),
    },
    {
      label: '已支付',
      value: ifLoaded(formatMoney(sumOf(paid))),
      hint: ifLoaded(`${paid.length} 张`),
      tone: 'good',
    },
    {
      label: '待支付',
      value: ifLoaded(formatMoney(sumOf(open))),
      hint: ifLoaded(`${open.length} 张`),
      tone: 'warn',
    },
    {
      label: '已开票',
      value: ifLoaded(rows.filter(({ invoiceStatus }) => invoiceStatus === 1).length),
      hint: ifLoaded('张'),
    },
  ]
}
