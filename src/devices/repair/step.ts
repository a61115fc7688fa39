import type { RepairOrder } from '@/core/records/repairs'
import { inform } from '@/core/use/actions'
import { useOnce } from '@/core/use/once'

/** Reads the list afresh and shows it. */
export type Reread = () => Promise<RepairOrder[]>

const stepsOf = ({ logs = [] }: RepairOrder) =>
  logs.filter(({ operatorRole }) => operatorRole === 'MAINTAINER').length

/**
 * Takes one step of an order. Where repairers work the network is weak: when nobody answers, the order's log
 * says whether the step was taken.
 */
export function useStep(reread: Reread) {
  const { once, unsure } = useOnce()

  const take = async (order: RepairOrder, request: object, send: () => Promise<unknown>): Promise<boolean> =>
    !!(await once({
      request: { orderId: order.orderId, ...request },
      about: order.orderNo,
      send,
      isDone: async () => {
        const now = (await reread()).find(({ orderId }) => orderId === order.orderId)
        return !!now && stepsOf(now) > stepsOf(order)
      },
      failed: '提交失败',
      // Somebody else may have moved the order on: the list shows where it stands now.
      tell: (sentence) => void Promise.allSettled([inform(sentence), reread()]),
    }))

  return { take, unsure }
}
