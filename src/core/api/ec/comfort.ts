import { ecHttp } from '@/core/http'
import type { ComfortOverview, ComfortSample, ComfortTraining } from '@/core/records/ec/comfort'

export const ecComfortApi = {
  current: () => ecHttp.get<unknown>('/api/v1/ec/comfort/current'),
  infer: (refresh = true) =>
    ecHttp.post<unknown>('/api/v1/ec/comfort/infer', undefined, { params: { refresh } }),
  history: (days = 7) => ecHttp.get<unknown>('/api/v1/ec/comfort/history', { days }),
  overview: () => ecHttp.get<ComfortOverview | null>('/api/v1/ec/comfort/admin/overview'),
  channels: (hours = 24) => ecHttp.get<unknown>('/api/v1/ec/comfort/admin/channels', { hours }),
  collect: () => ecHttp.post<{ comfortScore?: number } | null>('/api/v1/ec/comfort/admin/collect'),
  train: () => ecHttp.post<ComfortTraining | null>('/api/v1/ec/comfort/admin/train'),
  cleanup: () => ecHttp.post<{ deleted?: number; kept?: number } | null>('/api/v1/ec/comfort/admin/cleanup'),
  growth: (limit = 12) => ecHttp.get<unknown>('/api/v1/ec/comfort/admin/growth', { limit }),
  samples: (limit = 30) => ecHttp.list<ComfortSample>('/api/v1/ec/comfort/admin/samples', { limit }),
  service: () => ecHttp.get<unknown>('/api/v1/ec/comfort/admin/service'),
  serviceTrend: (days = 30) => ecHttp.get<unknown>('/api/v1/ec/comfort/admin/service-trend', { days }),
}
