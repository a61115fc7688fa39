/*
 * Keeps a user's list of visitors with their real names, and checks an identity with the service.
 */
import { http } from '@/core/http'
import type { Id } from '@/core/records/common'
import type {
  RealnameCheck,
  RealnameCheckRequest,
  RealnameVisitor,
  RealnameVisitorWrite,
} from '@/core/records/travellers'

export const realnameApi = {
  saveVisitor: (body: RealnameVisitorWrite) => http.post<unknown>('/api/v1/realname/visitor/save', body),
  // Needs the user's id as well as the visitor's, both in the body.
  removeVisitor: (body: { userId: Id; id: number }) =>
    http.post<unknown>('/api/v1/realname/visitor/remove', body),
  // Lists the visitors of one user, while `visitorPage` searches by keyword.
  myVisitors: (userId: Id) => http.list<RealnameVisitor>('/api/v1/realname/visitor/my', { userId }),
  visitorPage: http.pageOf<RealnameVisitor, { keyword: string }>('/api/v1/realname/visitor/page'),
  verify: (body: RealnameCheckRequest) => http.post<RealnameCheck>('/api/v1/realname/verify', body),
  // Takes several visitors of one user in a single request.
  touch: (body: { userId: Id; visitorIds: number[] }) => http.post<unknown>('/api/v1/realname/touch', body),
}
