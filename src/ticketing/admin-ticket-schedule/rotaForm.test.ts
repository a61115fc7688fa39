/*
 * Checks that `writeOf` reverses `formOf`, so saving without edits changes nothing, and that an
 * account stays with its own name.
 */
import { expect, it } from 'vitest'
import type { RotaEntry } from '@/core/records/rota'
import { formOf, writeOf } from './rotaForm'

const entry: RotaEntry = {
  scheduleId: 9,
  userId: 3,
  scenicId: 1,
  staffName: '周小满',
  staffNo: 'PW-101',
  scheduleDate: '2026-03-09',
  shiftName: '白班',
  workStartTime: '08:00',
  workEndTime: '18:00',
  ticketScope: 'CUSTOM',
  ticketTypeIds: '1,2',
}

it('saves an unchanged entry as it was', () => {
  // The request calls the key `id`, not `scheduleId`.
  const { scheduleId, ...fields } = entry
  expect(writeOf(formOf(entry))).toEqual({ ...fields, id: scheduleId })
})

it('removes the account of an entry when the staff name changes', () => {
  const takenOver = { ...formOf(entry), staffName: '何青禾', staffNo: 'LS-202' }
  expect(writeOf(takenOver).userId).toBeUndefined()
  // Names are trimmed before the comparison, so a trailing space keeps the account.
  expect(writeOf({ ...takenOver, staffName: '周小满 ' }).userId).toBe(3)
})
