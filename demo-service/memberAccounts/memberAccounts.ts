/*
 * Answers the requests about member accounts, from opening one to paying with it and correcting
 * it. `accountFor` finds the account and, through `memberOf`, decides whether the caller may act
 * for another user. The handlers then read and check their own fields, but leave changes of money
 * and points to the functions of the member book and of card payments. Replies are built by
 * `accountView` and `entryView`, so that names, phone numbers and the details of corrections don't
 * go out in full.
 */
import { formatDateTime } from '../../src/core/lib/dates'
import {
  MEMBER_BOOKS,
  MEMBER_STATUS,
  RECHARGE_CHANNELS,
  type MemberAccountRecord,
  type MemberLedgerEntry,
  type MemberPaySplit,
  type MemberRechargeReply,
} from '../../src/core/records/memberAccounts'
import { OUTSIDE_ROLES } from '../accounts/roles'
import { users } from '../accounts/users'
import { allow, signedIn, type Area } from '../core/access'
import type { Call, Handler } from '../core/call'
import { cents, id, oneOf, optional, withMessage, text, integer, yesNo } from '../core/input'
import { asAdded, pageOf } from '../core/lists'
import { refuse } from '../core/refusal'
import { maskName, maskPhone } from '../core/visitors'
import type { Scope } from '../core/world'
import { cancelCardPayment, payFromCard, topUpByPayment } from './cardPayments'
import {
  accountOf,
  adjust,
  bookOnce,
  earnPoints,
  isOverDayLimit,
  memberAccounts,
  memberLedger,
  requireUsable,
  openAccount,
  topUp,
  type LedgerEntry,
  type MemberAccount,
} from './memberBook'

const MANAGE = 'member:account:manage'
/**
 * In cents, so 5000 yuan. The check uses `>`, so a top-up of exactly 500_000 passes.
 */
const TOP_UP_LIMIT_CENT = 500_000

/** The balance of a lost or closed account is frozen. */
const isUsable = ({ status }: MemberAccount) => status === 'NORMAL'
const heldCent = ({ principalCent, giftCent }: MemberAccount) => principalCent + giftCent

/**
 * The held money is shown either as available or as frozen, never split. With 20_000 principal and
 * 3000 gift money, a normal account shows 23_000 available and 0 frozen, a lost one 0 and 23_000.
 */
function accountView(account: MemberAccount): MemberAccountRecord {
  const { accountId, userId, name, phone, status, levelCode, growth, principalCent, giftCent, points } =
    account
  const availableCent = isUsable(account) ? heldCent(account) : 0
  return {
    accountId,
    userId,
    nameMask: maskName(name),
    phoneMask: maskPhone(phone),
    status,
    identity: { levelCode, growth },
    balance: { principalCent, giftCent, frozenCent: heldCent(account) - availableCent, availableCent },
    point: { balance: points },
  }
}

/** The user whose account is requested: the caller, or any user for administrators of member accounts. */
function memberOf(call: Call): number {
  // Without a `userId` the request is about the caller, so members needn't send one.
  const { userId } = call.read({ userId: optional(id, call.user.userId) })
  if (userId !== call.user.userId && !call.hasRight(MANAGE)) refuse('只能操作本人的会员账户')
  return userId
}

const accountFor = (call: Call): MemberAccount =>
  accountOf(call.scope, memberOf(call)) ?? refuse('尚未开通会员账户')

/** Makes a handler that changes an account and returns it. */
const changing =
  (change: (call: Call, account: MemberAccount) => void): Handler =>
  (call) => {
    // The change works on this same object, so the view that is built afterwards shows the new
    // state.
    const account = accountFor(call)
    change(call, account)
    return accountView(account)
  }

const bizNo = text(40)

function checkTopUp(scope: Scope, account: MemberAccount, cent: number): void {
  requireUsable(account, '充值')
  if (cent > TOP_UP_LIMIT_CENT) refuse('单笔充值不能超过 5000 元')
  if (isOverDayLimit(scope, account, cent)) refuse('单日充值不能超过 10000 元')
}

