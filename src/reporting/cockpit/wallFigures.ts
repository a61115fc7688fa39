import type { CockpitModule, ModuleDay, ModuleSummary } from '@/core/records/reports'

export interface TicketFigures extends ModuleSummary {
  /** Oldest first. */
  days: ModuleDay[]
  checkRate: number
  /** Highest number of tickets sold on a day. */
  peak: number
}

/** Figures of the ticket module. Without it they are missing, and `days` is empty. */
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

/** In whole percent. At most 100, although tickets sold before the period may be checked in it. */
export const checkRate = (qty = 0, checkQty = 0): number =>
  qty ? Math.min(100, Math.round((checkQty * 100) / qty)) : 0

/** The service sends amounts as text with decimals. */
export const yuanText = (yuan = '0.00'): string => `¥${yuan}`

/** For example "01-31". */
export const monthDay = (date: string): string => date.slice(5)
