import type { Caller } from '../core/call'
import { refuse } from '../core/refusal'
import { records, type Scope } from '../core/world'
import { orderBook } from '../orders/orderBook'
import { shiftNoOf } from './shiftNumbers'

const SELLER = { userId: 3, name: '周小满' }

export interface ShiftRecord {
  shiftNo: string
  userId: number
  operatorName: string
  beginTime: number
  endTime?: number
  floatCent: number
  /** Handed over minus expected cash. A sale that is uploaded after the end of the shift raises the expected cash. */
  diffCent?: number
  remark?: string
}

/**
 * A closed shift for the window sales of each seeded day, some with a small cash difference. Today's shift is closed
 * as well, so that the seller can open a new one.
 */
function pastShifts(scope: Scope): Array<Partial<ShiftRecord>> {
  const { pastDays } = scope.world
  const days = Array.from({ length: pastDays + 1 }, (_, index) => {
    const date = scope.day(index - pastDays)
    return {
      shiftNo: shiftNoOf(SELLER.userId, date),
      userId: SELLER.userId,
      operatorName: SELLER.name,
      beginTime: new Date(`${date}T07:45:00`).getTime(),
      endTime: Math.min(new Date(`${date}T17:30:00`).getTime(), scope.now()),
      floatCent: 50_000,
      diffCent: seededDifference(index),
    }
  })
  return days.filter(({ shiftNo }) => orderBook(scope).ofShift(shiftNo).length)
}

function seededDifference(dayIndex: number): number {
  if (dayIndex % 29 === 0) return -500
  return dayIndex % 41 === 0 ? 1000 : 0
}

export const shifts = records<ShiftRecord>('shiftNo', pastShifts, '班次不存在')

export const openShiftOf = (scope: Scope, userId: number): ShiftRecord | undefined =>
  shifts(scope)
    .all()
    .findLast((shift) => shift.userId === userId && !shift.endTime)

/** The shift that has the cash of an earlier sale: the seller's shift at that time, else the open one. */
export const shiftAt = (scope: Scope, userId: number, time: number): ShiftRecord | undefined =>
  shifts(scope)
    .all()
    .findLast(
      (shift) => shift.userId === userId && shift.beginTime <= time && time < (shift.endTime ?? Infinity),
    ) ?? openShiftOf(scope, userId)

/** The open shift to which a sale belongs. Refuses when there is none. */
export const requireShift = (scope: Scope, { userId }: Caller): ShiftRecord =>
  openShiftOf(scope, userId) ?? refuse('当前未开班，请先开班再售票')
