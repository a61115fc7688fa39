import type { NumberLike } from '@/core/lib/money'
import type { RevenueCompare, RevenueRow } from '@/core/records/ec/tickets'

const hasValue = (amount: NumberLike) => amount !== undefined && amount !== null

/** The service sends either the totals of two periods or a list of rows. */
export function revenueRows(reply: RevenueCompare | RevenueRow[] | null | undefined): RevenueRow[] {
  if (Array.isArray(reply)) return reply
  const { ticketAmount, ecAmount, ticketAmountPrev, ecAmountPrev, list } = reply ?? {}
  const periods = [
    { dim: '本期', ticket: ticketAmount, ec: ecAmount },
    { dim: '上期', ticket: ticketAmountPrev, ec: ecAmountPrev },
  ].filter(({ ticket, ec }) => hasValue(ticket) || hasValue(ec))
  return periods.length ? periods : (list ?? [])
}
