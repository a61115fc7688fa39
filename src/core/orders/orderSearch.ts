import { orderApi } from '@/core/api/orders'
import type { OrderQuery, OrderQueryField, TicketOrder } from '@/core/records/orders'
import { useLoad } from '@/core/use/load'

const MOST_HITS = 50

/** Finds ticket orders by one of their numbers or by a person. A failure keeps the orders found before. */
export function useOrderSearch() {
  let asked: OrderQuery = { limit: MOST_HITS }
  const {
    data: orders,
    busy,
    failure,
    reload,
  } = useLoad(() => orderApi.query(asked), {
    initial: [],
    immediate: false,
    failed: '检索失败',
  })

  /** The orders found; nothing after a failure, or when a newer search has taken over. */
  async function search(field: OrderQueryField, value: string): Promise<TicketOrder[] | undefined> {
    const query = { limit: MOST_HITS, [field]: value }
    asked = query
    await reload()
    return query === asked && !busy.value && !failure.value ? orders.value : undefined
  }

  return { orders, busy, failure, search }
}
