/*
 * Keeps the member cards of a tenant and the rules for what may happen to them: issue, activation,
 * entry, loss, refund and removal of members. A card is sold inactive, and its validity runs from
 * activation, after which a refund is refused. The functions check first and then change the
 * stored card in place, adding a log entry for each action. The seeded cards go through the same
 * functions, with `daysAgo` placing their actions in the past, so they follow the same rules as
 * cards issued later.
 */
import {
  CARD_SALE_CHANNELS,
  CARD_STATUS,
  RELATIONS,
  type CardActivateRequest,
  type CardActivateResult,
  type CardIssueRequest,
  type CardLogAction,
  type CardLogEntry,
  type CardMember,
  type CardMemberWrite,
  type CardSaleChannel,
  type MemberCardDetail,
} from '../../src/core/records/cards'
import { CARD_KINDS, type CardKind } from '../../src/core/records/tickets'
import { refuse } from '../core/refusal'
import { records, type Scope } from '../core/world'
import { ticketTypes } from '../tickets/ticketTypes'
import { cardHistories, type CardHistory } from './cardSeeds'

/** A stored card. The fields of `Derived` are computed from it when it is shown. */
export interface Card extends Omit<MemberCardDetail, keyof Derived> {
  /**
   * Narrows the channel to the known codes, which `newCard` needs to look up the channel's name
   * for the log.
   */
  saleChannel: CardSaleChannel
  usedTimes: number
  members: CardMember[]
  logs: CardLogEntry[]
}

/**
 * Left out of the stored card so that these values can't disagree with the fields they are
 * computed from.
 */
type Derived = Pick<
  MemberCardDetail,
  | 'cardKindDesc'
  | 'issueModeDesc'
  | 'saleChannelDesc'
  | 'activateStatus'
  | 'activateStatusDesc'
  | 'activateModeDesc'
  | 'isFamilyCard'
  | 'memberCount'
  | 'statusDesc'
  | 'refundStatus'
  | 'refundable'
  | 'refundableDesc'
>

/** Who acts on a card, and where: "窗口", "闸机" or "线上 H5". */
export interface ActionDetails {
  channel?: string
  operatorName?: string
  remark?: string
  /** For seeded actions, which lie in the past. */
  daysAgo?: number
}

/** Codes of `CARD_STATUS`. */
const LOST = 0
const VALID = 1
const REFUNDED = 3

/**
 * Used when a product doesn't set its own `validityDays`.
 */
const VALID_DAYS: Record<CardKind, number> = { YEAR: 365, FAMILY: 365, STUDENT: 365, QUARTER: 90, MONTH: 30 }
export const ACTIVATED_AT = { WINDOW: '窗口', GATE: '闸机' }
const LOG_ACTIONS: Record<CardLogAction, string> = {
  ISSUE: '开卡',
  ACTIVATE: '激活',
  FREEZE: '挂失',
  UNFREEZE: '解冻',
  REFUND: '退卡',
  MEMBER_ADD: '添加成员',
  MEMBER_DEL: '移除成员',
  VERIFY: '入园核验',
}

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** The current time, or a time during opening hours on a past day. */
const timeOf = (scope: Scope, daysAgo = 0) =>
  daysAgo
    ? `${scope.day(-daysAgo)} ${twoDigits(9 + (daysAgo % 8))}:${twoDigits((daysAgo * 7) % 60)}:20`
    : scope.time()

function addLog(
  scope: Scope,
  card: Card,
  action: CardLogAction,
  { daysAgo, ...details }: ActionDetails,
): void {
  // `details` is spread last, so a channel or remark given by the caller replaces the default of
  // the action.
  const entry = { action, actionDesc: LOG_ACTIONS[action], time: timeOf(scope, daysAgo), ...details }
  // The newest entry comes first. The id uses the length before the insertion: the third entry of
  // card 40 gets 40002. Ids stay unique as long as entries are never removed.
  card.logs.unshift({ logId: card.cardId * 1000 + card.logs.length, ...entry })
}

/**
 * The activation time doubles as the flag; `status` says nothing about activation.
 */
export const isActivated = (card: Card) => !!card.activateTime
export const isRefunded = (card: Card) => card.status === REFUNDED
/**
 * A lost card also counts as refundable if it was never activated.
 */
export const isRefundable = (card: Card) => !isActivated(card) && !isRefunded(card)

/** The sale of a card. Its price is that of the product. */
export type Issue = Omit<CardIssueRequest, 'issueMode' | 'certType'> & Pick<Card, 'issueMode' | 'orderNo'>

/**
 * Builds a card without storing it, so that both `issueCard` and the seeds can use it. The price,
 * name and validity are copied from the product, so later changes to the product don't affect
 * cards already sold.
 */
