import { isRefusal } from '@/core/http'
import { ecOrderApi } from '@/core/api/ec/orders'
import type { EcOrder } from '@/core/records/ec/orders'
import { toast, useLoad } from '@/visitor/ui'

interface Options {
  immediate?: boolean
  /** Loads what is shown together with the order. */
  loadRelated?: (order: EcOrder) => Promise<unknown>
}

/**
 * Loads an order of the visitor. If the service has no such order, `order` stays undefined. `failure` is set
 * only after errors that may disappear on another try.
 */
export function useOrder(orderNo: string, { immediate, loadRelated }: Options = {}) {
  const {
    data: order,
    busy,
    failure,
    reload,
  } = useLoad<EcOrder | undefined>(
    async (_, isNewest): Promise<EcOrder | undefined> => {
      try {
        const reply = await ecOrderApi.detail(orderNo)
        await loadRelated?.(reply)
        return reply
      } catch (error) {
        if (!isRefusal(error)) throw error
        if (isNewest()) toast(error.msg, 'error')
        return order.value
      }
    },
    { initial: undefined, failed: '加载订单失败', immediate },
  )
  return { order, busy, failure, reload }
}
