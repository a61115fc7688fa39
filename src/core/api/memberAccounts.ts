/*
 * Typed calls for member accounts: opening them, moving balance and points, and reading single
 * accounts, pages of accounts and their ledger. Calls that change an existing account mostly reply
 * with the account record, so a caller can replace its copy without a second read; `recharge` and
 * `pay` reply with types of their own.
 */
import { http } from '@/core/http'
import type { Id, Page, PageQuery } from '@/core/records/common'
import type {
  MemberAccountRecord,
  MemberAdjustment,
  MemberLedgerEntry,
  MemberPayment,
  MemberPaySplit,
  MemberPointsGrant,
  MemberRecharge,
  MemberRechargeReply,
  MemberStatus,
  MemberTotals,
} from '@/core/records/memberAccounts'

interface AccountQuery extends PageQuery {
  /** Part of the holder's name or phone number. */
  keyword: string
  /**
   * Required, so a caller that does not filter by level still has to pass a string.
   */
  levelCode: string
}

interface LedgerQuery extends PageQuery {
  /** If left out, the entries of all accounts. */
  userId?: number
  bizType: string
}

export const memberAccountApi = {
  open: (body: { userId: number }) => http.post<unknown>('/api/v1/member/account/open', body),
  view: (userId: Id) => http.get<MemberAccountRecord>('/api/v1/member/account/view', { userId }),
  recharge: (body: MemberRecharge) => http.post<MemberRechargeReply>('/api/v1/member/account/recharge', body),
  pay: (body: MemberPayment) => http.post<MemberPaySplit>('/api/v1/member/account/pay', body),
  // Names the payment by `bizNo` together with the account's `userId`; no amount is passed, so a
  // rollback of part of a payment cannot be asked for here.
  rollback: (body: { userId: number; bizNo: string }) =>
    http.post<MemberAccountRecord>('/api/v1/member/account/pay/rollback', body),
  points: (body: MemberPointsGrant) => http.post<MemberAccountRecord>('/api/v1/member/account/points', body),
  adjust: (body: MemberAdjustment) => http.post<MemberAccountRecord>('/api/v1/member/account/adjust', body),
  status: (body: { userId: number; status: MemberStatus }) =>
    http.post<MemberAccountRecord>('/api/v1/member/account/status', body),
  // The page is `Partial`: rows and counters may each be missing, and callers need a fallback for
  // every field they read. The same holds for `ledger`.
  page: (query: AccountQuery) =>
    http.get<Partial<Page<MemberAccountRecord>>>('/api/v1/member/account/page', query),
  ledger: (query: LedgerQuery) =>
    http.get<Partial<Page<MemberLedgerEntry>>>('/api/v1/member/account/ledger', query),
  summary: () => http.get<MemberTotals>('/api/v1/member/account/summary'),
}