function newCard(scope: Scope, cardId: number, issue: Issue, details: ActionDetails): Card {
  const { cardProductId, members, remark, ...sold } = issue
  const product = ticketTypes(scope).find(cardProductId)
  if (product?.category !== 'card') refuse('请选择卡产品')
  const holder = { name: sold.memberName, idNo: sold.certNo, phone: sold.memberPhone }
  // Without a list of members, or with an empty one, the buyer becomes the only member and the
  // main holder.
  const people: CardMemberWrite[] = members?.length
    ? members
    : [{ ...holder, relation: 'SELF', primary: true }]
  if (people.length > product.maxMembers) refuse(`该卡最多登记 ${product.maxMembers} 名成员（含主卡人）`)

  // A sale 12 days ago gets the hour 9 + 12 % 8 = 13 and the minute 84 % 60 = 24, so 13:24:20.
  // Hours stay between 9 and 16.
  const purchaseTime = timeOf(scope, details.daysAgo)
  const cardKind = product.cardKind ?? 'YEAR'
  // Card 40 sold in 2027 gets the number 662700000040, and its members get the ids 4000, 4001 and
  // so on. ID numbers of members are stored trimmed and in upper case, which later comparisons
  // rely on.
  const card: Card = {
    ...sold,
    cardId,
    cardNo: `66${purchaseTime.slice(2, 4)}${String(cardId).padStart(8, '0')}`,
    cardKind,
    cardProductName: product.name,
    purchaseTime,
    priceCent: product.priceCent,
    validDays: product.validityDays ?? VALID_DAYS[cardKind],
    status: VALID,
    usedTimes: 0,
    members: people.map(({ name, idNo, phone, relation, primary }, index) => ({
      memberId: cardId * 100 + index,
      name,
      certNo: idNo.trim().toUpperCase(),
      phone,
      relationDesc: RELATIONS[relation] ?? RELATIONS.OTHER,
      isPrimary: primary ? 1 : 0,
      usedTimes: 0,
    })),
    logs: [],
  }
  addLog(scope, card, 'ISSUE', { channel: CARD_SALE_CHANNELS[sold.saleChannel], remark, ...details })
  return card
}

/** Issues a card, which still has to be activated. */
export const issueCard = (scope: Scope, issue: Issue, details: ActionDetails = {}): Card =>
  cards(scope).add(newCard(scope, cards(scope).all().length + 1, issue, details))

/**
 * All checks come before the first change, so a refused activation leaves the card as it was.
 */
function activate(
  scope: Scope,
  card: Card,
  request: Omit<CardActivateRequest, 'cardNo'>,
  details: ActionDetails,
): void {
  const { activateMode, deviceId, gateId } = request
  // Brought into the form in which members are stored. A blank number becomes empty and skips the
  // check of the holder below.
  const certNo = request.certNo?.trim().toUpperCase()
  if (isActivated(card)) refuse('会员卡已激活，无需重复激活')
  if (card.status !== VALID) refuse(`会员卡${CARD_STATUS[card.status]}，不能激活`)
  if (certNo && !card.members.some((member) => member.certNo === certNo)) refuse('证件号与持卡人不符')

  const { daysAgo = 0 } = details
  card.activateMode = activateMode
  card.activateTime = timeOf(scope, daysAgo)
  // A gate activation records `gateId`, or else `deviceId`; at the window no gate is stored.
  card.activateGateId = activateMode === 'GATE' ? (gateId ?? deviceId ?? undefined) : undefined
  card.validStart = scope.day(-daysAgo)
  // The first day counts, hence the 1: 90 days activated today end in 89 days, and 365 days
  // activated 12 days ago end in 352 days.
  card.validEnd = scope.day(card.validDays - 1 - daysAgo)
  const remark = `有效期至 ${card.validEnd}`
  addLog(scope, card, 'ACTIVATE', { channel: ACTIVATED_AT[activateMode], remark, ...details })
}

/** Activates a card: its validity starts today, and it can't be refunded any more. */
export function activateCard(
  scope: Scope,
  request: CardActivateRequest,
  details: ActionDetails = {},
): CardActivateResult {
  const card = cards(scope).get(request.cardNo)
  activate(scope, card, request, details)
  return {
    cardNo: card.cardNo,
    cardKindDesc: CARD_KINDS[card.cardKind],
    validStart: card.validStart!,
    validEnd: card.validEnd!,
    memberName: card.memberName,
    voiceText: `激活成功，有效期至 ${card.validEnd}，请通行。`,
  }
}

/**
 * The reason why a card doesn't admit its holder, or the member with this ID number; undefined when it does.
 */
