/*
 * Answers the card calls of the service: it checks permissions and input, then leaves the rules
 * and changes to the card book. The acting user is passed along with each change, so that the
 * card's log names the operator. Stored cards hold full ID numbers and no descriptions; `view`
 * masks the former and adds the latter for the list and the detail.
 */
import {
  CARD_SALE_CHANNELS,
  CARD_STATUS,
  RELATIONS,
  type CardActivateRequest,
  type CardMemberWrite,
  type CardStats,
  type MemberCardDetail,
} from '../../src/core/records/cards'
import { CARD_KINDS } from '../../src/core/records/tickets'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { objectOf, id, arrayOf, oneOf, optional, withMessage, text, type Fields } from '../core/input'
import { countsOf, recordFrom, pageOf, recordOf } from '../core/lists'
import { once } from '../core/once'
import { maskId } from '../core/visitors'
import {
  activateCard,
  ACTIVATED_AT,
  cards,
  freezeCard,
  isActivated,
  isRefundable,
  isRefunded,
  issueCard,
  removeMember,
  type Card,
  type ActionDetails,
  type Issue,
} from './cardBook'

/**
 * The stored card is spread first, so the masked ID numbers replace the full ones. Members are
 * copied for the same reason: masking them in place would break the comparisons in the card book.
 */
function view(card: Card): MemberCardDetail {
  const refundable = isRefundable(card)
  return {
    ...card,
    certNo: maskId(card.certNo),
    cardKindDesc: CARD_KINDS[card.cardKind],
    issueModeDesc: card.issueMode === 'ONLINE' ? '线上' : '线下',
    saleChannelDesc: CARD_SALE_CHANNELS[card.saleChannel],
    activateStatus: isActivated(card) ? 1 : 0,
    activateStatusDesc: isActivated(card) ? '已激活' : '未激活',
    activateModeDesc: card.activateMode && ACTIVATED_AT[card.activateMode],
    isFamilyCard: card.cardKind === 'FAMILY',
    memberCount: card.members.length,
    statusDesc: CARD_STATUS[card.status],
    refundStatus: isRefunded(card) ? 1 : 0,
    refundable: refundable ? 1 : 0,
    refundableDesc: refundable ? '可退卡' : '不可退卡',
    members: card.members.map((member) => ({ ...member, certNo: maskId(member.certNo) })),
  }
}

/**
 * An inactive card that was refunded counts as `refunded`, not as `notActivated`. As activated
 * cards can't be refunded, `activated`, `notActivated` and `refunded` add up to `total`. Student,
 * quarter and month cards appear in no kind of their own, so the two kinds may sum to less.
 */
const stats: Record<keyof CardStats, (card: Card) => boolean> = {
  total: () => true,
  activated: isActivated,
  notActivated: isRefundable,
  yearCard: ({ cardKind }) => cardKind === 'YEAR',
  familyCard: ({ cardKind }) => cardKind === 'FAMILY',
  refunded: isRefunded,
}

/**
 * The name comes from the signed-in user and not from the request, so a client can't choose it.
 */
const operatorOf = ({ user }: Call): ActionDetails => ({ operatorName: user.realName })

const member: Fields<Omit<CardMemberWrite, 'certType'>> = {
  name: text(30),
  idNo: text(30),
  phone: optional(text(20)),
  relation: oneOf(RELATIONS),
  // Nothing is refused here: a value other than `true`, even 1 or 'true', means that the member
  // isn't the main holder.
  primary: (value) => value === true || undefined,
}

const newCard: Fields<Omit<Issue, 'issueMode' | 'orderNo'>> = {
  cardProductId: withMessage('请选择卡产品', id),
  memberName: withMessage('请填写持卡人姓名', text(30)),
  memberPhone: optional(text(20), ''),
  certNo: withMessage('请填写身份证号码', text(30)),
  saleChannel: withMessage('销售渠道不存在', oneOf(CARD_SALE_CHANNELS)),
  channelId: optional(text(40)),
  channelName: optional(text(40)),
  remark: optional(text(200)),
  members: optional(arrayOf(objectOf(member), 10)),
}

function issue(call: Call) {
  // Sales through this call are marked as offline whatever their channel. The issue carries no
  // `orderNo`, so the card has no ticket order linked to it.
  const { cardNo } = issueCard(call.scope, { ...call.read(newCard), issueMode: 'OFFLINE' }, operatorOf(call))
  return { cardNo }
}

/**
 * `deviceId` and `gateId` are both optional; the card book prefers the gate and ignores both at
 * the window.
 */
const activation: Fields<CardActivateRequest> = {
  cardNo: text(30),
  activateMode: withMessage('请选择激活渠道', oneOf(ACTIVATED_AT)),
  deviceId: optional(id),
  gateId: optional(id),
  certNo: optional(text(30)),
}

function freeze(call: Call): void {
  // Restricting the action matters, because `freezeCard` takes anything but FREEZE as a request to
  // unfreeze.
  const { action, reason } = call.read({
    action: oneOf(['FREEZE', 'UNFREEZE'] as const),
    reason: optional(text(200)),
  })
  // The reason becomes the remark of the log entry; the card itself doesn't store it.
  freezeCard(call.scope, recordFrom(cards, call), action, { ...operatorOf(call), remark: reason })
}

export const cardArea: Area = {
  ...allow(['menu:card:list', 'menu:card'], {
    'GET /api/v1/card/page': pageOf(cards, {
      search: ['cardNo', 'memberName', 'memberPhone', 'certNo'],
      filterBy: ['cardKind', 'status', 'saleChannel', 'channelId'],
      dateField: 'purchaseTime',
      // Without `activateStatus` all cards pass. '1' keeps the activated ones, and any other
      // value, such as '0', the inactive ones.
      only: (card, { query: { activateStatus } }) =>
        !activateStatus || isActivated(card) === (activateStatus === '1'),
      // The newest sale comes first. Seeded and new times share one format, so they compare as
      // strings, and the higher id decides between cards sold in the same second.
      order: (a, b) => b.purchaseTime.localeCompare(a.purchaseTime) || b.cardId - a.cardId,
      view,
    }),
    'GET /api/v1/card/stats': countsOf(cards, stats),
  }),
  ...allow('card:issue', {
    'POST /api/v1/card/issue': once(issue),
    'POST /api/v1/card/member/remove': (call) => {
      // Both ids are needed: the member is looked up only within the given card.
      const { cardId, memberId } = call.read({ cardId: id, memberId: id })
      removeMember(call.scope, cardId, memberId, operatorOf(call))
    },
  }),
  'GET /api/v1/card/detail': allow(['menu:card:list', 'menu:card', 'card:activate'], recordOf(cards, view)),
  'POST /api/v1/card/activate': allow('card:activate', (call) =>
    activateCard(call.scope, call.read(activation), operatorOf(call)),
  ),
  'POST /api/v1/card/freeze': allow('card:freeze', freeze),
}
