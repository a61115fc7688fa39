/*
 * Sends the requests for trip plans, and for the figures and the training of the model. `plan`
 * posts a `TripRequest`, and `mine` and `detail` read plans back; the calls under `admin` serve
 * the office.
 */
import { apiPath, ecHttp } from '@/core/http'
import type { Id } from '@/core/records/common'
import type {
  TripModelOverview,
  TripModelVersion,
  TripOptions,
  TripPlanRecord,
  TripPlanRow,
  TripRequest,
  TripTraining,
  TripTrendDay,
} from '@/core/records/ec/trips'

export const ecTripApi = {
  options: () => ecHttp.get<TripOptions | null>('/api/v1/ec/trip/options'),
  plan: (body: TripRequest) => ecHttp.post<TripPlanRecord | null>('/api/v1/ec/trip/plan', body),
  // `visitorKey` has no default, because it tells the server whose plans to list.
  mine: (visitorKey: string, limit = 20) =>
    ecHttp.list<TripPlanRow>('/api/v1/ec/trip/mine', { visitorKey, limit }),
  detail: (planId: Id) => ecHttp.get<TripPlanRecord | null>(apiPath`/api/v1/ec/trip/detail/${planId}`),
  adminOverview: () => ecHttp.get<TripModelOverview | null>('/api/v1/ec/trip/admin/overview'),
  // Defaults differ between these calls: 15 days here, a limit of 12 in `adminGrowth` and 30 in
  // `adminSamples`.
  adminTrend: (days = 15) => ecHttp.list<TripTrendDay>('/api/v1/ec/trip/admin/trend', { days }),
  adminList: ecHttp.listOf<TripPlanRow, { keyword?: string; limit: number }>('/api/v1/ec/trip/admin/list'),
  adminGrowth: (limit = 12) => ecHttp.list<TripModelVersion>('/api/v1/ec/trip/admin/growth', { limit }),
  adminSamples: (limit = 30) => ecHttp.get<unknown>('/api/v1/ec/trip/admin/samples', { limit }),
  // Collecting and training are separate requests; neither call sends the other.
  adminCollect: () => ecHttp.post<unknown>('/api/v1/ec/trip/admin/collect'),
  adminTrain: () => ecHttp.post<TripTraining | null>('/api/v1/ec/trip/admin/train'),
}
