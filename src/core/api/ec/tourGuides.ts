/*
 * Sends the requests for tour guides and the orders placed with them. The paths share the prefix
 * `/api/v1/ec/guide` with `ecGuideApi`, whose paths go on with `poi`, `route` or `audio`.
 */
import { apiPath, ecHttp } from '@/core/http'
import type { Id } from '@/core/records/common'
import type {
  GuideOrder,
  GuideOrderWrite,
  TourGuideProfile,
  TourGuideWrite,
} from '@/core/records/ec/tourGuides'

export const ecTourGuideApi = {
  list: () => ecHttp.list<TourGuideProfile>('/api/v1/ec/guide/list'),
  detail: (id: Id) => ecHttp.get<unknown>(apiPath`/api/v1/ec/guide/${id}`),
  // The reply holds at most a `tip`, not the order; `myOrders` is the call that returns orders.
  createOrder: (body: GuideOrderWrite) =>
    ecHttp.post<{ tip?: string } | null>('/api/v1/ec/guide/order/create', body),
  myOrders: () => ecHttp.list<GuideOrder>('/api/v1/ec/guide/order/my'),
  managePage: ecHttp.pageOf<TourGuideProfile, { keyword?: string; status?: number }>(
    '/api/v1/ec/guide/manage/page',
  ),
  create: (body: TourGuideWrite) => ecHttp.post<unknown>('/api/v1/ec/guide', body),
  update: (id: Id, body: TourGuideWrite) => ecHttp.put<unknown>(apiPath`/api/v1/ec/guide/${id}`, body),
  remove: (id: Id) => ecHttp.del<unknown>(apiPath`/api/v1/ec/guide/${id}`),
}
