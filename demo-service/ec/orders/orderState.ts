/* How far an order has come, and each shop's part of it: that follows from its tickets, uses and parcels. */
import type { Scope } from '../../core/world'
import { lastDayOf, type Order } from '../../orders/orderBook'
import { defaultAddressOf } from '../visitors/addressBook'
import { hasArrived, type Parcel, type Receiver } from './parcels'
import { isForGate, isSent, isTicket, SHOP_STATUS, type ShopLine, type ShopOrder } from './shopOrders'
import { ticketsOf } from './shopSales'

/** What a merchant has sold of an order; without one, all of it. */
export const linesOf = ({ lines }: ShopOrder, merchantId?: number): ShopLine[] =>
  merchantId ? lines.filter((line) => line.merchantId === merchantId) : lines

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

/** Whether something in it is used up by the whole order, and no ticket for the gate. */
const hasExperience = (order: ShopOrder, lines: ShopLine[]): boolean =>
  lines.some((line) => !isSent(line) && !isForGate(line, order))

export const hasUnusedExperience = (order: ShopOrder, lines = order.lines): boolean =>
  !order.verifyTime && hasExperience(order, lines.filter(isKept))

function sendingStateOf(scope: Scope, lines: ShopLine[]): number | undefined {
  const goods = lines.filter(isSent)
  if (!goods.length) return undefined
  if (goods.some(({ parcel }) => !parcel)) return SHOP_STATUS.toShip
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
  if (all.length && !lines.length) {
    return { status: SHOP_STATUS.refunded, verified: !!order.verifyTime && hasExperience(order, all) }
  }
  const tickets = lines.some(isTicket) ? ticketsOf(scope, order) : []
  const toUse = hasUnusedExperience(order, lines) || tickets.some((ticket) => opensGate(scope, ticket))
  const isUsed = tickets.some((ticket) => ticket.tickets.some(({ usedCount }) => usedCount > 0))
  const verified = !toUse && (isUsed || (!!order.verifyTime && hasExperience(order, lines)))

  if (status !== SHOP_STATUS.toUse && status !== SHOP_STATUS.toShip) return { status, verified }
  const sending = sendingStateOf(scope, lines)
  if (toUse && !(part && sending === SHOP_STATUS.toShip)) return { status: SHOP_STATUS.toUse, verified }
  return { status: sending ?? (verified ? SHOP_STATUS.verified : SHOP_STATUS.done), verified }
}