/** Staff credit the accounts of other users directly. Users top up their own account by paying. */
function recharge(call: Call): MemberRechargeReply {
  const { scope, user } = call
  const account = accountFor(call)
  // The upper bound here only limits the input. The real limit per top-up is in `checkTopUp`.
  const request = call.read({
    cent: withMessage('请填写充值金额', integer(1, 100_000_000)),
    giftCent: optional(cents, 0),
    channel: oneOf(RECHARGE_CHANNELS),
    bizNo,
  })
  // Passed on as a function, so that `bookOnce` can skip it for a repeated request. Checked up
  // front, a repeat would count its own first booking: after two top-ups of 500_000 the day's
  // limit of 1_000_000 is reached, and sending the second one again would be refused instead of
  // answered.
  const check = () => checkTopUp(scope, account, request.cent)
  // Only callers with the management right get here, because `memberOf` has refused others.
  if (account.userId !== user.userId) {
    // A refusal in `check` leaves the business number unused, so the same number can be sent again
    // later.
    bookOnce(scope, account, request, () => {
      check()
      topUp(scope, account, request)
    })
    return accountView(account)
  }
  if (request.giftCent) refuse('赠送金由景区发放')
  if (request.channel === 'CASH') refuse('现金充值请到景区会员服务台办理')
  const payment = topUpByPayment(scope, account, request, check)
  return { ...accountView(account), ...payment }
}

function pay(call: Call): MemberPaySplit {
  const account = accountFor(call)
  const request = call.read({
    amountCent: withMessage('请填写支付金额', integer(1, 100_000_000)),
    usePoint: yesNo,
    bizNo,
  })
  // `accountFor` lets administrators through to any account, so this check is what keeps them from
  // spending a member's money.
  if (account.userId !== call.user.userId) refuse('只能使用本人的会员账户支付')
  // `rest` goes into the reply only while the order has no pay time. Otherwise `false` is spread,
  // which adds no fields.
  const { split, order, rest } = payFromCard(call.scope, account, request)
  const { giftCent, principalCent, pointUsed, pointDeductCent, thirdPartyCent } = split
  return {
    giftCent,
    principalCent,
    pointUsed,
    pointDeductCent,
    thirdPartyCent,
    account: accountView(account),
    ...(!order.payTime && rest),
  }
}

function changeStatus(call: Call, account: MemberAccount): void {
  const { status } = call.read({ status: oneOf(MEMBER_STATUS) })
  // Looks at the new and the old status, so both closing and reopening need the right. Members can
  // switch between the other states themselves.
  if ([status, account.status].includes('CLOSED') && !call.hasRight(MANAGE)) {
    refuse('注销或恢复已注销的会员账户，请联系景区会员服务台')
  }
  account.status = status
}

/** Administrators may not credit or adjust their own account. */
function refuseOwnAccount({ user }: Call, { userId }: MemberAccount): void {
  // Also catches a request that names no user, since `memberOf` then falls back to the caller.
  if (userId === user.userId) refuse('不能为本人的会员账户发放积分或调账，请由其他管理员办理')
}

function grantPoints(call: Call, account: MemberAccount): void {
  refuseOwnAccount(call, account)
  const { scope, read } = call
  const gain = read({
    points: withMessage('积分须为不小于 0 的整数', integer()),
    growth: withMessage('成长值须为不小于 0 的整数', integer()),
    bizNo,
  })
  // One of the two is enough. Growth alone raises the level without a ledger entry.
  if (!gain.points && !gain.growth) refuse('请填写积分或成长值')
  earnPoints(scope, account, gain)
}

