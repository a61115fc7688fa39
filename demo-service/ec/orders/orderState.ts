/* How far an order has come, and each shop's part of it: that follows from its tickets, uses and parcels. */
import type { Scope } from '../../core/world'
import { lastDayOf, type Order } from '../../orders/orderBook'
import { defaultAddressOf } from '../visitors/addressBook'
import { hasArrived, type Parcel, type Receiver } from './parcels'
import { isSent, SHOP_STATUS, type ShopLine, type ShopOrder } from './shopOrders'
import { ticketsOf } from './shopSales'

/** With which lines something can still be done; whoever reads, reads all. */
const IS_OPEN = {
  read: () => true,
  send: (line) => isSent(line) && !line.parcel && !line.refundTime,
  use: (line) => !isSent(line) && !line.ticketOrder && !line.useTime && !line.refundTime,
  refund: (line) => !line.ticketOrder && !line.useTime && !line.refundTime,
} satisfies Record<string, (line: ShopLine) => boolean>

/**
 * The lines of an order that an action of somebody touches: nobody's beside those of the sellers for whom they
 * act. Tickets for the gate are used and refunded by rules of their own.
 */
export const linesFor = (
  { lines }: Pick<ShopOrder, 'lines'>,
  action: keyof typeof IS_OPEN,
  sellers?: Array<number | null>,
): ShopLine[] =>
  lines.filter((line) => IS_OPEN[action](line) && (!sellers || sellers.includes(line.merchantId)))

/** The parcels of some lines of an order. */
export const parcelsOf = (lines: ShopLine[]): Parcel[] => [
  ...new Set(lines.flatMap(({ parcel }) => parcel ?? [])),
]

/** Where the parcels go: to the buyer's default address. What the buyer saw last before paying stays. */
export function receiverOf(scope: Scope, order: ShopOrder): Receiver | undefined {
  if (!order.lines.some(isSent)) return undefined
  const address = order.receiver && order.payTime ? undefined : defaultAddressOf(scope, order.userId)
  if (address) {
    const { receiverName: name, receiverPhone: phone, fullAddress } = address
    order.receiver = { name, phone, address: fullAddress }
  }
  return order.receiver
}

const isKept = ({ refundTime }: ShopLine): boolean => !refundTime

function sendingStateOf(scope: Scope, lines: ShopLine[]): number | undefined {
  const goods = lines.filter(isSent)
  if (!goods.length) return undefined
  if (linesFor({ lines }, 'send').length) return SHOP_STATUS.toShip
  const isDone = parcelsOf(goods).every((parcel) => hasArrived(parcel, scope.now()))
  return isDone ? SHOP_STATUS.done : SHOP_STATUS.shipped
}

/** Whether somebody can still come with one of its tickets. */
const opensGate = (scope: Scope, order: Order): boolean =>
  lastDayOf(order) >= scope.day() && order.tickets.some(({ refunded, usedCount }) => !refunded && !usedCount)

/**
 * The buyer of several things first needs the code for what is to be used. A merchant, who asks for its own
 * lines only, first has to send what goes by courier.
 */
export function stateOf(
  scope: Scope,
  order: ShopOrder,
  part?: ShopLine[],
): { status: number; verified: boolean } {
  const { status } = order
  const all = part ?? order.lines
  const lines = all.filter(isKept)
  if (all.length && !lines.length) return { status: SHOP_STATUS.refunded, verified: false }
  const tickets = ticketsOf(scope, lines)
  const toUse = linesFor({ lines }, 'use').length > 0 || tickets.some((ticket) => opensGate(scope, ticket))
  const isUsed = tickets.some((ticket) => ticket.tickets.some(({ usedCount }) => usedCount > 0))
  const verified = !toUse && (isUsed || lines.some(({ useTime }) => useTime))

  if (status !== SHOP_STATUS.toUse) return { status, verified }
  const sending = sendingStateOf(scope, lines)
  if (toUse && !(part && sending === SHOP_STATUS.toShip)) return { status: SHOP_STATUS.toUse, verified }
  return { status: sending ?? (verified ? SHOP_STATUS.verified : SHOP_STATUS.done), verified }
}
