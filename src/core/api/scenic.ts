/*
 * Serves three groups of screens: the parks with their spots and general information, the detailed
 * profile of a park, and the weather. In the profile, gates, spots and staff are saved and removed
 * by their own calls, apart from the profile itself. Saving sends the record in the body, while
 * removing puts its id in the path.
 */
import { apiPath, http } from '@/core/http'
import type { Id } from '@/core/records/common'
import type {
  RosterStaff,
  RosterStaffWrite,
  ScenicArea,
  ScenicGate,
  ScenicInfo,
  ScenicInfoWrite,
  ScenicGateWrite,
  ScenicProfileDicts,
  ScenicProfileQuery,
  ScenicProfileRecord,
  ScenicProfileRow,
  ScenicProfileWrite,
  ScenicSpot,
  ScenicSpotWrite,
  StaffImport,
  StaffImportReply,
  Weather,
} from '@/core/records/scenic'

export const scenicApi = {
  scenics: () => http.list<ScenicArea>('/api/v1/scenic/list'),
  spots: (scenicId: Id) => http.list<ScenicSpot>('/api/v1/spot/list', { scenicId }),
  // Without a tenant, or with an empty one, the parameter is undefined and the service has to
  // decide whose information it returns.
  info: (tenantId?: Id) =>
    http.get<ScenicInfo | null>('/api/v1/scenic/info', { tenantId: tenantId || undefined }),
  update: (body: ScenicInfoWrite) => http.put<void>('/api/v1/scenic/info', body),
}

export const scenicProfileApi = {
  dicts: () => http.get<ScenicProfileDicts>('/api/v1/scenic/profile/dicts'),
  list: http.pageOf<ScenicProfileRow, ScenicProfileQuery>('/api/v1/scenic/profile/list'),
  detail: (scenicId: Id) => http.get<ScenicProfileRecord>('/api/v1/scenic/profile/detail', { scenicId }),
  save: (body: ScenicProfileWrite) => http.post<ScenicProfileRecord>('/api/v1/scenic/profile/save', body),
  // The id is part of the path here, so `apiPath` throws for an empty one instead of sending a
  // DELETE to the parent path.
  remove: (scenicId: Id) => http.del<void>(apiPath`/api/v1/scenic/profile/${scenicId}`),
  // Both filters are optional and independent. An empty string, as from a cleared field, becomes
  // undefined.
  gates: (scenicId?: Id, gateType?: string) =>
    http.list<ScenicGate>('/api/v1/scenic/profile/gates', {
      scenicId: scenicId || undefined,
      gateType: gateType || undefined,
    }),
  saveGate: (body: ScenicGateWrite) => http.post<ScenicGate>('/api/v1/scenic/profile/gate/save', body),
  removeGate: (gateId: Id) => http.del<void>(apiPath`/api/v1/scenic/profile/gate/${gateId}`),
  saveSpot: (body: ScenicSpotWrite) => http.post<ScenicSpot>('/api/v1/scenic/profile/spot/save', body),
  removeSpot: (spotId: Id) => http.del<void>(apiPath`/api/v1/scenic/profile/spot/${spotId}`),
  saveStaff: (body: RosterStaffWrite) => http.post<RosterStaff>('/api/v1/scenic/profile/staff/save', body),
  removeStaff: (staffId: Id) => http.del<void>(apiPath`/api/v1/scenic/profile/staff/${staffId}`),
  importStaff: (body: StaffImport) =>
    http.post<StaffImportReply | null>('/api/v1/scenic/profile/staff/import', body),
}

export const weatherApi = {
  // Sends both coordinates or neither. `Number` gives NaN for missing or unreadable text and 0 for
  // an empty string, so "120.1" with "" sends no position. A coordinate of exactly 0 counts as
  // missing too.
  current: (lng?: number | string, lat?: number | string) =>
    http.get<Weather | null>(
      '/api/v1/weather/current',
      Number(lng) && Number(lat) ? { lng, lat } : undefined,
    ),
}
