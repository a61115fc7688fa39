/* The state of an order, or of one shop's part of it, derived from its tickets, uses and parcels. */
import type { Scope } from '../../core/world'
import { lastDayOf, type Order } from '../../orders/orderBook'
import { defaultAddressOf } from '../visitors/addressBook'
import { hasArrived, type Parcel, type Receiver } from './parcels'
import { needsShipping, EC_ORDER_STATUS_CODES, type ShopLine, type ShopOrder } from './shopOrders'
import { ticketsOf } from './shopSales'

/** The lines that each action can still change; `read` includes all. */
const IS_OPEN = {
  read: () => true,
  send: (line) => needsShipping(line) && !line.parcel && !line.refundTime,
  use: (line) => !needsShipping(line) && !line.ticketOrder && !line.useTime && !line.refundTime,
  refund: (line) => !line.ticketOrder && !line.useTime && !line.refundTime,
} satisfies Record<string, (line: ShopLine) => boolean>

/**
 * The lines of an order for an action, with `sellers` only theirs. Tickets are missing from `use` and `refund`: the
 * gate and the ticket window handle them by their own rules.
 */
export const linesFor = (
  { lines }: Pick<ShopOrder, 'lines'>,
  action: keyof typeof IS_OPEN,
  sellers?: Array<number | null>,
): ShopLine[] =>
  lines.filter((line) => IS_OPEN[action](line) && (!sellers || sellers.includes(line.merchantId)))

/** Lines that were sent together share a parcel, which is returned once. */
export const parcelsOf = (lines: ShopLine[]): Parcel[] => [
  ...new Set(lines.flatMap(({ parcel }) => parcel ?? [])),
]

/** The buyer's default address, which is stored with the order and no longer changes after the payment. */
export function receiverOf(scope: Scope, order: ShopOrder): Receiver | undefined {
  if (!order.lines.some(needsShipping)) return undefined
  const address = order.receiver && order.payTime ? undefined : defaultAddressOf(scope, order.userId)
  if (address) {
    const { receiverName: name, receiverPhone: phone, fullAddress } = address
    order.receiver = { name, phone, address: fullAddress }
  }
  return order.receiver
}

const isKept = ({ refundTime }: ShopLine): boolean => !refundTime

function sendingStateOf(scope: Scope, lines: ShopLine[]): number | undefined {
  const goods = lines.filter(needsShipping)
  if (!goods.length) return undefined
  if (linesFor({ lines }, 'send').length) return EC_ORDER_STATUS_CODES.toShip
  const isDone = parcelsOf(goods).every((parcel) => hasArrived(parcel, scope.now()))
  return isDone ? EC_ORDER_STATUS_CODES.done : EC_ORDER_STATUS_CODES.shipped
}

/** Whether one of its tickets can still be used. */
const opensGate = (scope: Scope, order: Order): boolean =>
  lastDayOf(order) >= scope.day() && order.tickets.some(({ refunded, usedCount }) => !refunded && !usedCount)

/**
 * A buyer needs the code first, so items to use come before parcels. A merchant, who passes its own lines as
 * `part`, has to ship goods first.
 */
export function stateOf(
  scope: Scope,
  order: ShopOrder,
  part?: ShopLine[],
): { status: number; verified: boolean } {
  const { status } = order
  const all = part ?? order.lines
  const lines = all.filter(isKept)
  if (all.length && !lines.length) return { status: EC_ORDER_STATUS_CODES.refunded, verified: false }
  const tickets = ticketsOf(scope, lines)
  const toUse = linesFor({ lines }, 'use').length > 0 || tickets.some((ticket) => opensGate(scope, ticket))
  const isUsed = tickets.some((ticket) => ticket.tickets.some(({ usedCount }) => usedCount > 0))
  const verified = !toUse && (isUsed || lines.some(({ useTime }) => useTime))

  if (status !== EC_ORDER_STATUS_CODES.toUse) return { status, verified }
  const sending = sendingStateOf(scope, lines)
  const mustShipFirst = part && sending === EC_ORDER_STATUS_CODES.toShip
  if (toUse && !mustShipFirst) return { status: EC_ORDER_STATUS_CODES.toUse, verified }
  return {
    status: sending ?? (verified ? EC_ORDER_STATUS_CODES.verified : EC_ORDER_STATUS_CODES.done),
    verified,
  }
}
