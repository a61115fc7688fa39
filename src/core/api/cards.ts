import type { Yuan } from '@/core/lib/money'
import { http, withRequestKey } from '@/core/http'
import type {
  CardActivateRequest,
  CardActivateResult,
  CardIssueRequest,
  CardQuery,
  CardStats,
  MemberCardDetail,
  MemberCardRecord,
} from '@/core/records/cards'

export const cardApi = {
  issue: (body: CardIssueRequest, key?: string) =>
    http.post<{ cardNo: string }>('/api/v1/card/issue', body, withRequestKey(key)),
  activate: (body: CardActivateRequest) => http.post<CardActivateResult>('/api/v1/card/activate', body),
  refund: (body: { cardNo: string; reason: string }, key?: string) =>
    http.post<{ refundAmountYuan: Yuan }>('/api/v1/card/refund', body, withRequestKey(key)),
  freeze: (body: { cardNo: string; action: 'FREEZE' | 'UNFREEZE'; reason: string }) =>
    http.post<unknown>('/api/v1/card/freeze', body),
  members: (query?: object) => http.get<unknown>('/api/v1/card/members', query),
  addMembers: (body: object) => http.post<unknown>('/api/v1/card/member/add', body),
  removeMember: (body: { cardId: number; memberId: number }) =>
    http.post<unknown>('/api/v1/card/member/remove', body),
  page: http.pageOf<MemberCardRecord, CardQuery>('/api/v1/card/page'),
  detail: (cardNo: string) => http.get<MemberCardDetail>('/api/v1/card/detail', { cardNo }),
  stats: () => http.get<CardStats | null>('/api/v1/card/stats'),
  my: (query?: object) => http.get<unknown>('/api/v1/card/my', query),
}
