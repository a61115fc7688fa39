import { platformWide, remembered, type Scope } from '../core/world'
import type { Order } from './orderBook'

/**
 * Orders tell what happens to them, and whoever has a share in one listens. `areas.ts` lists the listeners:
 *
 *     export const shopOrderListener: OrderListener = {
 *       refunded(scope, order, amountCent) { … },
 *     }
 */
export interface OrderListener {
  /** A stranger would like to buy this now. */
  wanted?(scope: Scope, order: Order): void
  paid?(scope: Scope, order: Order): void
  refunded?(scope: Scope, order: Order, amountCent: number): void
  /** A new order took its place. Its tickets were given back for that, which isn't told as a refund. */
  exchanged?(scope: Scope, order: Order, fresh: Order): void
  /** Given up, or not paid in time. */
  cancelled?(scope: Scope, order: Order): void
}

const listeners = platformWide(remembered((): OrderListener[] => []))

export const listenToOrders = (scope: Scope, all: OrderListener[]) => void listeners(scope).push(...all)

type News = Required<OrderListener>

/** `announce('refunded', scope, order, amountCent)` */
export function announce<What extends keyof News>(what: What, ...news: Parameters<News[What]>): void {
  for (const listener of listeners(news[0])) {
    const hear = listener[what] as ((...news: Parameters<News[What]>) => void) | undefined
    hear?.apply(listener, news)
  }
}
