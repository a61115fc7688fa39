/*
 * Sends the requests for annual passes, from products and orders to family members and refunds. It
 * keeps no state and checks no order of calls: that is up to the caller, who identifies an
 * existing pass by its `passNo`.
 */
import { http } from '@/core/http'
import type {
  AnnualPassDetail,
  AnnualPassOrder,
  AnnualPassOrderReply,
  AnnualPassProduct,
  AnnualPassProductWrite,
  AnnualPassQuery,
  AnnualPassRecord,
  PassFamilyMember,
  PassFamilyWrite,
} from '@/core/records/annualPasses'
import type { Id, Page } from '@/core/records/common'

/**
 * The part of a record that polling returns. It has no `passNo`, so the caller must remember which
 * pass was polled.
 */
type IssueState = Pick<AnnualPassRecord, 'status' | 'statusText' | 'issueRetry' | 'issueMsg'>
type ManualAction = { passNo: string; action: 'RETRY' | 'REFUND'; handler: string; result: string }

export const annualPassApi = {
  product: (query: { onlyOnSale: boolean }) =>
    http.list<AnnualPassProduct>('/api/v1/annual/pass/product', query),
  saveProduct: (body: AnnualPassProductWrite) => http.post<unknown>('/api/v1/annual/pass/product/save', body),
  create: (body: AnnualPassOrder) => http.post<AnnualPassOrderReply>('/api/v1/annual/pass/create', body),
  paid: (body: object) => http.post<unknown>('/api/v1/annual/pass/paid', body),
  poll: (body: { passNo: string }) => http.post<IssueState>('/api/v1/annual/pass/poll', body),
  manual: (body: ManualAction) => http.post<unknown>('/api/v1/annual/pass/manual', body),
  // Serves both directions: `freeze` is false to lift the freeze.
  freeze: (body: { passNo: string; freeze: boolean; reason: string }) =>
    http.post<unknown>('/api/v1/annual/pass/freeze', body),
  // The reply may be null or have only some fields of the record, so it can't simply replace one.
  refund: (body: { passNo: string; reason: string }) =>
    http.post<Partial<AnnualPassRecord> | null>('/api/v1/annual/pass/refund', body),
  consume: (body: object) => http.post<unknown>('/api/v1/annual/pass/consume', body),
  // Takes no `passNo`, as it isn't aimed at a single pass.
  expire: () => http.post<{ expired?: number } | null>('/api/v1/annual/pass/expire'),
  sync: (body: object) => http.post<unknown>('/api/v1/annual/pass/sync', body),
  addFamily: (body: PassFamilyWrite) => http.post<PassFamilyMember[]>('/api/v1/annual/pass/family/add', body),
  removeFamily: (body: { passNo: string; memberId: Id }) =>
    http.post<PassFamilyMember[]>('/api/v1/annual/pass/family/remove', body),
  family: (passNo: string) => http.list<PassFamilyMember>('/api/v1/annual/pass/family', { passNo }),
  // Unlike the lists, this returns a page object, and any of its fields may be absent.
  page: (query: AnnualPassQuery) =>
    http.get<Partial<Page<AnnualPassRecord>>>('/api/v1/annual/pass/page', query),
  detail: (passNo: string) => http.get<AnnualPassDetail | null>('/api/v1/annual/pass/detail', { passNo }),
  my: (userId: Id) => http.list<AnnualPassRecord>('/api/v1/annual/pass/my', { userId }),
  summary: () => http.get<{ byStatus?: Record<string, number> } | null>('/api/v1/annual/pass/summary'),
}
