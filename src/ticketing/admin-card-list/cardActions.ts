import type { MemberCardRecord } from '@/core/records/cards'

type State = Pick<MemberCardRecord, 'activateStatus' | 'refundStatus' | 'status'>

export type CardAction = 'activate' | 'refund' | 'freeze' | 'unfreeze'

/** What can be done with a card in its state, whoever may do it. */
export function actionsOf({ activateStatus, refundStatus, status }: State): CardAction[] {
  if (refundStatus === 1) return []
  const isNew = activateStatus === 0
  const actions: Array<[CardAction, boolean]> = [
    ['activate', isNew && status === 1],
    ['refund', isNew],
    ['freeze', status === 1],
    ['unfreeze', status === 0],
  ]
  return actions.filter(([, offered]) => offered).map(([action]) => action)
}
