import { TICKET_CATEGORIES, VALIDITY_TYPES, type TicketTypeWrite } from '../../src/core/records/tickets'
import { records } from '../core/world'
import { ticketTypeSeeds } from './ticketTypeSeeds'

export type TypeRecord = TicketTypeWrite & { ticketTypeId: number }

export const ticketTypes = records<TypeRecord>('ticketTypeId', () => ticketTypeSeeds, '票型不存在或已删除')

/** The channels in which a type is sold. Empty means all channels of its area. */
export const channelsOf = (type: TypeRecord): string[] => JSON.parse(type.channelLimitJson ?? '[]')

/** The gates where a type is valid. Empty means all gates. */
export const gatesOf = (type: TypeRecord): number[] => JSON.parse(type.gateIds)

export const categoryDesc = (type: TypeRecord): string => TICKET_CATEGORIES[type.category]
export const validityDesc = (type: TypeRecord): string =>
  type.validityType === 'DAYS' ? `${type.validityDays} 日内有效` : VALIDITY_TYPES[type.validityType]

/** On how many days a ticket can be used. It admits its holder once a day. */
export const usesOf = (type: TypeRecord): number =>
  ({ SINGLE: 1, DAY2: 2, DAY3: 3, DAYS: type.validityDays ?? 1, YEAR: 365 })[type.validityType]
