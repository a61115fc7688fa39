import type { CardQuery, CardSaleChannel, CardStatus } from '@/core/records/cards'
import type { CardKind } from '@/core/records/tickets'

/** The filters as their controls leave them: a cleared one is empty, null or undefined. */
export interface CardFilter {
  keyword: string
  cardKind?: CardKind
  activateStatus?: number
  status?: CardStatus
  saleChannel?: CardSaleChannel
  channelId: string
  bought: [from: string, to: string] | null
}

export const noFilter = (): CardFilter => ({ keyword: '', channelId: '', bought: null })

/** Leaves out what is empty; 0 is a status. */
export const queryOf = (filter: CardFilter): CardQuery => ({
  keyword: filter.keyword.trim() || undefined,
  cardKind: filter.cardKind || undefined,
  activateStatus: filter.activateStatus ?? undefined,
  status: filter.status ?? undefined,
  saleChannel: filter.saleChannel || undefined,
  channelId: filter.channelId.trim() || undefined,
  dateFrom: filter.bought?.[0],
  dateTo: filter.bought?.[1],
})
