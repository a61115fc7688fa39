/*
 * Makes up the histories from which the card book builds its first cards. It describes events
 * instead of finished cards: a sale, an activation flag, the entries and a final status, which
 * `cardBook.ts` replays through its own functions. Products, channels and states are taken in
 * rotation by index, while people and visits come from one shared dice.
 */
import type { CardStatus } from '../../src/core/records/cards'
import { createDice } from '../core/dice'
import { makeVisitor } from '../core/visitors'
import type { Scope } from '../core/world'
import { ticketTypes } from '../tickets/ticketTypes'
import type { Issue } from './cardBook'

const SEEDED_CARDS = 40
const SEEDED_CHANNELS: Array<Pick<Issue, 'saleChannel' | 'channelId' | 'channelName'>> = [
  { saleChannel: 'window' },
  { saleChannel: 'h5' },
  { saleChannel: 'kiosk' },
  { saleChannel: 'window' },
  { saleChannel: 'ota', channelId: '8803', channelName: '美途旅行' },
  { saleChannel: 'h5' },
  { saleChannel: 'agent', channelId: '0007', channelName: '同行旅行社' },
  { saleChannel: 'dist', channelId: '20618' },
]
/**
 * The 11 states and 8 channels have no common factor, so a pair would repeat only after 88 cards
 * and each of the 40 has its own. Status 3 goes with an inactive card, because the refund of an
 * activated one is refused.
 */
const SEEDED_STATES: Array<{ activated: boolean; status: CardStatus }> = [
  { activated: false, status: 1 },
  { activated: true, status: 1 },
  { activated: true, status: 1 },
  { activated: false, status: 3 },
  { activated: true, status: 0 },
  { activated: true, status: 1 },
  { activated: false, status: 1 },
  { activated: false, status: 0 },
  { activated: true, status: 1 },
  { activated: true, status: 2 },
  { activated: true, status: 1 },
]

/** Everything that has happened to a seeded card. */
export interface CardHistory {
  cardId: number
  issue: Issue
  daysAgo: number
  status: CardStatus
  activated: boolean
  /** Its entries into the park. */
  visits: Array<{ certNo: string; daysAgo: number }>
}

/** Cards of all kinds and in all states, the newest first. The first was sold yesterday. */
export function cardHistories(scope: Scope): CardHistory[] {
  const dice = createDice(SEEDED_CARDS)
  const products = ticketTypes(scope).where(({ category }) => category === 'card')
  // Without card products there is nothing to sell, and the remainder by zero below would find no
  // product.
  return products.length ? Array.from({ length: SEEDED_CARDS }, (_, index) => historyAt(index)) : []

  function historyAt(index: number): CardHistory {
    // Sales lie 11 days apart, from 1 to 430 days ago.
    const daysAgo = 1 + index * 11
    const product = products[index % products.length]!
    const sold = SEEDED_CHANNELS[index % SEEDED_CHANNELS.length]!
    const state = SEEDED_STATES[index % SEEDED_STATES.length]!
    // Such a card gets an order number: a sale on 2027-02-28 gives W27022870001. The fixed ending
    // can't clash, as no two seeded cards share a day.
    const isSoldHere = sold.saleChannel === 'window' && daysAgo <= scope.world.pastDays
    const holder = makeVisitor(dice)
    // The holder takes one of the places, so the family stays below `maxMembers` and `newCard`
    // accepts it.
    const family = Array.from({ length: dice.below(product.maxMembers) }, () => makeVisitor(dice))
    const visits: CardHistory['visits'] = []
    // Visits stop when the validity does: 90 days sold 111 days ago give 21, so the last possible
    // visit is 22 days ago, the card's last valid day.
    const lastDay = Math.max(0, daysAgo - (product.validityDays ?? 365))
    // The first visit falls on the day of sale, which is also the day of activation. Inactive
    // cards get none.
    for (let visit = daysAgo; state.activated && visit > lastDay; visit -= 15 + dice.below(90)) {
      visits.push({ certNo: dice.pick([holder, ...family]).idNo, daysAgo: visit })
    }
    const issue: Issue = {
      ...sold,
      cardProductId: product.ticketTypeId,
      // Older cards have none: ticket orders are seeded only for the last `pastDays` days.
      orderNo: isSoldHere ? `W${scope.day(-daysAgo).slice(2).replace(/-/g, '')}70001` : undefined,
      issueMode: sold.saleChannel === 'window' ? 'OFFLINE' : 'ONLINE',
      memberName: holder.name,
      memberPhone: holder.phone,
      certNo: holder.idNo,
      members: [
        { ...holder, relation: 'SELF', primary: true },
        ...family.map((person, place) => ({ ...person, relation: place ? 'CHILD' : 'SPOUSE' }) as const),
      ],
    }
    // The newest card has the highest id, 40. `issueCard` numbers by the count of cards, so the
    // next one gets 41.
    return { cardId: SEEDED_CARDS - index, issue, daysAgo, ...state, visits }
  }
}
