import type { Cents } from '@/core/lib/money'
import { PASS_OVER, PASS_STATUS, type AnnualPassRecord } from '@/core/records/annualPasses'
import { fromTable } from '@/core/records/common'

const PROGRESS = ['PENDING_PAY', 'ISSUING', 'ACTIVE', 'PARTIAL_USED', 'USED_UP', 'EXPIRED'] as const

/** The steps on the way of a pass. A pass that has left that way, such as a frozen one, has reached none. */
export const stepsOf = (status: string) =>
  PROGRESS.slice(0, 5).map((step, at) => ({
    label: PASS_STATUS[step],
    isReached: at <= PROGRESS.findIndex((one) => one === status),
    isCurrent: step === status,
  }))

/** How much of a limited pass is used, in whole per cent. */
export const usedPercent = ({ usedTimes = 0, totalTimes }: AnnualPassRecord): number =>
  totalTimes ? Math.min(100, Math.round((usedTimes / totalTimes) * 100)) : 0

const TONES = {
  ACTIVE: 'good',
  PARTIAL_USED: 'good',
  ISSUING: 'warn',
  PENDING_PAY: 'warn',
  MANUAL: 'bad',
  REFUNDING: 'bad',
} as const

export const toneOf = (status: string) => fromTable(TONES, status) ?? 'rest'

export const isRefundable = ({ status }: AnnualPassRecord): boolean =>
  ['PENDING_PAY', 'ISSUING', 'ACTIVE', 'PARTIAL_USED'].includes(status)

/** Whether it lets nobody in any more, so that a new one makes sense. */
export const isOver = ({ status, prevStatusText, validEnd }: AnnualPassRecord, today: string): boolean =>
  (!!validEnd && validEnd < today) ||
  PASS_OVER.some(
    // What a frozen pass was before is told in words only.
    (over) => over === status || (status === 'FROZEN' && PASS_STATUS[over] === prevStatusText),
  )

const SINGLE_TICKET_CENT = 9800

/** What so many visits cost with single tickets, and how much less with a pass; in cents. */
export const compare = (visits: number, passCent: Cents) => ({
  ticketsCent: SINGLE_TICKET_CENT * visits,
  savedCent: Math.max(0, SINGLE_TICKET_CENT * visits - passCent),
})
