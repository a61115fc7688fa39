import { at, ecHttp } from '@/core/http'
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

export const ecFacilityApi = {
  list: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/facility/list', query),
  adminList: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/facility/admin/list', query),
  detail: (id: Id) => ecHttp.get<unknown>(at`/api/v1/ec/facility/${id}`),
  create: (body: object) => ecHttp.post<unknown>('/api/v1/ec/facility', body),
  update: (id: Id, body: object) => ecHttp.put<unknown>(at`/api/v1/ec/facility/${id}`, body),
  remove: (id: Id) => ecHttp.del<unknown>(at`/api/v1/ec/facility/${id}`),
  updateParking: (id: Id, body: object) => ecHttp.put<unknown>(at`/api/v1/ec/facility/${id}/parking`, body),
}

export const ecTourGuideApi = {
  list: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/guide/list', query),
  detail: (id: Id) => ecHttp.get<unknown>(at`/api/v1/ec/guide/${id}`),
  createOrder: (body: object) => ecHttp.post<unknown>('/api/v1/ec/guide/order/create', body),
  myOrders: () => ecHttp.get<unknown>('/api/v1/ec/guide/order/my'),
  managePage: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/guide/manage/page', query),
  create: (body: object) => ecHttp.post<unknown>('/api/v1/ec/guide', body),
  update: (id: Id, body: object) => ecHttp.put<unknown>(at`/api/v1/ec/guide/${id}`, body),
  remove: (id: Id) => ecHttp.del<unknown>(at`/api/v1/ec/guide/${id}`),
}

export const ecHanfuApi = {
  list: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/hanfu/list', query),
  categories: () => ecHttp.get<unknown>('/api/v1/ec/hanfu/categories'),
  detail: (id: Id) => ecHttp.get<unknown>(at`/api/v1/ec/hanfu/${id}`),
  createOrder: (body: object) => ecHttp.post<unknown>('/api/v1/ec/hanfu/order/create', body),
  myOrders: () => ecHttp.get<unknown>('/api/v1/ec/hanfu/order/my'),
  managePage: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/hanfu/manage/page', query),
  create: (body: object) => ecHttp.post<unknown>('/api/v1/ec/hanfu', body),
  update: (id: Id, body: object) => ecHttp.put<unknown>(at`/api/v1/ec/hanfu/${id}`, body),
  remove: (id: Id) => ecHttp.del<unknown>(at`/api/v1/ec/hanfu/${id}`),
}
