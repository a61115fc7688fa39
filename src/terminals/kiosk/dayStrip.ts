import { dateOffset } from '@/core/lib/dates'
import { weekdayText } from '@/core/lib/calendar'
import type { TicketTypeOnSale } from '@/core/records/tickets'

/** The day's total stock: not loaded, sold out, few tickets or many tickets. */
export type StockLevel = 'loading' | 'none' | 'tight' | 'rich'

interface Stock {
  stock: StockLevel
  stockText: string
}

export interface KioskDay extends Stock {
  /** Date, such as "2027-03-09". */
  value: string
  /** "今天", "明天", "后天" or the weekday. */
  label: string
  /** Month and day, such as "3月9日". */
  week: string
}

const DAYS_AHEAD = 30
const FEW_TICKETS = 50
const NEAR_DAYS = ['今天', '明天', '后天']

export const UNKNOWN_STOCK: Stock = { stock: 'none', stockText: '—' }

/** Today and the following days, whose stock is not loaded yet. */
export const dayStrip = (): KioskDay[] =>
  Array.from({ length: DAYS_AHEAD }, (_, ahead) => {
    const value = dateOffset(ahead)
    const [, month, day] = value.split('-').map(Number)
    return {
      value,
      label: NEAR_DAYS[ahead] ?? weekdayText(value),
      week: `${month}月${day}日`,
      stock: 'loading',
      stockText: '查询中',
    }
  })

export function stockOf(types: TicketTypeOnSale[]): Stock {
  const left = types.reduce((sum, type) => sum + (type.sellable ? Number(type.stockLeft) || 0 : 0), 0)
  if (left <= 0) return { stock: 'none', stockText: '售罄' }
  return left <= FEW_TICKETS
    ? { stock: 'tight', stockText: `紧张 ${left}` }
    : { stock: 'rich', stockText: '充足' }
}

/** Runs a task for each entry, at most `limit` at the same time. Returns the results in the order of the list. */
export async function runLimited<Entry, Result>(
  list: readonly Entry[],
  limit: number,
  task: (entry: Entry) => Promise<Result>,
): Promise<Result[]> {
  const results: Result[] = []
  let next = 0
  async function work(): Promise<void> {
    while (next < list.length) {
      const index = next++
      results[index] = await task(list[index]!)
    }
  }
  await Promise.all(Array.from({ length: Math.min(limit, list.length) }, work))
  return results
}
