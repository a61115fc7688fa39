import type { Id } from '@/core/records/common'
import type { RepairOrder, RepairOrderStatus } from '@/core/records/repairs'
import { showNotice } from '@/core/ui/actions'
import { useOnce } from '@/core/use/once'
import { REPAIR_STATUS } from '../shared/repairStatus'

/** Reloads the list on the screen and returns it. */
export type ReloadOrders = () => Promise<RepairOrder[]>

/** A step may have more fields. All of them together identify its request. */
interface Step {
  content: string | null
  /** Status of the order after the step. A progress report doesn't change it. */
  to: RepairOrderStatus
}

/** Counts the log entries that contain the text of a step. The service may add text of its own to an entry. */
const countInLog = ({ logs = [] }: RepairOrder, { content }: Step) =>
  logs.filter(
    (entry) => entry.operatorRole === 'MAINTAINER' && (!content || entry.content?.includes(content)),
  ).length

/** The last step sent for each order. Once the order contains it, the next click is a new request. */
const lastSteps = new Map<Id, { about: string; isSaved: (order: RepairOrder) => boolean }>()

/**
 * Reports one step of a repair. Responses are often lost where repairers work. The order itself then shows
 * whether the step was saved.
 */
export function useRepairStep(reloadOrders: ReloadOrders) {
  const { once, isResultUnknown } = useOnce()

  const reportStep = async (
    order: RepairOrder,
    step: Step,
    send: () => Promise<unknown>,
  ): Promise<boolean> => {
    const { orderId, orderNo, logs = [] } = order
    const isProgressReport = step.to === order.status

    const isSaved = (now: RepairOrder): boolean => {
      if (isProgressReport) return countInLog(now, step) > countInLog(order, step)
      const hasReachedStatus = now.status >= step.to && now.status !== REPAIR_STATUS.cancelled
      return hasReachedStatus || now.finishTime !== order.finishTime
    }

    const lastStep = lastSteps.get(orderId)
    const about = lastStep && !lastStep.isSaved(order) ? lastStep.about : `${orderNo} ${logs.length}`
    lastSteps.set(orderId, { about, isSaved })

    const done = await once({
      request: { orderId, ...step, about }, // The same text in a later repair round is a new request.
      about,
      send,
      isDone: async () => {
        const now = (await reloadOrders()).find((one) => one.orderId === orderId)
        if (!now || !isSaved(now)) return false
        // An order back in its old status was rejected since then, so the step must be repeated.
        return isProgressReport || now.status !== order.status
      },
      failed: '提交失败',
      // A colleague may have changed the order, so the list is reloaded.
      showMessage: (sentence) => {
        void Promise.allSettled([showNotice(sentence), reloadOrders()])
      },
    })
    return !!done
  }

  return { reportStep, isResultUnknown }
}
