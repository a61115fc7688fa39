import { ecHttp } from '@/core/http'
import type { Id } from '@/core/records/common'
import type { Comment, CommentedKind, CommentWrite } from '@/core/records/ec/bookings'

export const ecBookingApi = {
  shows: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/show/list', query),
  transit: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/transit/list', query),
  comments: (query: { bizType: CommentedKind; bizId: Id }) =>
    ecHttp.list<Comment>('/api/v1/ec/comment/list', query),
  addComment: (body: CommentWrite) => ecHttp.post<unknown>('/api/v1/ec/comment/add', body),
  createBooking: (body: object) => ecHttp.post<unknown>('/api/v1/ec/booking/create', body),
  myBookings: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/booking/mine', query),
  cancelBooking: (body: object) => ecHttp.post<unknown>('/api/v1/ec/booking/cancel', body),
}
