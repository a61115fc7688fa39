/* What goes back of a paid order: all at once in the shop, or ticket by ticket at the window. */
import { refuse } from '../../core/refusal'
import type { Scope } from '../../core/world'
import { accountOf, move, type Deduction } from '../../memberAccounts/memberBook'
import { STATUS as TICKET_STATUS, type Order } from '../../orders/orderBook'
import type { OrderListener } from '../../orders/orderNews'
import { giveBack, isSpent, refundableCent } from '../../refunds/refundBook'
import { linesFor } from './orderState'
import { changeStock, release, SHOP_STATUS, shopOrders, ticketNumbersOf, type ShopOrder } from './shopOrders'
import { extrasOf, paidCentOf, ticketsOf } from './shopSales'

/** What the window exchanged, it settled in cash: that goes back there. */
const wasExchanged = ({ payMethod }: Order): boolean => payMethod === 'cash'

const isReturnable = (scope: Scope, ticket: Order): boolean =>
  ticket.bookDate >= scope.day() &&
  !wasExchanged(ticket) &&
  ticket.tickets.some((one) => !one.refunded && !isSpent(scope, one))

/** What a refund would give back now. */
export const returnableCent = (scope: Scope, order: ShopOrder): number =>
  ticketsOf(scope, order.lines)
    .filter((ticket) => isReturnable(scope, ticket))
    .reduce((sum, ticket) => sum + refundableCent(scope, ticket), paidCentOf(linesFor(order, 'refund')))

/** Who has bought nothing but tickets gets all of them back here, or goes to the window. */
function mustBeWhole(scope: Scope, tickets: Order[]): void {
  if (tickets.some((ticket) => refundableCent(scope, ticket) < ticket.amountCent)) {
    refuse('部分门票已使用或已退，其余的请到售票窗口退')
  }
  if (tickets.some((ticket) => ticket.bookDate < scope.day())) refuse('游玩日期已过，不能退票')
  if (tickets.some(wasExchanged)) refuse('该票已在窗口换票，请到售票窗口退')
}

/** Gives back what nobody has used. What stays of the order goes on. */
export function refundShopOrder(scope: Scope, order: ShopOrder, reason: string, time = scope.now()): void {
  const goods = linesFor(order, 'refund')
  const tickets = ticketsOf(scope, order.lines)
  if (!goods.length) mustBeWhole(scope, tickets)
  returnToMember(scope, order, paidCentOf(goods))
  for (const line of goods) {
    changeStock(scope, line, line.quantity)
    line.refundTime = time
  }
  order.status = SHOP_STATUS.toUse
  for (const ticket of tickets.filter((one) => isReturnable(scope, one))) {
    giveBack(scope, ticket, { amountCent: refundableCent(scope, ticket), type: 'FULL', reason })
  }
  endOnceReturned(scope, order)
}

/** A coupon stays spent as long as something bought with it does. */
function endOnceReturned(scope: Scope, order: ShopOrder): void {
  const isOver =
    extrasOf(order.lines).every(({ refundTime }) => refundTime) &&
    ticketsOf(scope, order.lines).every(({ status }) => status === TICKET_STATUS.refunded)
  if (order.status === SHOP_STATUS.refunded || !isOver) return
  release(scope, order)
  order.status = SHOP_STATUS.refunded
}

/** Takes a sum out of what the member account gave: points first, gift money last. */
function splitDeduction(order: ShopOrder, amountCent: number): Deduction | undefined {
  const { deduction } = order
  if (!deduction) return undefined
  const pointUsed = Math.min(deduction.pointUsed, amountCent)
  const principalCent = Math.min(deduction.principalCent, amountCent - pointUsed)
  const giftCent = Math.min(deduction.giftCent, amountCent - pointUsed - principalCent)
  order.deduction = {
    pointUsed: deduction.pointUsed - pointUsed,
    principalCent: deduction.principalCent - principalCent,
    giftCent: deduction.giftCent - giftCent,
  }
  return { pointUsed, principalCent, giftCent }
}

/** The member account gets back what it gave; the payment side sees to the rest. */
function returnToMember(scope: Scope, order: ShopOrder, amountCent: number): void {
  const account = accountOf(scope, order.userId)
  const part = splitDeduction(order, amountCent)
  if (account && part) move(scope, account, part, order.orderNo, -1)
}

const shopOrderOf = (scope: Scope, ticket: Order) =>
  shopOrders(scope).where(({ lines }) => ticketNumbersOf(lines).includes(ticket.orderNo))[0]

/** What becomes of a ticket at the counter becomes of it in the shop too. */
export const shopOrderListener: OrderListener = {
  /** The visitor's order and code page stand for the new ticket. */
  exchanged(scope, old, fresh) {
    const order = shopOrderOf(scope, old)
    if (!order) return
    const line = order.lines.find(({ ticketOrder }) => ticketOrder === old.orderNo)!
    Object.assign(line, { ticketOrder: fresh.orderNo, productName: `${fresh.ticketTypeName}（窗口换票）` })
    // What the counter settled its own way goes back that way, not to the member account as well.
    if (fresh.payMethod !== old.payMethod) splitDeduction(order, old.amountCent)
  },

  /** The member account that paid for a ticket gets its money back; once nothing is left, the coupon too. */
  refunded(scope, ticket, amountCent) {
    const order = shopOrderOf(scope, ticket)
    if (!order || order.status === SHOP_STATUS.refunded) return
    if (ticket.payMethod !== 'cash') returnToMember(scope, order, amountCent)
    endOnceReturned(scope, order)
  },
}
