import { at, http } from '@/core/http'
import type { Id } from '@/core/records/common'
import type { ScenicArea, ScenicGate, ScenicSpot } from '@/core/records/scenic'

export const scenicApi = {
  scenics: () => http.get<ScenicArea[]>('/api/v1/scenic/list'),
  spots: (scenicId: Id) => http.get<ScenicSpot[]>('/api/v1/spot/list', { scenicId }),
  info: (tenantId?: Id) => http.get<unknown>('/api/v1/scenic/info', { tenantId: tenantId || undefined }),
  update: (body: object) => http.put<unknown>('/api/v1/scenic/info', body),
}

export const scenicProfileApi = {
  dicts: () => http.get<unknown>('/api/v1/scenic/profile/dicts'),
  list: (query?: object) => http.get<unknown>('/api/v1/scenic/profile/list', query),
  detail: (scenicId: Id) => http.get<unknown>('/api/v1/scenic/profile/detail', { scenicId }),
  save: (body: object) => http.post<unknown>('/api/v1/scenic/profile/save', body),
  remove: (scenicId: Id) => http.del<unknown>(at`/api/v1/scenic/profile/${scenicId}`),
  gates: (scenicId?: Id, gateType?: string) =>
    http.get<ScenicGate[]>('/api/v1/scenic/profile/gates', {
      scenicId: scenicId || undefined,
      gateType: gateType || undefined,
    }),
  saveGate: (body: object) => http.post<unknown>('/api/v1/scenic/profile/gate/save', body),
  removeGate: (gateId: Id) => http.del<unknown>(at`/api/v1/scenic/profile/gate/${gateId}`),
  saveSpot: (body: object) => http.post<unknown>('/api/v1/scenic/profile/spot/save', body),
  removeSpot: (spotId: Id) => http.del<unknown>(at`/api/v1/scenic/profile/spot/${spotId}`),
  saveStaff: (body: object) => http.post<unknown>('/api/v1/scenic/profile/staff/save', body),
  removeStaff: (staffId: Id) => http.del<unknown>(at`/api/v1/scenic/profile/staff/${staffId}`),
  importStaff: (body: object) => http.post<unknown>('/api/v1/scenic/profile/staff/import', body),
}

export const weatherApi = {
  current: (lng?: number | string, lat?: number | string) =>
    http.get<unknown>('/api/v1/weather/current', Number(lng) && Number(lat) ? { lng, lat } : undefined),
}
