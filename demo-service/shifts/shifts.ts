/*
 * Opens and closes the cash shifts of ticket sellers and reports their figures. A shift stores
 * only its times, float, cash difference and remark; sales and refunds are looked up by shift
 * number and summed on each request. A shift without an endTime is open, and both opening and
 * closing depend on finding the user's open one. On closing, the cash handed over is compared with
 * the expected cash from `summaryOf`.
 */
import { formatDateTime } from '../../src/core/lib/dates'
import { yuanOf } from '../../src/core/lib/money'
import { COUNTER_ROLES } from '../accounts/roles'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { groupBy } from '../core/groups'
import { cents, optional, withMessage, text } from '../core/input'
import { once } from '../core/once'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { orderBook, payMethodDesc } from '../orders/orderBook'
import { refundsOfShift } from '../refunds/refundBook'
import { openShiftOf, shifts, type ShiftRecord } from './shiftBook'
import { shiftNoOf } from './shiftNumbers'

/**
 * Passed along with the refusal, which sets it apart from the other refusals here, which give only
 * a message.
 */
const ALREADY_OPEN = 3208

/** A shift with its figures, which are computed from its orders and refunds. */
function summaryOf(scope: Scope, shift: ShiftRecord) {
  const sales = orderBook(scope).ofShift(shift.shiftNo)
  const refunds = refundsOfShift(scope, shift.shiftNo)
  const total = (list: Array<{ amountCent: number }>) => list.reduce((sum, one) => sum + one.amountCent, 0)
  const saleCent = total(sales)
  const refundCent = total(refunds)
  // Groups the sales only. Refunds are not taken off the breakdown, so its amounts add up to the
  // sales, not to the net amount.
  const byMethod = groupBy(sales, ({ payMethod }) => payMethod!)
  // The cash that should be in the drawer; other payment methods don't touch it. A float of 50000
  // cents, cash sales of 12000 and cash refunds of 2000 give 60000.
  const cashCent =
    shift.floatCent +
    total(byMethod.get('cash') ?? []) -
    total(refunds.filter((one) => one.payMethod === 'cash'))
  // Amounts in cents are for calculation and those in yuan for display. While the shift is open,
  // endTime stays undefined rather than being formatted.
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

/**
 * A missing float counts as 0, so a seller can open without entering one.
 */
const opening = {
  cashCent: withMessage('请输入正确的备用金', optional(cents, 0)),
  remark: optional(text(200)),
}

function open({ scope, user, read }: Call) {
  const { cashCent: floatCent, remark } = read(opening)
  const { userId, realName: operatorName } = user
  // A user may have only one open shift, because sales are assigned to the one `openShiftOf`
  // finds.
  if (openShiftOf(scope, userId)) refuse('已有未交班的班次，请先交班', ALREADY_OPEN)
  const first = shiftNoOf(userId, scope.day())
  let shiftNo = first
  // Shift numbers are the keys of the book, so a second shift on the same day needs a new one. If
  // B270101-03 is taken, B270101-03-2 is tried, then B270101-03-3, until one is free.
  for (let turn = 2; shifts(scope).find(shiftNo); turn++) shiftNo = `${first}-${turn}`
  const beginTime = scope.now()
  return summaryOf(scope, shifts(scope).add({ shiftNo, userId, operatorName, beginTime, floatCent, remark }))
}

const handover = {
  handoverCent: withMessage('请输入正确的实交现金', optional(cents, 0)),
  remark: optional(text(200)),
}

/**
 * Ends the caller's own open shift; no shift number is taken from the input.
 */
function close({ scope, user, read }: Call) {
  const { handoverCent, remark } = read(handover)
  const shift = openShiftOf(scope, user.userId) ?? refuse('当前没有未交班的班次')
  const { cashCent, saleAmountCent } = summaryOf(scope, shift)
  // Positive when there is too much cash, negative when some is missing: 59500 handed over against
  // 60000 expected gives -500. A missing handover amount counts as 0, so all the expected cash is
  // then reported as short.
  const diffCent = handoverCent - cashCent
  // Setting endTime is what ends the shift. The opening remark is kept unless a new one is given.
  Object.assign(shift, { endTime: scope.now(), diffCent, remark: remark ?? shift.remark })
  // A difference doesn't stop the closing; it is stored and named in the tip. The sign is put into
  // words, so the amount is shown without it.
  const verdict = diffCent
    ? `${diffCent > 0 ? '长款' : '短款'} ${yuanOf(Math.abs(diffCent))} 元，请核对原因`
    : '账实相符'
  return { tip: `交班完成，${verdict}`, saleAmountCent, diffCent }
}

/**
 * Having no open shift is a normal answer here, not a refusal as in `close`.
 */
function current({ scope, user }: Call) {
  const shift = openShiftOf(scope, user.userId)
  return shift ? summaryOf(scope, shift) : { onDuty: false, tip: '当前未开班，开班后才能售票' }
}

/** Sellers see their own shifts. Users with the permission for the shift page see all. */
const history = ({ scope, user, hasRight, query }: Call) =>
  shifts(scope)
    .where(
      (shift) =>
        (hasRight('menu:ticket:shift') || shift.userId === user.userId) &&
        (!query.date || formatDateTime(shift.beginTime).startsWith(query.date)),
    )
    .sort((a, b) => b.beginTime - a.beginTime)
    .slice(0, 60)
    .map((shift) => summaryOf(scope, shift))

/**
 * The counter roles and holders of the page permission share these routes; `history` then narrows
 * the rows for those without the permission. Only the two routes that change the book are wrapped
 * in `once`.
 */
export const shiftArea: Area = allow([...COUNTER_ROLES, 'menu:ticket:shift'], {
  'POST /api/v1/shift/open': once(open),
  'POST /api/v1/shift/close': once(close),
  'GET /api/v1/shift/current': current,
  'GET /api/v1/shift/history': history,
})
