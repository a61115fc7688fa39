/*
 * Annual passes from their order to their end. What happens by itself to a paid one (issue polls, refunds)
 * is made up for by `catchUp`, which whoever reads or changes a pass calls first.
 */
import { randomInt } from 'node:crypto'
import { moveDay } from '../../src/core/lib/calendar'
import { formatDate } from '../../src/core/lib/dates'
import { formatMoney } from '../../src/core/lib/money'
import {
  ISSUE_POLLS,
  PASS_OVER,
  PASS_STATUS,
  type AnnualPassProduct,
  type PassStatus,
} from '../../src/core/records/annualPasses'
import type { Relation } from '../../src/core/records/cards'
import type { ThirdPartyPayment } from '../../src/core/records/ec/orders'
import { refuse } from '../core/refusal'
import { records, type Scope } from '../core/world'
import { startPayment } from '../payments/paymentBook'
import { ticketTypes } from '../tickets/ticketTypes'
import { seedPasses } from './passSeeds'

export type PassProduct = Omit<AnnualPassProduct, 'passModeText' | 'validTypeText'> & { id: number }

export interface PassMember {
  id: number
  name: string
  certNo: string
  phone: string
  relation: Relation
  /** 1 on the pass, 0 removed. */
  status: 0 | 1
}

export interface PassEntry {
  time: number
  memberId: number
  gateId: number
}

export interface AnnualPass {
  passNo: string
  orderNo: string
  userId: number
  /** As it was when the pass was bought. */
  product: PassProduct
  status: PassStatus
  prevStatus?: PassStatus
  /** When it came into its status. */
  since: number
  /** The holder first. */
  members: PassMember[]
  entries: PassEntry[]
  validStart?: string
  validEnd?: string
  issueRetry: number
  issueMsg?: string
  lastPoll: number
  /** When its money came, and when it went back. */
  paidAt?: number
  refundedAt?: number
  refundCent?: number
  /** What keeps the ticketing side from issuing it. */
  issueFault?: string
  payment?: ThirdPartyPayment
}

const MINUTE_MS = 60_000
const ISSUE_WITHIN_MS = 5 * MINUTE_MS
const REFUND_TAKES_MS = MINUTE_MS

export const passProducts = records<PassProduct>(
  'id',
  () => [
    {
      productName: '学生畅游卡',
      passMode: 'CROWD',
      totalTimes: null,
      validType: 'NATURAL_YEAR',
      priceCent: 16_800,
      maxMembers: 1,
      needRealname: 1,
      status: 1,
    },
    {
      productName: '海岸徒步 12 次卡',
      passMode: 'LIMITED',
      totalTimes: 12,
      validType: 'DAYS_365',
      priceCent: 45_800,
      maxMembers: 1,
      needRealname: 1,
      status: 1,
    },
    {
      productName: '澄湾家庭年卡',
      passMode: 'UNLIMITED',
      totalTimes: null,
      validType: 'DAYS_365',
      priceCent: 29_800,
      maxMembers: 3,
      needRealname: 1,
      status: 1,
    },
  ],
  '年卡产品不存在',
)

/** What the visitor app sells: the newest. */
export const passOnSale = (scope: Scope): PassProduct | undefined =>
  passProducts(scope)
    .where(({ status }) => status === 1)
    .at(-1)

export const annualPasses = records<AnnualPass>(
  'passNo',
  (scope) => seedPasses(scope, passProducts(scope).all()),
  '年卡不存在',
)

export const holderOf = ({ members }: AnnualPass): PassMember => members[0]!
export const familyOf = ({ members }: AnnualPass): PassMember[] => members.filter(({ status }) => status)

/** Undefined for a pass without a limit. */
export const entriesLeft = ({ product, entries }: AnnualPass): number | undefined =>
  product.totalTimes ? Math.max(0, product.totalTimes - entries.length) : undefined

function moveTo(scope: Scope, pass: AnnualPass, status: PassStatus): void {
  const now = scope.now()
  Object.assign(pass, { prevStatus: pass.status, status, since: now, lastPoll: now })
}

export function catchUp(scope: Scope): void {
  const now = scope.now()
  for (const pass of annualPasses(scope).all()) {
    while (pass.status === 'ISSUING' && now - pass.lastPoll >= MINUTE_MS) {
      pollIssue(scope, pass, pass.lastPoll + MINUTE_MS)
    }
    if (pass.status === 'REFUNDING' && now - pass.since >= REFUND_TAKES_MS) {
      pass.refundedAt = pass.since + REFUND_TAKES_MS
      moveTo(scope, pass, 'REFUNDED')
    }
  }
}

