/*
 * Keeps the demo service's refunds and works out how much of an order can still go back.
 * `giveBack` changes the order, its tickets and the refund list together, and files the refund
 * under its shift, where `refundsOfShift` finds it. It doesn't check the amount, so the caller
 * must compare it with `refundableCent` first.
 */
import type { RefundType } from '../src/core/records/orders'
import { records, remembered, type Scope } from './core/world'
import { orderBook, STATUS, type Order } from './orderBook'

export interface RefundRecord {
  refundNo: string
  orderNo: string
  amountCent: number
  type: RefundType
  reason: string
  payMethod: string
  shiftNo?: string
  expired: boolean
  /** 1: the money went back at once, as it always does here. */
  status: number
  time: number
}

/** The refunds behind the seeded orders that were given back. */
const seededRefunds = (scope: Scope): Array<Partial<RefundRecord>> =>
  orderBook(scope)
    .orders.filter((order) => order.status === STATUS.refunded)
    .map((order) => ({
      refundNo: `R${order.orderNo}`,
      orderNo: order.orderNo,
      amountCent: order.amountCent,
      type: 'FULL',
      reason: '行程有变',
      payMethod: order.payMethod!,
      expired: false,
      status: 1,
      time: order.payTime! + 3600_000,
    }))

export const refunds = records<RefundRecord>('refundNo', seededRefunds, '退款记录不存在')

/**
 * Filled only by `giveBack`, so seeded refunds, which have no shift number, aren't in it.
 */
const ofShifts = remembered(() => new Map<string, RefundRecord[]>())

export const refundsOfShift = (scope: Scope, shiftNo: string): RefundRecord[] =>
  ofShifts(scope).get(shiftNo) ?? []

/** What can still be given back: the tickets nobody has used, less what went back already. */
export function refundableCent(order: Order): number {
  if (!order.payTime || order.status === STATUS.refunded || order.status === STATUS.cancelled) return 0
  // A used ticket counts with its full price, however often it was used. With 3 tickets at 5000,
  // one used and nothing refunded: 15000 - 5000 - 0 = 10000.
  const used = order.tickets.filter((ticket) => ticket.usedCount > 0).length
  return Math.max(0, order.amountCent - used * order.priceCent - order.refundedCent)
}

/** Gives money back and voids as many unused tickets as it pays for. */
export function giveBack(
  scope: Scope,
  order: Order,
  { amountCent, type, reason, shiftNo }: Pick<RefundRecord, 'amountCent' | 'type' | 'reason' | 'shiftNo'>,
): RefundRecord {
  const unused = order.tickets.filter((ticket) => !ticket.refunded && ticket.usedCount === 0)
  // Must be computed before `refundedCent` grows below, because `refundableCent` subtracts it.
  const everything = amountCent >= refundableCent(order)
  // A partial amount voids only tickets that it pays for in full: 7000 at a price of 5000 voids
  // one. `Math.max` prevents a division by zero.
  const voided = everything ? unused.length : Math.floor(amountCent / Math.max(1, order.priceCent))
  for (const ticket of unused.slice(0, voided)) ticket.refunded = true
  order.refundedCent += amountCent
  order.status = order.tickets.every((ticket) => ticket.refunded) ? STATUS.refunded : STATUS.partlyRefunded

  const refund = refunds(scope).add({
    refundNo: `R${order.orderNo}${order.refundedCent === amountCent ? '' : `-${order.refundedCent}`}`,
    orderNo: order.orderNo,
    amountCent,
    type,
    reason,
    payMethod: order.payMethod!,
    shiftNo,
    expired: order.bookDate < scope.day(),
    status: 1,
    time: scope.now(),
  })
  if (shiftNo) ofShifts(scope).set(shiftNo, [...refundsOfShift(scope, shiftNo), refund])
  return refund
}
