import { ecHttp } from '@/core/http'
import type { Id } from '@/core/records/common'
import type {
  BookingStatus,
  VisitorComment,
  CommentedKind,
  CommentWrite,
  ServiceBooking,
  ServiceBookingRequest,
  ShowSession,
  TransitLine,
} from '@/core/records/ec/bookings'

export const ecBookingApi = {
  shows: () => ecHttp.list<ShowSession>('/api/v1/ec/show/list'),
  transit: () => ecHttp.list<TransitLine>('/api/v1/ec/transit/list'),
  comments: (query: { bizType: CommentedKind; bizId: Id }) =>
    ecHttp.list<VisitorComment>('/api/v1/ec/comment/list', query),
  addComment: (body: CommentWrite) => ecHttp.post<unknown>('/api/v1/ec/comment/add', body),
  createBooking: (body: ServiceBookingRequest) =>
    ecHttp.post<ServiceBooking>('/api/v1/ec/booking/create', body),
  myBookings: (status?: BookingStatus) => ecHttp.list<ServiceBooking>('/api/v1/ec/booking/mine', { status }),
  cancelBooking: (bookingNo: string) => ecHttp.post<unknown>('/api/v1/ec/booking/cancel', { bookingNo }),
}