/** Asks the ticketing side whether it has issued the pass. */
export function pollIssue(scope: Scope, pass: AnnualPass, time = scope.now()): void {
  pass.issueRetry = Math.min(ISSUE_POLLS, pass.issueRetry + 1)
  pass.lastPoll = time
  pass.issueMsg = pass.issueFault
  if (!pass.issueFault) {
    moveTo(scope, pass, 'ACTIVE')
    Object.assign(pass, validityFrom(formatDate(time), pass.product))
  } else if (pass.issueRetry === ISSUE_POLLS && time - pass.since > ISSUE_WITHIN_MS) {
    moveTo(scope, pass, 'MANUAL')
  }
}

/** No interval is kept for a fixed one: it lasts as long as the usual year. */
const validityFrom = (day: string, { validType }: Pick<PassProduct, 'validType'>) => ({
  validStart: day,
  validEnd: validType === 'NATURAL_YEAR' ? `${day.slice(0, 4)}-12-31` : moveDay(day, 364),
})

/** Freezing a pass only holds it: one that had ended doesn't come back to life. */
const heldStatus = ({ status, prevStatus }: AnnualPass) => (status === 'FROZEN' ? prevStatus! : status)

const hasEnded = ({ validEnd }: AnnualPass, today: string) => !!validEnd && validEnd < today

const isOver = (pass: AnnualPass, today: string) =>
  PASS_OVER.includes(heldStatus(pass)) || hasEnded(pass, today)

/** One that has ended says so, also before the office has gone through the passes. */
const stateOf = (pass: AnnualPass, today: string) =>
  PASS_STATUS[hasEnded(pass, today) ? 'EXPIRED' : pass.status]

type Order = Pick<AnnualPass, 'userId' | 'orderNo' | 'product'> & {
  holder: Pick<PassMember, 'name' | 'certNo'>
}

/** A new pass, which waits for its money; the same order number asked for again gives the same pass. */
export function orderPass(scope: Scope, { holder, ...order }: Order): AnnualPass {
  const [before] = annualPasses(scope).where(
    ({ userId, orderNo }) => userId === order.userId && orderNo === order.orderNo,
  )
  if (before) return before
  if (order.product.status !== 1) refuse('该年卡产品已停售')
  const hasOne = annualPasses(scope).where(
    (pass) =>
      holderOf(pass).certNo === holder.certNo &&
      !isOver(pass, scope.day()) &&
      // What somebody else ordered for this person, and never paid, is in nobody's way.
      (!isUnpaid(pass) || pass.userId === order.userId),
  )
  if (hasOne.length) refuse('该证件已有年卡，无需重复购买')
  return annualPasses(scope).add({
    ...order,
    product: { ...order.product },
    // It lets its holder in, so it can't be guessed from another one.
    passNo: `NK${String(randomInt(1e10)).padStart(10, '0')}`,
    status: 'PENDING_PAY',
    since: scope.now(),
    lastPoll: scope.now(),
    members: [{ ...holder, id: 1, phone: '', relation: 'SELF', status: 1 }],
    entries: [],
    issueRetry: 0,
  })
}

const isUnpaid = (pass: AnnualPass) => heldStatus(pass) === 'PENDING_PAY'

/** One that was frozen meanwhile goes on from there once it is free again. */
function leaveUnpaid(scope: Scope, pass: AnnualPass, status: PassStatus): void {
  if (pass.status === 'FROZEN') pass.prevStatus = status
  else moveTo(scope, pass, status)
}

/** Several people may have ordered a pass for one person. The first that is paid counts, the others take no money. */
function cancelOtherOrders(scope: Scope, paid: AnnualPass): void {
  const { certNo } = holderOf(paid)
  for (const pass of annualPasses(scope).where((one) => isUnpaid(one) && holderOf(one).certNo === certNo)) {
    leaveUnpaid(scope, pass, 'REFUNDED')
    pass.issueMsg = '持卡人已有年卡，本单已取消'
  }
}

/** Where an unpaid pass is paid. A payment that nobody made in time gives way to a new one. */
export function paymentOf(scope: Scope, pass: AnnualPass): ThirdPartyPayment | undefined {
  if (pass.status !== 'PENDING_PAY') return undefined
  pass.payment ??= startPayment(scope, {
    payMethod: 'WECHAT',
    amountCent: pass.product.priceCent,
    onPaid() {
      if (!isUnpaid(pass)) return
      pass.paidAt = scope.now()
      leaveUnpaid(scope, pass, 'ISSUING')
      cancelOtherOrders(scope, pass)
    },
    onLapsed: () => (pass.payment = undefined),
  })
  return pass.payment
}

export function freezePass(scope: Scope, pass: AnnualPass, freeze: boolean): void {
  if (freeze === (pass.status === 'FROZEN')) return
  moveTo(scope, pass, freeze ? 'FROZEN' : pass.prevStatus!)
}

