/*
 * Loads the quota counts of a day and turns them into the percentages, colours and states that are
 * displayed. Single slots are requested one by one through stockApi, and countsOf fills in missing
 * numbers, so later steps never meet null. Calendar replies take the other path: daysByDate
 * normalises their rows, and dayState classifies each result. Both paths share percentOf, which
 * keeps every share between 0 and 100.
 */
import { stockApi } from '@/core/api/stock'
import { pageRows, type PageReply } from '@/core/lib/paging'
import { ALL_SLOTS, SALE_SLOTS } from '@/core/records/orders'
import type { QuotaCalendarDay, QuotaQuery, QuotaRow } from '@/core/records/stock'
import { useAuthStore } from '@/core/session/auth'
import type { Tone } from '@/core/ui/tone'

/** The same permission covers quotas, release plans and alerts. */
export const mayEditStock = () => useAuthStore().hasPerm(['stock:quota:edit', 'ticket:type:edit'])

/** Entry slots as options. Their codes are also their names. */
export const SLOT_NAMES: Record<string, string> = Object.fromEntries(SALE_SLOTS.map((slot) => [slot, slot]))

export interface Counts {
  total: number
  sold: number
  reserved: number
  left: number
}

export interface SlotCounts extends Counts {
  slot: string
}

/**
 * A missing row and a missing field both count as 0, so a slot without a quota looks the same as
 * one with a total of 0.
 */
export const countsOf = (row?: QuotaRow | null): Counts => ({
  total: row?.total ?? 0,
  sold: row?.sold ?? 0,
  reserved: row?.reserved ?? 0,
  left: row?.left ?? 0,
})

type Day = Omit<QuotaQuery, 'slot'>

const slotOf = async (day: Day, slot: string): Promise<SlotCounts> => ({
  slot,
  ...countsOf(await stockApi.quota({ ...day, slot })),
})

/**
 * The requests run in parallel, and the result keeps the order of SALE_SLOTS. If one request
 * fails, the whole call rejects.
 */
export const slotsOfDay = (day: Day) => Promise.all(SALE_SLOTS.map((slot) => slotOf(day, slot)))

/** Quotas of all entry slots and, if there is one, of the whole day. */
export async function rowsOfDay(day: Day): Promise<SlotCounts[]> {
  const slots = await slotsOfDay(day)
  // This request starts only after those for the slots have finished. Its row goes last, and is
  // left out when its total is 0.
  const whole = await slotOf(day, ALL_SLOTS)
  return whole.total > 0 ? [...slots, whole] : slots
}

/** Share in whole percent, from 0 to 100. */
export const percentOf = (part: number, whole: number) =>
  whole > 0 ? Math.min(100, Math.max(0, Math.round((100 * part) / whole))) : 0

export const occupiedPercent = ({ total, sold, reserved }: Counts) => percentOf(sold + reserved, total)

/** Percentages from which a bar is amber or red. */
export interface Limits {
  amber: number
  red: number
}

/**
 * Both limits are inclusive, and red is tested first because a percentage above it has passed
 * amber too.
 */
export function toneOfPercent(percent: number, { amber, red }: Limits): Tone {
  if (percent >= red) return 'bad'
  return percent >= amber ? 'warn' : 'brand'
}

const TIGHT_FROM_PERCENT = 80

export const DAY_STATES = {
  plenty: { text: '余量充足', tone: 'brand' },
  tight: { text: '余量紧张', tone: 'warn' },
  soldOut: { text: '已售罄', tone: 'bad' },
  unset: { text: '未配置', tone: undefined },
} as const satisfies Record<string, { text: string; tone?: Tone }>

export interface DayCounts {
  total: number
  left: number
}

/** Percentage that is no longer available, whether sold or reserved. */
export const unavailablePercent = ({ total, left }: DayCounts) => percentOf(total - left, total)

/**
 * The order of the checks matters: a day without a total is unset even if nothing is left. With 20
 * left of 100, 80 percent is gone and the day is tight.
 */
export function dayState(day: DayCounts): keyof typeof DAY_STATES {
  if (day.total <= 0) return 'unset'
  if (day.left <= 0) return 'soldOut'
  return unavailablePercent(day) >= TIGHT_FROM_PERCENT ? 'tight' : 'plenty'
}

export const daysByDate = (days: PageReply<QuotaCalendarDay>): Map<string, DayCounts> =>
  new Map(
    pageRows(days).flatMap((row) => {
      // Rows may use either set of names. If two rows share a date, the later one replaces the
      // earlier one in the map.
      const date = row.date ?? row.day
      const counts = { total: row.total ?? row.totalCount ?? 0, left: row.left ?? row.leftCount ?? 0 }
      return date ? [[date, counts] as const] : []
    }),
  )
