import type { Id } from '@/core/records/common'
import type { RepairOrder, RepairOrderStatus } from '@/core/records/repairs'
import { inform } from '@/core/ui/actions'
import { useOnce } from '@/core/use/once'

/** Reads the list afresh and shows it. */
export type Reread = () => Promise<RepairOrder[]>

interface Step {
  content: string | null
  /** Where the order stands afterwards. */
  to: RepairOrderStatus
}

/** A word in between moves nothing: only the log has it, perhaps among words of the service's. */
const timesIn = ({ logs = [] }: RepairOrder, { content }: Step) =>
  logs.filter(
    (entry) => entry.operatorRole === 'MAINTAINER' && (!content || entry.content?.includes(content)),
  ).length

const CANCELLED = 5

/** The last press for each order. Once the list shows its step, the next press has nothing to do with it. */
const pressed = new Map<Id, { about: string; isIn: (order: RepairOrder) => boolean }>()

/**
 * Takes one step of an order. Where repairers work the network is weak: when nobody answers, the order itself
 * says whether the step was taken.
 */
export function useStep(reread: Reread) {
  const { once, unsure } = useOnce()

  const take = async (order: RepairOrder, step: Step, send: () => Promise<unknown>): Promise<boolean> => {
    const { orderId, orderNo, logs = [] } = order
    const before = pressed.get(orderId)
    const about = before && !before.isIn(order) ? before.about : `${orderNo} ${logs.length}`
    const isIn = (now: RepairOrder) =>
      step.to === order.status
        ? timesIn(now, step) > timesIn(order, step)
        : now.finishTime !== order.finishTime || (now.status >= step.to && now.status !== CANCELLED)
    pressed.set(orderId, { about, isIn })
    return !!(await once({
      request: { orderId, ...step, about }, // The same words in a later round are another request.
      about,
      send,
      isDone: async () => {
        const now = (await reread()).find((one) => one.orderId === orderId)
        // Back where it began, the order was sent back since, and the step has to be taken once more.
        return !!now && isIn(now) && (step.to === order.status || now.status !== order.status)
      },
      failed: '提交失败',
      // Somebody else may have moved the order on: the list shows where it stands now.
      tell: (sentence) => void Promise.allSettled([inform(sentence), reread()]),
    }))
  }

  return { take, unsure }
}
