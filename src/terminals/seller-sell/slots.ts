/*
 * Turns the code of a sale slot into the label for display, and falls back to the code itself when
 * the table gives no label.
 */
import { fromTable } from '@/core/records/common'
import type { SALE_SLOTS } from '@/core/records/orders'

export const SLOT_LABELS: Record<(typeof SALE_SLOTS)[number], string> = {
  'A-08:00-12:00': '上午 A 08:00-12:00',
  'B-12:00-15:00': '中午 B 12:00-15:00',
  'C-15:00-18:00': '下午 C 15:00-18:00',
}

export const slotLabel = (slot: string): string => fromTable(SLOT_LABELS, slot) ?? slot
