/*
 * Orders tell what happens to them; whoever has a share in one listens:
 *
 *     whenOrder('refunded', (scope, { order, amountCent }) => { … })
 */
import type { Scope } from '../core/world'
import type { Order } from './orderBook'

export interface OrderNews {
  paid: { order: Order }
  refunded: { order: Order; amountCent: number }
  /** Another order has taken its place. Its tickets were given back for that, which isn't told as a refund. */
  exchanged: { order: Order; fresh: Order }
  /** It was given up, or not paid in time. */
  cancelled: { order: Order }
}

type Listener<What extends keyof OrderNews> = (scope: Scope, news: OrderNews[What]) => void

const listeners: { [What in keyof OrderNews]: Array<Listener<What>> } = {
  paid: [],
  refunded: [],
  exchanged: [],
  cancelled: [],
}

export function whenOrder<What extends keyof OrderNews>(what: What, listen: Listener<What>): void {
  listeners[what].push(listen)
}

export function announce<What extends keyof OrderNews>(
  scope: Scope,
  what: What,
  news: OrderNews[What],
): void {
  for (const listen of listeners[what]) listen(scope, news)
}
