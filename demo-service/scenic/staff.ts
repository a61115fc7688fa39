/*
 * Defines the fields of a staff member and imports staff in bulk into one area. An imported line
 * is matched by staff number with the area's roster: a match is changed, anything else is added.
 * Lines that are refused are collected and reported beside the counts.
 */
import { fromTable } from '../../src/core/records/common'
import type { RosterStaffWrite, StaffImportResult } from '../../src/core/records/scenic'
import type { Call } from '../core/call'
import {
  fieldsFrom,
  flag,
  idIn,
  matching,
  optional,
  withMessage,
  text,
  type Fields,
  type Reader,
} from '../core/input'
import { lines, importLines } from '../core/imports'
import { refuse } from '../core/refusal'
import { dictionaries, isInArea, roster, scenicAreas, type RosterRecord } from './scenicAreas'

export const withDutyLabel = (staff: RosterRecord) => ({
  ...staff,
  dutyDesc: fromTable(dictionaries.staffDuties, staff.duty) ?? staff.duty,
})

/**
 * Refuses an unknown code with the code in the message, so that a failed import line shows what
 * was wrong with it.
 */
const duty: Reader<string> = (value) =>
  fromTable(dictionaries.staffDuties, String(value)) ? String(value) : refuse(`岗位「${value}」不存在`)

/**
 * Kept apart from `staff` because import lines carry neither an area nor a status; the import sets
 * both itself.
 */
const person = {
  name: withMessage('姓名不能为空', text(30)),
  dept: optional(text(40), null),
  staffNo: optional(text(20), null),
  phone: withMessage('电话格式不正确', optional(matching(/^[\d+\- ]{7,20}$/), null)),
  duty,
}

export const staff: Fields<RosterStaffWrite> = { ...person, scenicId: idIn(scenicAreas), status: flag }

/** Imports every valid line and returns the others as failures. */
export function importStaff(call: Call): StaffImportResult {
  const { scope } = call
  const { scenicId, items } = call.read({ scenicId: idIn(scenicAreas), items: lines })
  // Covers the chosen area only, so the same staff number in another area leads to an addition,
  // not a change.
  const staffIds = new Map(
    roster(scope)
      .where(isInArea(scenicId))
      .map(({ staffNo, staffId }) => [staffNo, staffId]),
  )
  const done = { inserted: 0, updated: 0 }
  const refused = importLines(items, (item) => {
    const { staffNo, ...fields } = fieldsFrom(item, person, call)
    // The status is fixed, so importing a disabled staff member again sets them back to 1.
    const entry = { ...fields, staffNo, scenicId, status: 1 }
    // A line without a staff number can't be matched, so it is added each time it is imported.
    const staffId = staffNo ? staffIds.get(staffNo) : undefined
    if (staffId) {
      roster(scope).change(staffId, entry)
      done.updated += 1
    } else {
      // Remembering the new id lets a later line of the same import find it: two lines with the
      // new number A-1 give one inserted and one updated, not two people.
      staffIds.set(entry.staffNo, roster(scope).add(entry).staffId)
      done.inserted += 1
    }
  })
  const failures = refused.map(({ item, ...where }) => ({ ...where, name: String(item.name ?? '') }))
  return { ...done, fail: failures.length, failures }
}
