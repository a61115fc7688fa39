import type { CardStatus, MemberCardRecord } from '@/core/records/cards'
import type { TagType } from '@/core/ui/statusTable'

export const STATUS_TAGS: Record<CardStatus, { type: TagType }> = {
  0: { type: 'warning' },
  1: { type: 'success' },
  2: { type: 'danger' },
  3: { type: 'info' },
}

/** The channel's own name and number, when the card came through one. */
export const channelOf = ({ channelId, channelName }: Pick<MemberCardRecord, 'channelId' | 'channelName'>) =>
  channelId && `${channelName || '渠道'} · ID ${channelId}`
