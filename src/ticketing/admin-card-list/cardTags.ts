import type { CardStatus, MemberCardRecord } from '@/core/records/cards'
import type { TagType } from '@/core/ui/statusTable'

export const STATUS_TAGS: Record<CardStatus, { type: TagType }> = {
  0: { type: 'warning' },
  1: { type: 'success' },
  2: { type: 'danger' },
  3: { type: 'info' },
}

/** Name and ID of the sales channel, if the card was sold through one. */
export const channelOf = ({ channelId, channelName }: Pick<MemberCardRecord, 'channelId' | 'channelName'>) =>
  channelId && `${channelName || '渠道'} · ID ${channelId}`
