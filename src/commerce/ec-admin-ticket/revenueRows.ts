import type { Figure } from '@/core/lib/money'
import type { RevenueCompare, RevenueRow } from '@/core/records/ec/tickets'

const isGiven = (amount: Figure) => amount !== undefined && amount !== null

/** The service compares two periods, or sends the rows as they are to be shown. */
export function revenueRows(reply: RevenueCompare | RevenueRow[] | null | undefined): RevenueRow[] {
  if (Array.isArray(reply)) return reply
  const { ticketAmount, ecAmount, ticketAmountPrev, ecAmountPrev, list } = reply ?? {}
  const periods = [
    { dim: '本期', ticket: ticketAmount, ec: ecAmount },
    { dim: '上期', ticket: ticketAmountPrev, ec: ecAmountPrev },
  ].filter(({ ticket, ec }) => isGiven(ticket) || isGiven(ec))
  return periods.length ? periods : (list ?? [])
}
