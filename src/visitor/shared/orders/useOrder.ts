import { isRefusal } from '@/core/http'
import { ecOrderApi } from '@/core/api/ec/orders'
import type { EcOrder } from '@/core/records/ec/orders'
import { toast, useLoad } from '@/visitor/ui'

interface Options {
  immediate?: boolean
  /** Loads what is shown together with the order. */
  beside?: (order: EcOrder) => Promise<unknown>
}

/**
 * One order of the visitor. That the service has no such order is an answer and leaves `order` empty;
 * `failure` is for a load that can be tried again.
 */
export function useOrder(orderNo: string, { immediate, beside }: Options = {}) {
  const {
    data: order,
    busy,
    failure,
    reload,
  } = useLoad<EcOrder | undefined>(
    async (_, isNewest): Promise<EcOrder | undefined> => {
      try {
        const reply = await ecOrderApi.detail(orderNo)
        await beside?.(reply)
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
