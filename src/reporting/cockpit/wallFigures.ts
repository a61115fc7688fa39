import type { CockpitModule, ModuleDay, ModuleSummary } from '@/core/records/reports'

export interface TicketFigures extends ModuleSummary {
  /** Oldest first. */
  days: ModuleDay[]
  checkRate: number
  /** The most tickets sold on a day. */
  peak: number
}

/** What the wall says of ticket sales; without that module nothing is known, and there are no days. */
export function ticketFigures(modules: readonly CockpitModule[]): TicketFigures {
  const ticket = modules.find(({ module }) => module === 'ticket')
  const summary = ticket?.summary ?? {}
  const days = ticket?.trend ?? []
  return {
    ...summary,
    days,
    checkRate: checkRate(summary.qty, summary.checkQty),
    peak: Math.max(0, ...days.map(({ qty }) => qty ?? 0)),
  }
}

/** In whole per cent. Tickets sold before the range and checked in it can't lift it above 100. */
export const checkRate = (qty = 0, checkQty = 0): number =>
  qty ? Math.min(100, Math.round((checkQty * 100) / qty)) : 0

/** Sums come as yuan with their decimals. */
export const yuanText = (yuan = '0.00'): string => `¥${yuan}`

/** "01-31" */
export const monthDay = (date: string): string => date.slice(5)
