import { TICKET_CATEGORIES, VALIDITY_TYPES, type TicketTypeWrite } from '../../src/core/records/tickets'
import { records } from '../core/world'
import { ticketTypeSeeds } from './ticketTypeSeeds'

export type TypeRecord = TicketTypeWrite & { ticketTypeId: number }

export const ticketTypes = records<TypeRecord>('ticketTypeId', () => ticketTypeSeeds, '票型不存在或已删除')

/** Empty when every channel may sell it that the area has authorised. */
export const channelsOf = (type: TypeRecord): string[] => JSON.parse(type.channelLimitJson ?? '[]')

/** Empty when it opens every entrance. */
export const gatesOf = (type: TypeRecord): number[] => JSON.parse(type.gateIds)

export const categoryDesc = (type: TypeRecord): string => TICKET_CATEGORIES[type.category]
export const validityDesc = (type: TypeRecord): string =>
  type.validityType === 'DAYS' ? `${type.validityDays} 日内有效` : VALIDITY_TYPES[type.validityType]

/** How many days a ticket is good for; it opens the gate once on each. */
export const usesOf = (type: TypeRecord): number =>
  ({ SINGLE: 1, DAY2: 2, DAY3: 3, DAYS: type.validityDays ?? 1, YEAR: 365 })[type.validityType]
