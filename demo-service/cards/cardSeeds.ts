import type { CardStatus } from '../../src/core/records/cards'
import { createDice } from '../core/dice'
import { makeVisitor } from '../core/visitors'
import type { Scope } from '../core/world'
import { ticketTypes } from '../tickets/ticketTypes'
import {
  activate,
  countCardEntry,
  freezeCard,
  newCard,
  refundCard,
  REFUNDED,
  type Card,
  type Issue,
} from './cardBook'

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

/** Cards of all kinds and in all states, the newest first and bought yesterday. */
export function seededCards(scope: Scope): Card[] {
  const dice = createDice(SEEDED_CARDS)
  const products = ticketTypes(scope).where(({ category }) => category === 'card')
  return products.length ? Array.from({ length: SEEDED_CARDS }, (_, index) => seededCard(index)) : []

  function seededCard(index: number): Card {
    const daysAgo = 1 + index * 11
    const product = products[index % products.length]!
    const sold = SEEDED_CHANNELS[index % SEEDED_CHANNELS.length]!
    const { activated, status } = SEEDED_STATES[index % SEEDED_STATES.length]!
    const atWindow = { daysAgo, operatorName: '周小满' }
    const isSoldHere = sold.saleChannel === 'window' && daysAgo <= scope.world.pastDays
    const holder = makeVisitor(dice)
    const family = Array.from({ length: dice.below(product.maxMembers) }, () => makeVisitor(dice))

    const issue: Issue = {
      ...sold,
      cardProductId: product.ticketTypeId,
      // The ticket orders reach no further back.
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
    const card = newCard(
      scope,
      SEEDED_CARDS - index,
      issue,
      sold.saleChannel === 'window' ? atWindow : { daysAgo },
    )
    if (activated) {
      activate(scope, card, { activateMode: index % 2 ? 'GATE' : 'WINDOW', gateId: 1 }, atWindow)
      for (let visit = daysAgo; visit > 0 && visit > daysAgo - card.validDays; visit -= 15 + dice.below(90)) {
        countCardEntry(scope, card, dice.pick(card.members).certNo, { daysAgo: visit })
      }
    }
    if (status === REFUNDED) refundCard(scope, card, '行程有变，暂不来园', atWindow)
    if (status === 0) freezeCard(scope, card, 'FREEZE', { ...atWindow, daysAgo: 0, remark: '挂失操作' })
    card.status = status
    return card
  }
}