const REFUNDABLE: PassStatus[] = ['PENDING_PAY', 'ISSUING', 'ACTIVE', 'PARTIAL_USED']

/** Asked for again, it goes on as it is. */
export function refundPass(scope: Scope, pass: AnnualPass): void {
  if (pass.status === 'REFUNDING' || pass.status === 'REFUNDED') return
  const today = scope.day()
  if (!REFUNDABLE.includes(pass.status) || hasEnded(pass, today)) {
    refuse(`年卡${stateOf(pass, today)}，不能申请退款`)
  }
  // Nothing was paid, so nothing is on its way back.
  if (pass.status === 'PENDING_PAY') return moveTo(scope, pass, 'REFUNDED')
  const { entries, product } = pass
  const refundCent = product.priceCent - entries.length * dayTicketCent(scope)
  if (refundCent <= 0) refuse(`年卡已入园 ${entries.length} 次，按单日票价扣除后没有可退金额`)
  payBack(scope, pass, refundCent)
}

/** What an entry would have cost without a pass. */
const dayTicketCent = (scope: Scope): number =>
  ticketTypes(scope).where(({ category }) => category === 'adult')[0]?.priceCent ?? 0

function payBack(scope: Scope, pass: AnnualPass, refundCent: number): void {
  pass.refundCent = refundCent
  pass.issueMsg = `退款 ${formatMoney(refundCent)}` // Nothing else tells its buyer and the office how much.
  moveTo(scope, pass, 'REFUNDING')
}

/** For a pass that could not be issued. */
export function handleManually(scope: Scope, pass: AnnualPass, action: 'RETRY' | 'REFUND'): void {
  if (pass.status !== 'MANUAL') refuse(`年卡${PASS_STATUS[pass.status]}，无需人工处理`)
  if (action === 'REFUND') return payBack(scope, pass, pass.product.priceCent)
  moveTo(scope, pass, 'ISSUING')
  // Whoever tries again has seen to what kept it from being issued.
  Object.assign(pass, { issueRetry: 0, issueMsg: undefined, issueFault: undefined })
}

/** Ends the passes whose validity is over; gives how many. */
export function expirePasses(scope: Scope): number {
  const ended = annualPasses(scope).where(
    (pass) => ['ACTIVE', 'PARTIAL_USED', 'USED_UP'].includes(pass.status) && hasEnded(pass, scope.day()),
  )
  for (const pass of ended) moveTo(scope, pass, 'EXPIRED')
  return ended.length
}

export function checkFamilyChange(scope: Scope, pass: AnnualPass): void {
  if (isOver(pass, scope.day()) || pass.status === 'FROZEN') {
    refuse(`年卡${stateOf(pass, scope.day())}，不能变更家庭成员`)
  }
}

/** Else a pass would let any number in, who take each other's place at the gate. */
const enteredToday = (scope: Scope, { entries }: AnnualPass, { id }: PassMember) =>
  entries.some(({ memberId, time }) => memberId === id && formatDate(time) === scope.day())

export function addMember(scope: Scope, pass: AnnualPass, member: Omit<PassMember, 'id' | 'status'>): void {
  const { members, product } = pass
  if (familyOf(pass).some(({ certNo }) => certNo === member.certNo)) refuse('该证件已在这张年卡上')
  const taken = members.filter((one) => one.status || enteredToday(scope, pass, one))
  if (new Set([...taken, member].map(({ certNo }) => certNo)).size > product.maxMembers) {
    refuse(`该年卡最多 ${product.maxMembers} 人（含主卡），今天已入园的成员移除后，名额明天才空出`)
  }
  pass.members.push({ ...member, id: pass.members.length + 1, status: 1 })
}

export function removeMember(pass: AnnualPass, memberId: number): void {
  const member = pass.members.find(({ id }) => id === memberId) ?? refuse('成员不存在')
  if (member === holderOf(pass)) refuse('主卡持有人不能移除')
  member.status = 0
}

/** Why a pass lets nobody in today. */
export function whyPassRefused(scope: Scope, { status, validEnd }: AnnualPass): string | undefined {
  if (status !== 'ACTIVE' && status !== 'PARTIAL_USED') return `年卡${PASS_STATUS[status]}，不能入园`
  return validEnd! < scope.day() ? `年卡已于 ${validEnd} 到期` : undefined
}

export function enterWithPass(scope: Scope, pass: AnnualPass, entry: Omit<PassEntry, 'time'>): void {
  pass.entries.push({ ...entry, time: scope.now() })
  const left = entriesLeft(pass)
  if (left === 0) moveTo(scope, pass, 'USED_UP')
  else if (left && pass.status === 'ACTIVE') moveTo(scope, pass, 'PARTIAL_USED')
}
