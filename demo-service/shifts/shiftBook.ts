import { formatDateTime } from '../../src/core/lib/dates'
import { yuanOf } from '../../src/core/lib/money'
import type { Caller } from '../core/call'
import { refuse } from '../core/refusal'
import { records, type Scope } from '../core/world'
import { orderBook, payMethodDesc } from '../orders/orderBook'
import { refundsOfShift } from '../refunds/refundBook'
import { shiftNoOf } from './shiftNumbers'

const SELLER = { userId: 3, name: '周小满' }

export interface ShiftRecord {
  shiftNo: string
  userId: number
  operatorName: string
  beginTime: number
  endTime?: number
  floatCent: number
  handoverCent?: number
  /** Booked at handover, so that later corrections leave it alone. */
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

/** The shift that a sale or refund at a window belongs to. */
export const requireShift = (scope: Scope, { userId }: Caller): ShiftRecord =>
  openShiftOf(scope, userId) ?? refuse('当前未开班，请先开班再售票')

/** A shift as its boards read it; every figure is counted from its orders and refunds. */
export function summaryOf(scope: Scope, shift: ShiftRecord) {
  const sales = orderBook(scope)
    .ofShift(shift.shiftNo)
    .filter((order) => order.payTime)
  const refunds = refundsOfShift(scope, shift.shiftNo)
  const total = (list: Array<{ amountCent: number }>) => list.reduce((sum, one) => sum + one.amountCent, 0)
  const saleCent = total(sales)
  const refundCent = total(refunds)
  const byMethod = new Map<string, typeof sales>()
  for (const order of sales)
    byMethod.set(order.payMethod!, [...(byMethod.get(order.payMethod!) ?? []), order])
  const cashCent =
    shift.floatCent +
    total(byMethod.get('cash') ?? []) -
    total(refunds.filter((one) => one.payMethod === 'cash'))
  return {
    onDuty: !shift.endTime,
    shiftNo: shift.shiftNo,
    operatorName: shift.operatorName,
    beginTime: formatDateTime(shift.beginTime),
    endTime: shift.endTime && formatDateTime(shift.endTime),
    saleQty: sales.reduce((sum, order) => sum + order.tickets.length, 0),
    saleAmountCent: saleCent,
    saleAmountYuan: yuanOf(saleCent),
    refundAmountYuan: yuanOf(refundCent),
    netAmountCent: saleCent - refundCent,
    netAmountYuan: yuanOf(saleCent - refundCent),
    payBreakdown: [...byMethod].map(([payMethod, orders]) => ({
      payMethod,
      payMethodDesc: payMethodDesc(payMethod),
      amountCent: total(orders),
      count: orders.length,
    })),
    cashCent,
    diffCent: shift.diffCent,
    statusDesc: shift.endTime ? '已交班' : '当班中',
  }
}