function adjustBook(call: Call, account: MemberAccount): void {
  refuseOwnAccount(call, account)
  const { scope, user, read } = call
  const { accountType, delta, reason, reviewerId } = read({
    accountType: oneOf(MEMBER_BOOKS),
    delta: withMessage('请填写调账数额', integer(-100_000_000, 100_000_000)),
    reason: withMessage('调账必须填写原因', text(200)),
    reviewerId: withMessage('请填写复核人ID', id),
  })
  // Zero lies inside the accepted range, but would leave no trace in the ledger.
  if (!delta) refuse('请填写调账数额')
  if (reviewerId === user.userId) refuse('复核人不能是当前操作人')
  const reviewer = users(scope).find(reviewerId)
  // An unknown reviewer ID gives `undefined` and ends in the same refusal as a disabled user.
  const isStaff =
    !!reviewer?.status && reviewer.tenantId === scope.tenantId && !OUTSIDE_ROLES.includes(reviewer.roleCode)
  if (!isStaff) {
    refuse('复核人须是本景区在职员工')
  }
  // The amount is in points or cents, depending on the book. `adjust` divides cents between
  // principal and gift money.
  const change = accountType === 'POINT' ? { points: delta } : { cent: delta }
  adjust(scope, account, change, { reason, reviewerId })
}

function totals({ scope }: Call) {
  const accounts = memberAccounts(scope).all()
  const sum = (of: (account: MemberAccount) => number, some = accounts) =>
    some.reduce((total, account) => total + of(account), 0)
  const usable = accounts.filter(isUsable)
  // Principal and gift money cover all accounts, so their total equals frozen plus available
  // money.
  const availableCent = sum(heldCent, usable)
  return {
    accountCount: accounts.length,
    principalCent: sum(({ principalCent }) => principalCent),
    giftCent: sum(({ giftCent }) => giftCent),
    frozenCent: sum(heldCent) - availableCent,
    availableCent,
    pointTotal: sum(({ points }) => points),
    abnormalCount: accounts.length - usable.length,
  }
}

/** Members may not see the reason for an adjustment and its reviewer. */
const HIDDEN = { reason: undefined, reviewerId: undefined }

/**
 * `HIDDEN` must come after the entry, because the later spread overwrites the reason and reviewer.
 */
const entryView = (entry: LedgerEntry): MemberLedgerEntry => ({
  ...entry,
  ...HIDDEN,
  createTime: formatDateTime(entry.time),
})

/** The ledger of one account. Administrators who don't select a user get the ledger of all accounts. */
function ledger(call: Call) {
  const showsAll = !call.query.userId && call.hasRight(MANAGE)
  const accountId = showsAll ? undefined : accountOf(call.scope, memberOf(call))?.accountId
  return pageOf(memberLedger, {
    filterBy: ['bizType'],
    // A user without an account has an undefined `accountId`, which matches no entry, so the list
    // is empty rather than refused.
    only: (entry) => showsAll || entry.accountId === accountId,
    view: entryView,
  })(call)
}

/**
 * Routes in the first group check the management right themselves where they need it, in
 * `memberOf` and `changeStatus`.
 */
export const memberAccountArea: Area = {
  ...signedIn({
    'POST /api/v1/member/account/open': ({ scope, user }) => accountView(openAccount(scope, user)),
    'GET /api/v1/member/account/view': (call) => accountView(accountFor(call)),
    'GET /api/v1/member/account/ledger': ledger,
    'POST /api/v1/member/account/recharge': recharge,
    'POST /api/v1/member/account/pay': pay,
    'POST /api/v1/member/account/pay/rollback': changing((call, account) =>
      cancelCardPayment(call.scope, account, call.read({ bizNo }).bizNo),
    ),
    'POST /api/v1/member/account/status': changing(changeStatus),
  }),
  ...allow(MANAGE, {
    'GET /api/v1/member/account/summary': totals,
    'GET /api/v1/member/account/page': pageOf(memberAccounts, {
      search: ['name', 'phone'],
      filterBy: ['levelCode'],
      order: asAdded,
      view: accountView,
    }),
    'POST /api/v1/member/account/points': changing(grantPoints),
    'POST /api/v1/member/account/adjust': changing(adjustBook),
  }),
}
