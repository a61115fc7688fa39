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
  /** Booked at handover. The cash of a sale that comes to light afterwards had to be there already. */
  diffCent?: number
  remark?: string
}

/**
 * One closed shift behind the window sales of each seeded day, with a small difference now and then. Today's
 * has just been handed over, so that the seller begins with a drawer of his own.
 */
function pastShifts(scope: Scope): Array<Partial<ShiftRecord>> {
  const { pastDays } = scope.world
  const days = Array.from({ length: pastDays + 1 }, (_, i) => {
    const date = scope.day(i - pastDays)
    return {
      shiftNo: shiftNoOf(SELLER.userId, date),
      userId: SELLER.userId,
      operatorName: SELLER.name,
      beginTime: new Date(`${date}T07:45:00`).getTime(),
      endTime: Math.min(new Date(`${date}T17:30:00`).getTime(), scope.now()),
      floatCent: 50_000,
      diffCent: i % 29 === 0 ? -500 : i % 41 === 0 ? 1000 : 0,
    }
  })
  return days.filter(({ shiftNo }) => orderBook(scope).ofShift(shiftNo).length)
}

export const shifts = records<ShiftRecord>('shiftNo', pastShifts, '班次不存在')

export const openShiftOf = (scope: Scope, userId: number): ShiftRecord | undefined =>
  shifts(scope)
    .all()
    .findLast((shift) => shift.userId === userId && !shift.endTime)

/** The shift whose drawer has the cash of an earlier sale. Who had none then has it in the one opened since. */
export const shiftAt = (scope: Scope, userId: number, time: number): ShiftRecord | undefined =>
  shifts(scope)
    .all()
    .findLast(
      (shift) => shift.userId === userId && shift.beginTime <= time && time < (shift.endTime ?? Infinity),
    ) ?? openShiftOf(scope, userId)

/** The shift that a sale or refund at a window belongs to. */
export const requireShift = (scope: Scope, { userId }: Caller): ShiftRecord =>
  openShiftOf(scope, userId) ?? refuse('当前未开班，请先开班再售票')