export function whyCardRefused(scope: Scope, card: Card, certNo?: string): string | undefined {
  // The order matters: `validEnd` exists only on activated cards, so activation is checked before
  // expiry.
  if (card.status !== VALID) return `会员卡${CARD_STATUS[card.status]}`
  if (!isActivated(card)) return '会员卡未激活，请先到售票窗口或闸机激活'
  // Dates are written as year-month-day, so comparing the strings compares the days. The last day
  // itself is still admitted.
  if (card.validEnd! < scope.day()) return `会员卡已于 ${card.validEnd} 到期`
  // The number is compared as given, so it has to be trimmed and in upper case like the stored
  // ones.
  if (certNo && !card.members.some((member) => member.certNo === certNo)) return '该证件不是本卡的登记成员'
  return undefined
}

/** Counts an entry, for the main holder unless another member's ID number is given. */
export function countCardEntry(
  scope: Scope,
  card: Card,
  certNo?: string,
  details: ActionDetails = {},
): CardMember {
  const isMember = (member: CardMember) => (certNo ? member.certNo === certNo : member.isPrimary === 1)
  // A number that matches no member counts for the first one. Neither this nor the validity of the
  // card is refused here; `whyCardRefused` answers both.
  const member = card.members.find(isMember) ?? card.members[0]!
  card.usedTimes += 1
  member.usedTimes += 1
  member.lastUseTime = timeOf(scope, details.daysAgo)
  addLog(scope, card, 'VERIFY', { channel: '闸机', remark: `${member.name} 入园`, ...details })
  return member
}

/**
 * Changes nothing, so a caller can test a refund before taking other steps; `refundCard` runs it
 * again.
 */
export function checkCardRefund(card: Card, reason: string): void {
  if (isRefunded(card)) refuse('会员卡已退卡')
  if (isActivated(card)) refuse('会员卡已激活，不可退卡')
  if (!reason?.trim()) refuse('请填写退卡原因')
}

export function refundCard(scope: Scope, card: Card, reason: string, details: ActionDetails = {}): number {
  checkCardRefund(card, reason)
  // Derived from the card number, which suffices because a card can be refunded only once.
  const refundNo = `RC${card.cardNo}`
  Object.assign(card, { status: REFUNDED, refundNo, refundReason: reason })
  addLog(scope, card, 'REFUND', { channel: '窗口', remark: reason, ...details })
  // Prices are stored in cents, but the result is in yuan: 19900 gives 199.
  return card.priceCent / 100
}

/** Blocks a valid card that was lost, or makes it valid again. */
export function freezeCard(scope: Scope, card: Card, action: string, details: ActionDetails = {}): void {
  // Any action other than FREEZE counts as unfreezing. A card moves only between valid and lost,
  // so refunded cards are refused either way.
  const isFreezing = action === 'FREEZE'
  if (card.status !== (isFreezing ? VALID : LOST)) {
    refuse(`会员卡${CARD_STATUS[card.status]}，不能${isFreezing ? '挂失' : '解冻'}`)
  }
  card.status = isFreezing ? LOST : VALID
  addLog(scope, card, isFreezing ? 'FREEZE' : 'UNFREEZE', { channel: '窗口', ...details })
}

export function removeMember(scope: Scope, cardId: number, memberId: number, details: ActionDetails): void {
  // The records are keyed by card number, so a card id needs a search.
  const card = cards(scope).where((one) => one.cardId === cardId)[0] ?? refuse('会员卡不存在')
  const member = card.members.find((one) => one.memberId === memberId) ?? refuse('成员不存在或已移除')
  if (member.isPrimary) refuse('主卡人不能移除')
  // The entries of the removed member stay in the card's own `usedTimes`, and the other members
  // keep their ids.
  card.members = card.members.filter((one) => one !== member)
  addLog(scope, card, 'MEMBER_DEL', { channel: '窗口', ...details, remark: `移除成员 ${member.name}` })
}

/**
 * Replays a history in an order the checks accept: activation and refund both need to happen
 * before the status changes, and freezing needs a valid card.
 */
function cardFromHistory(
  scope: Scope,
  { cardId, issue, daysAgo, status, activated, visits }: CardHistory,
): Card {
  const atWindow = { daysAgo, operatorName: '周小满' }
  const card = newCard(scope, cardId, issue, issue.saleChannel === 'window' ? atWindow : { daysAgo })
  if (activated) activate(scope, card, { activateMode: cardId % 2 ? 'WINDOW' : 'GATE', gateId: 1 }, atWindow)
  // Visits run from the oldest to the newest, so the log ends up newest first and `lastUseTime`
  // holds the latest visit.
  for (const { certNo, ...visit } of visits) countCardEntry(scope, card, certNo, visit)
  if (status === REFUNDED) refundCard(scope, card, '行程有变，暂不来园', atWindow)
  if (status === LOST) freezeCard(scope, card, 'FREEZE', { operatorName: '周小满', remark: '挂失操作' })
  // Covers states that no function here sets, such as 2.
  card.status = status
  return card
}

/** The member cards of a tenant, by card number. */
export const cards = records<Card>(
  'cardNo',
  (scope) => cardHistories(scope).map((history) => cardFromHistory(scope, history)),
  '会员卡不存在',
)
