import type { Id } from '@/core/records/common'
import type { RotaEntry, RotaEntryWrite, TicketScope } from '@/core/records/rota'

/** Form values of a schedule entry. Cleared inputs are undefined or empty. */
export interface RotaForm {
  id: Id | null
  userId?: Id
  /** Name that belongs to `userId`. If `staffName` differs, the entry is for another person. */
  accountName?: string
  scenicId?: number
  staffName: string
  staffNo: string
  scheduleDate?: string
  shiftName: string
  start?: string
  end?: string
  ticketScope: TicketScope
  /** As texts, because the service stores them in one comma-separated text. */
  ticketTypeIds: string[]
  remark: string
}

export const newForm = (): RotaForm => ({
  id: null,
  staffName: '',
  staffNo: '',
  shiftName: '白班',
  ticketScope: 'ALL',
  ticketTypeIds: [],
  remark: '',
})

export const formOf = (entry: RotaEntry): RotaForm => ({
  id: entry.scheduleId,
  userId: entry.userId ?? undefined,
  accountName: entry.staffName,
  scenicId: entry.scenicId ?? undefined,
  staffName: entry.staffName,
  staffNo: entry.staffNo,
  scheduleDate: entry.scheduleDate,
  shiftName: entry.shiftName,
  start: entry.workStartTime,
  end: entry.workEndTime,
  ticketScope: entry.ticketScope || 'ALL',
  ticketTypeIds: entry.ticketTypeIds ? entry.ticketTypeIds.split(',') : [],
  remark: entry.remark ?? '',
})

/** Converts the validated form into the request body. */
export const writeOf = (form: RotaForm): RotaEntryWrite => ({
  id: form.id,
  userId: form.staffName.trim() === form.accountName ? form.userId || undefined : undefined,
  scenicId: form.scenicId || undefined,
  staffName: form.staffName.trim(),
  staffNo: form.staffNo.trim(),
  scheduleDate: form.scheduleDate!,
  shiftName: form.shiftName,
  workStartTime: form.start || undefined,
  workEndTime: form.end || undefined,
  ticketScope: form.ticketScope,
  ticketTypeIds: form.ticketScope === 'CUSTOM' ? form.ticketTypeIds.join(',') : undefined,
  remark: form.remark || undefined,
})

/** Returns a filter for entries that match a new one in all its fields. */
export const matchesEntry =
  ({ id: _id, ...written }: RotaEntryWrite) =>
  (row: RotaEntry): boolean =>
    Object.entries(written).every(
      ([field, value]) => value === undefined || value === row[field as keyof RotaEntry],
    )
