import { orderApi } from '@/core/api/orders'
import type { OrderQuery, OrderQueryField, TicketOrder } from '@/core/records/orders'
import { useLoad } from '@/core/use/load'

const MAX_RESULTS = 50

/** Finds ticket orders by one of their numbers, or by the visitor. After a failure, the orders found before stay. */
export function useOrderSearch() {
  let latestQuery: OrderQuery = { limit: MAX_RESULTS }
  const {
    data: orders,
    busy,
    failure,
    reload,
  } = useLoad(() => orderApi.query(latestQuery), {
    initial: [],
    immediate: false,
    failed: '检索失败',
  })

  /** Returns the orders. Returns undefined after a failure, or if a newer search has begun meanwhile. */
  async function search(field: OrderQueryField, value: string): Promise<TicketOrder[] | undefined> {
    const query = { limit: MAX_RESULTS, [field]: value }
    latestQuery = query
    await reload()
    const isLatest = query === latestQuery && !busy.value
    return isLatest && !failure.value ? orders.value : undefined
  }

  return { orders, busy, failure, search }
}
