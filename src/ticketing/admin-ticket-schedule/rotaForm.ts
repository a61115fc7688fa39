import type { Id } from '@/core/records/common'
import type { RotaEntry, RotaEntryWrite, TicketScope } from '@/core/records/rota'

/** A rota entry as the dialog edits it. Emptied controls leave undefined or an empty text. */
export interface RotaForm {
  id: Id | null
  userId?: Id
  /** Whose account that is: under another name the shift is another person's. */
  accountName?: string
  scenicId?: number
  staffName: string
  staffNo: string
  scheduleDate?: string
  shiftName: string
  start?: string
  end?: string
  ticketScope: TicketScope
  /** As texts: ids travel joined in one. */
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

/** The entry to save; the form's rules hold. */
export const writeOf = (form: RotaForm): RotaEntryWrite => ({
  id: form.id,
  userId: (form.staffName.trim() === form.accountName && form.userId) || undefined,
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

/** Whether a row of the rota holds everything that was written for a new entry. */
export const holds =
  ({ id: _none, ...written }: RotaEntryWrite) =>
  (row: RotaEntry): boolean =>
    Object.entries(written).every(
      ([field, value]) => value === undefined || value === row[field as keyof RotaEntry],
    )
