/*
 * Groups the calls for member cards, member accounts, annual passes and real-name visitors into
 * four stateless objects over `http`. Card and visitor calls are partly typed, while account and
 * annual-pass calls take loose objects and return `unknown`, so their callers must check or cast a
 * reply before reading it. Cards are addressed by `cardNo` in some calls and by a numeric `cardId`
 * in others, and the two are not interchangeable.
 */
import { http } from '@/core/http'
import type { Id, Page, PageQuery } from '@/core/records/common'
import type {
  CardActivateRequest,
  CardActivateResult,
  CardIssueRequest,
  CardQuery,
  CardStats,
  MemberCardDetail,
  MemberCardRecord,
} from '@/core/records/members'
import type { RealnameVisitor, RealnameVisitorWrite } from '@/core/records/realname'

export const cardApi = {
  // The header is added when the key is non-empty; an empty string counts as no key. No key is
  // made here, so a caller that wants to repeat an attempt under the same key has to keep it and
  // pass it again.
  issue: (body: CardIssueRequest, idempotencyKey?: string) =>
    http.post<{ cardNo: string }>('/api/v1/card/issue', body, {
      headers: idempotencyKey ? { 'Idempotency-Key': idempotencyKey } : {},
    }),
  activate: (body: CardActivateRequest) => http.post<CardActivateResult>('/api/v1/card/activate', body),
  // The reply carries the refunded amount in yuan; the caller does not send an amount.
  refund: (body: { cardNo: string; reason: string }) =>
    http.post<{ refundAmountYuan: number }>('/api/v1/card/refund', body),
  // One endpoint serves both directions and `action` picks which, so a `reason` is needed for
  // unfreezing as well as for freezing.
  freeze: (body: { cardNo: string; action: 'FREEZE' | 'UNFREEZE'; reason: string }) =>
    http.post<unknown>('/api/v1/card/freeze', body),
  members: (query?: object) => http.get<unknown>('/api/v1/card/members', query),
  addMembers: (body: object) => http.post<unknown>('/api/v1/card/member/add', body),
  // Takes numeric ids, not the `cardNo` used by `issue`, `refund` and `detail`.
  removeMember: (body: { cardId: number; memberId: number }) =>
    http.post<unknown>('/api/v1/card/member/remove', body),
  page: (query: CardQuery & PageQuery) => http.get<Page<MemberCardRecord>>('/api/v1/card/page', query),
  detail: (cardNo: string) => http.get<MemberCardDetail>('/api/v1/card/detail', { cardNo }),
  // May resolve to null, unlike `page` and `detail`, so check the reply before reading a figure.
  stats: () => http.get<CardStats | null>('/api/v1/card/stats'),
  my: (query?: object) => http.get<unknown>('/api/v1/card/my', query),
}

/**
 * Has the same name and the same paths as the typed object in `memberAccounts.ts`; the import path
 * decides which one a caller gets. Here bodies are plain `object`, so the compiler does not notice
 * a missing or misspelt field. A changed path has to be changed in both places.
 */
export const memberAccountApi = {
  open: (body: object) => http.post<unknown>('/api/v1/member/account/open', body),
  view: (userId: Id) => http.get<unknown>('/api/v1/member/account/view', { userId }),
  recharge: (body: object) => http.post<unknown>('/api/v1/member/account/recharge', body),
  pay: (body: object) => http.post<unknown>('/api/v1/member/account/pay', body),
  rollback: (body: object) => http.post<unknown>('/api/v1/member/account/pay/rollback', body),
  points: (body: object) => http.post<unknown>('/api/v1/member/account/points', body),
  adjust: (body: object) => http.post<unknown>('/api/v1/member/account/adjust', body),
  status: (body: object) => http.post<unknown>('/api/v1/member/account/status', body),
  page: (query?: object) => http.get<unknown>('/api/v1/member/account/page', query),
  ledger: (query?: object) => http.get<unknown>('/api/v1/member/account/ledger', query),
  summary: () => http.get<unknown>('/api/v1/member/account/summary'),
}

/**
 * The calls for annual passes share no state, so a caller that creates a pass must carry its
 * identifiers into later calls itself. Reads of one pass take a `passNo`, while `my` takes a user
 * id.
 */
export const annualPassApi = {
  product: (query?: object) => http.get<unknown>('/api/v1/annual/pass/product', query),
  saveProduct: (body: object) => http.post<unknown>('/api/v1/annual/pass/product/save', body),
  create: (body: object) => http.post<unknown>('/api/v1/annual/pass/create', body),
  paid: (body: object) => http.post<unknown>('/api/v1/annual/pass/paid', body),
  poll: (body: object) => http.post<unknown>('/api/v1/annual/pass/poll', body),
  manual: (body: object) => http.post<unknown>('/api/v1/annual/pass/manual', body),
  freeze: (body: object) => http.post<unknown>('/api/v1/annual/pass/freeze', body),
  refund: (body: object) => http.post<unknown>('/api/v1/annual/pass/refund', body),
  consume: (body: object) => http.post<unknown>('/api/v1/annual/pass/consume', body),
  // Sends neither a body nor a pass number, so the caller cannot limit it to one pass.
  expire: () => http.post<unknown>('/api/v1/annual/pass/expire'),
  sync: (body: object) => http.post<unknown>('/api/v1/annual/pass/sync', body),
  addFamily: (body: object) => http.post<unknown>('/api/v1/annual/pass/family/add', body),
  removeFamily: (body: object) => http.post<unknown>('/api/v1/annual/pass/family/remove', body),
  family: (passNo: string) => http.get<unknown>('/api/v1/annual/pass/family', { passNo }),
  page: (query?: object) => http.get<unknown>('/api/v1/annual/pass/page', query),
  detail: (passNo: string) => http.get<unknown>('/api/v1/annual/pass/detail', { passNo }),
  my: (userId: Id) => http.get<unknown>('/api/v1/annual/pass/my', { userId }),
  summary: () => http.get<unknown>('/api/v1/annual/pass/summary'),
}

export const realnameApi = {
  // The write type differs from `RealnameVisitor`, the type that `myVisitors` returns, so a
  // visitor that was read may need converting before it is saved.
  saveVisitor: (body: RealnameVisitorWrite) => http.post<unknown>('/api/v1/realname/visitor/save', body),
  // Needs the owner's `userId` as well as the visitor's own `id`.
  removeVisitor: (body: { userId: Id; id: number }) =>
    http.post<unknown>('/api/v1/realname/visitor/remove', body),
  myVisitors: (userId: Id) => http.get<RealnameVisitor[]>('/api/v1/realname/visitor/my', { userId }),
  visitorPage: (query?: object) => http.get<unknown>('/api/v1/realname/visitor/page', query),
  verify: (body: object) => http.post<unknown>('/api/v1/realname/verify', body),
  // Takes several visitors of one user in a single request; an empty list is not filtered out here
  // and is sent too.
  touch: (body: { userId: Id; visitorIds: number[] }) => http.post<unknown>('/api/v1/realname/touch', body),
}
