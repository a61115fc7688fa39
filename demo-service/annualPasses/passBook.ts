/*
 * Annual passes from order to expiry. Issuing and refunding a pass take time: `applyDueSteps` applies the steps that
 * have become due, so call it before reading or changing passes.
 */
import { randomInt } from 'node:crypto'
import { moveDay } from '../../src/core/lib/calendar'
import { formatDate } from '../../src/core/lib/dates'
import { formatMoney } from '../../src/core/lib/money'
import {
  ISSUE_POLLS,
  ENDED_PASS_STATUSES,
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
  /** A copy of the product from the time of purchase. */
  product: PassProduct
  status: PassStatus
  prevStatus?: PassStatus
  /** When its status last changed. */
  statusChangedAt: number
  /** The holder first. */
  members: PassMember[]
  entries: PassEntry[]
  validStart?: string
  validEnd?: string
  issueRetry: number
  issueMsg?: string
  lastPoll: number
  /** When it was paid. */
  paidAt?: number
  /** When the refund was completed. */
  refundedAt?: number
  refundCent?: number
  /** The error with which the ticketing system refuses to issue it. */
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

/** The pass that the visitor app sells: the newest product on sale. */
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

/** Undefined for a pass with unlimited entries. */
export const entriesLeft = ({ product, entries }: AnnualPass): number | undefined =>
  product.totalTimes ? Math.max(0, product.totalTimes - entries.length) : undefined

function setPassStatus(scope: Scope, pass: AnnualPass, status: PassStatus): void {
  const now = scope.now()
  Object.assign(pass, { prevStatus: pass.status, status, statusChangedAt: now, lastPoll: now })
}

/** Applies polls and refunds that have become due since the last call. */
export function applyDueSteps(scope: Scope): void {
  const now = scope.now()
  for (const pass of annualPasses(scope).all()) {
    while (pass.status === 'ISSUING' && now - pass.lastPoll >= MINUTE_MS) {
      pollIssue(scope, pass, pass.lastPoll + MINUTE_MS)
    }
    if (pass.status === 'REFUNDING' && now - pass.statusChangedAt >= REFUND_TAKES_MS) {
      pass.refundedAt = pass.statusChangedAt + REFUND_TAKES_MS
      setPassStatus(scope, pass, 'REFUNDED')
    }
  }
}

/** Checks with the ticketing system whether the pass has been issued. */
export function pollIssue(scope: Scope, pass: AnnualPass, time = scope.now()): void {
  pass.issueRetry = Math.min(ISSUE_POLLS, pass.issueRetry + 1)
  pass.lastPoll = time
  pass.issueMsg = pass.issueFault
  if (!pass.issueFault) {
    setPassStatus(scope, pass, 'ACTIVE')
    Object.assign(pass, validityFrom(formatDate(time), pass.product))
  } else if (pass.issueRetry === ISSUE_POLLS && time - pass.statusChangedAt > ISSUE_WITHIN_MS) {
    setPassStatus(scope, pass, 'MANUAL')
  }
}

/** Products don't store an interval for the type FIXED, so such a pass also lasts 365 days. */
const validityFrom = (day: string, { validType }: Pick<PassProduct, 'validType'>) => ({
  validStart: day,
  validEnd: validType === 'NATURAL_YEAR' ? `${day.slice(0, 4)}-12-31` : moveDay(day, 364),
})

/** The status before freezing, if frozen: freezing an ended pass must not make it valid again. */
const statusBeforeFreeze = ({ status, prevStatus }: AnnualPass) =>
  status === 'FROZEN' ? prevStatus! : status

const isExpired = ({ validEnd }: AnnualPass, today: string) => !!validEnd && validEnd < today

const isOver = (pass: AnnualPass, today: string) =>
  ENDED_PASS_STATUSES.includes(statusBeforeFreeze(pass)) || isExpired(pass, today)

/** The status as text. A pass past its last day counts as expired, also before `expirePasses` has run. */
const stateOf = (pass: AnnualPass, today: string) =>
  PASS_STATUS[isExpired(pass, today) ? 'EXPIRED' : pass.status]

type PassOrder = Pick<AnnualPass, 'userId' | 'orderNo' | 'product'> & {
  holder: Pick<PassMember, 'name' | 'certNo'>
}

/** Creates an unpaid pass. A repeated order number returns the existing one. */
export function orderPass(scope: Scope, { holder, ...order }: PassOrder): AnnualPass {
  const [existing] = annualPasses(scope).where(
    ({ userId, orderNo }) => userId === order.userId && orderNo === order.orderNo,
  )
  if (existing) return existing
  if (order.product.status !== 1) refuse('该年卡产品已停售')
  const currentPasses = annualPasses(scope).where(
    (pass) =>
      holderOf(pass).certNo === holder.certNo &&
      !isOver(pass, scope.day()) &&
      // An unpaid order of another user doesn't block this one.
      (!isUnpaid(pass) || pass.userId === order.userId),
  )
  if (currentPasses.length) refuse('该证件已有年卡，无需重复购买')
  return annualPasses(scope).add({
    ...order,
    product: { ...order.product },
    // Random, because the number alone is enough to enter the park.
    passNo: `NK${String(randomInt(1e10)).padStart(10, '0')}`,
    status: 'PENDING_PAY',
    statusChangedAt: scope.now(),
    lastPoll: scope.now(),
    members: [{ ...holder, id: 1, phone: '', relation: 'SELF', status: 1 }],
    entries: [],
    issueRetry: 0,
  })
}

const isUnpaid = (pass: AnnualPass) => statusBeforeFreeze(pass) === 'PENDING_PAY'

/** Moves an unpaid pass to its next status. A frozen pass gets that status when it is unfrozen. */
function leaveUnpaid(scope: Scope, pass: AnnualPass, status: PassStatus): void {
  if (pass.status === 'FROZEN') pass.prevStatus = status
  else setPassStatus(scope, pass, status)
}

/** Several users may have ordered a pass for the same person. Once one is paid, the unpaid others are cancelled. */
function cancelOtherOrders(scope: Scope, paid: AnnualPass): void {
  const { certNo } = holderOf(paid)
  for (const pass of annualPasses(scope).where((one) => isUnpaid(one) && holderOf(one).certNo === certNo)) {
    leaveUnpaid(scope, pass, 'REFUNDED')
    pass.issueMsg = '持卡人已有年卡，本单已取消'
  }
}

/** The payment page of an unpaid pass. An expired payment is replaced by a new one. */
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
    onExpired() {
      pass.payment = undefined
    },
  })
  return pass.payment
}

