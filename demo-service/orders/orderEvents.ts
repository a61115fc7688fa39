import { platformWide, perScope, type Scope } from '../core/world'
import type { Order } from './orderBook'

/**
 * Events of ticket orders, for other subjects that react to them. `areas.ts` lists the listeners:
 *
 *     export const shopOrderListener: OrderListener = {
 *       refunded(scope, order, amountCent) { … },
 *     }
 */
export interface OrderListener {
  /** A simulated visitor tries to buy the order, which isn't stored yet. */
  attempted?(scope: Scope, order: Order): void
  paid?(scope: Scope, order: Order): void
  refunded?(scope: Scope, order: Order, amountCent: number): void
  /** Replaced by a new order. `refunded` isn't called for its tickets. */
  exchanged?(scope: Scope, order: Order, newOrder: Order): void
  /** Cancelled by its buyer, or not paid in time. */
  cancelled?(scope: Scope, order: Order): void
}

const listeners = platformWide(perScope((): OrderListener[] => []))

export function addOrderListeners(scope: Scope, added: OrderListener[]): void {
  listeners(scope).push(...added)
}

type Events = Required<OrderListener>

/** Calls the listeners of an event: `notifyOrderListeners('refunded', scope, order, amountCent)`. */
export function notifyOrderListeners<Name extends keyof Events>(
  name: Name,
  ...args: Parameters<Events[Name]>
): void {
  for (const listener of listeners(args[0])) {
    const handler = listener[name] as ((...args: Parameters<Events[Name]>) => void) | undefined
    handler?.apply(listener, args)
  }
}
