import type { CardQuery, CardSaleChannel, CardStatus } from '@/core/records/cards'
import type { CardKind } from '@/core/records/tickets'

/** Values of the filter inputs. A cleared input is empty, null or undefined. */
export interface CardFilter {
  keyword: string
  cardKind?: CardKind
  activateStatus?: number
  status?: CardStatus
  saleChannel?: CardSaleChannel
  channelId: string
  purchaseDays: [from: string, to: string] | null
}

export const noFilter = (): CardFilter => ({ keyword: '', channelId: '', purchaseDays: null })

/** Leaves out empty filters. The code 0 is a selection, so it is kept. */
export const queryOf = (filter: CardFilter): CardQuery => ({
  keyword: filter.keyword.trim() || undefined,
  cardKind: filter.cardKind || undefined,
  activateStatus: filter.activateStatus ?? undefined,
  status: filter.status ?? undefined,
  saleChannel: filter.saleChannel || undefined,
  channelId: filter.channelId.trim() || undefined,
  dateFrom: filter.purchaseDays?.[0],
  dateTo: filter.purchaseDays?.[1],
})