export function freezePass(scope: Scope, pass: AnnualPass, freeze: boolean): void {
  const isFrozen = pass.status === 'FROZEN'
  if (isFrozen !== freeze) setPassStatus(scope, pass, freeze ? 'FROZEN' : pass.prevStatus!)
}

const REFUNDABLE: PassStatus[] = ['PENDING_PAY', 'ISSUING', 'ACTIVE', 'PARTIAL_USED']

/** Starts a refund. Does nothing when one has been started before. */
export function refundPass(scope: Scope, pass: AnnualPass): void {
  if (pass.status === 'REFUNDING' || pass.status === 'REFUNDED') return
  const today = scope.day()
  if (!REFUNDABLE.includes(pass.status) || isExpired(pass, today)) {
    refuse(`年卡${stateOf(pass, today)}，不能申请退款`)
  }
  // Nothing was paid, so the refund is complete at once.
  if (pass.status === 'PENDING_PAY') return setPassStatus(scope, pass, 'REFUNDED')
  const { entries, product } = pass
  const refundCent = product.priceCent - entries.length * dayTicketCent(scope)
  if (refundCent <= 0) refuse(`年卡已入园 ${entries.length} 次，按单日票价扣除后没有可退金额`)
  startRefund(scope, pass, refundCent)
}

/** The price of a day ticket. A refund is reduced by it for each entry. */
const dayTicketCent = (scope: Scope): number =>
  ticketTypes(scope).where(({ category }) => category === 'adult')[0]?.priceCent ?? 0

function startRefund(scope: Scope, pass: AnnualPass, refundCent: number): void {
  pass.refundCent = refundCent
  pass.issueMsg = `退款 ${formatMoney(refundCent)}` // Buyer and staff see the refunded amount only here.
  setPassStatus(scope, pass, 'REFUNDING')
}

/** Handles a pass that couldn't be issued: tries again or refunds it. */
export function handleManually(scope: Scope, pass: AnnualPass, action: 'RETRY' | 'REFUND'): void {
  if (pass.status !== 'MANUAL') refuse(`年卡${PASS_STATUS[pass.status]}，无需人工处理`)
  if (action === 'REFUND') return startRefund(scope, pass, pass.product.priceCent)
  setPassStatus(scope, pass, 'ISSUING')
  // A retry means that staff have fixed the cause.
  Object.assign(pass, { issueRetry: 0, issueMsg: undefined, issueFault: undefined })
}

/** Expires all passes past their last day and returns their number. */
export function expirePasses(scope: Scope): number {
  const ended = annualPasses(scope).where(
    (pass) => ['ACTIVE', 'PARTIAL_USED', 'USED_UP'].includes(pass.status) && isExpired(pass, scope.day()),
  )
  for (const pass of ended) setPassStatus(scope, pass, 'EXPIRED')
  return ended.length
}

export function checkFamilyChange(scope: Scope, pass: AnnualPass): void {
  if (isOver(pass, scope.day()) || pass.status === 'FROZEN') {
    refuse(`年卡${stateOf(pass, scope.day())}，不能变更家庭成员`)
  }
}

/** A removed member who entered today counts until tomorrow. Otherwise, any number of people could enter in turn. */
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

/** The reason why a pass can't be used today; undefined when it can. */
export function whyPassRefused(scope: Scope, { status, validEnd }: AnnualPass): string | undefined {
  if (status !== 'ACTIVE' && status !== 'PARTIAL_USED') return `年卡${PASS_STATUS[status]}，不能入园`
  return validEnd! < scope.day() ? `年卡已于 ${validEnd} 到期` : undefined
}

export function enterWithPass(scope: Scope, pass: AnnualPass, entry: Omit<PassEntry, 'time'>): void {
  pass.entries.push({ ...entry, time: scope.now() })
  const left = entriesLeft(pass)
  if (left === 0) setPassStatus(scope, pass, 'USED_UP')
  else if (left && pass.status === 'ACTIVE') setPassStatus(scope, pass, 'PARTIAL_USED')
}
