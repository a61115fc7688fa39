import type { Cents } from '@/core/lib/money'
import { ENDED_PASS_STATUSES, PASS_STATUS, type AnnualPassRecord } from '@/core/records/annualPasses'
import { fromTable } from '@/core/records/common'

const PROGRESS = ['PENDING_PAY', 'ISSUING', 'ACTIVE', 'PARTIAL_USED', 'USED_UP', 'EXPIRED'] as const

/** The steps from payment to the last visit. A pass in another state, such as "FROZEN", has reached none. */
export const stepsOf = (status: string) =>
  // Without "EXPIRED", which is no step, but means that all steps are over.
  PROGRESS.slice(0, 5).map((step, index) => ({
    label: PASS_STATUS[step],
    isReached: index <= PROGRESS.findIndex((one) => one === status),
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

/** Whether a pass can't be used any more, so that the visitor may buy a new one. */
export const hasEnded = ({ status, prevStatusText, validEnd }: AnnualPassRecord, today: string): boolean =>
  (!!validEnd && validEnd < today) ||
  ENDED_PASS_STATUSES.some(
    // For a frozen pass, the service returns the earlier state only as text.
    (ended) => ended === status || (status === 'FROZEN' && PASS_STATUS[ended] === prevStatusText),
  )

const SINGLE_TICKET_CENT = 9800

/** What the visits cost with single tickets, and how much a pass saves. */
export const compareCosts = (visits: number, passCent: Cents) => ({
  ticketsCent: SINGLE_TICKET_CENT * visits,
  savedCent: Math.max(0, SINGLE_TICKET_CENT * visits - passCent),
})
