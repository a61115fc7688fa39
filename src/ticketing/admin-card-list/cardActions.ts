import type { MemberCardRecord } from '@/core/records/cards'

type State = Pick<MemberCardRecord, 'activateStatus' | 'refundStatus' | 'status'>

export type CardAction = 'activate' | 'refund' | 'freeze' | 'unfreeze'

/** Card statuses. The other two are "frozen by the service" and "refunded". */
const REPORTED_LOST = 0
const NORMAL = 1

/** Actions that the state of a card allows, regardless of permissions. */
export function actionsOf({ activateStatus, refundStatus, status }: State): CardAction[] {
  if (refundStatus === 1) return []
  const isNew = activateStatus === 0
  const actions: Array<[CardAction, isAllowed: boolean]> = [
    ['activate', isNew && status === NORMAL],
    ['refund', isNew],
    ['freeze', status === NORMAL],
    ['unfreeze', status === REPORTED_LOST],
  ]
  return actions.filter(([, isAllowed]) => isAllowed).map(([action]) => action)
}
