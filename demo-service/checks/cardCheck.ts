import { CARD_KINDS } from '../../src/core/records/tickets'
import { cards, countCardEntry, whyCardRefused, type Card } from '../cards/cardBook'
import { maskName } from '../core/visitors'
import { admitted, DEBOUNCE_MS, refused, type CodeReader } from './checkResult'

/** Admits the holder of a member card, or the family member whose ID number is given. */
export const readCard: CodeReader = ({ scope, user }, { cardNo, qrcode, ticketNo, idNo }) => {
  const card = cards(scope).find((cardNo ?? qrcode ?? ticketNo ?? '').trim())
  if (!card) return undefined
  const certNo = idNo?.trim().toUpperCase() || undefined
  const facts = { ticketTypeDesc: CARD_KINDS[card.cardKind], holderName: maskName(card.memberName) }
  const reason = whyCardRefused(scope, card, certNo)
  if (reason) return refused(reason, facts)

  const member =
    justEntered(card, certNo, scope.now()) ??
    countCardEntry(scope, card, certNo, { operatorName: user.realName })
  return admitted({
    ...facts,
    msg: `第 ${member.usedTimes} 次入园，有效期至 ${card.validEnd}`,
    qty: 1,
    holderName: maskName(member.name),
    voiceText: `${facts.ticketTypeDesc}，请通行`,
  })
}

/** The member who entered with this card within the last seconds, if any. */
const justEntered = (card: Card, certNo: string | undefined, now: number) =>
  card.members.find(
    (member) =>
      (certNo ? member.certNo === certNo : member.isPrimary === 1) &&
      !!member.lastUseTime &&
      now - new Date(member.lastUseTime.replace(' ', 'T')).getTime() < DEBOUNCE_MS,
  )
