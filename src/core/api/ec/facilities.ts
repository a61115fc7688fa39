/*
 * Sends the facility requests of visitors and of the office, so that callers pass plain values and
 * the paths stay in one place. Calls that concern one facility put its id into the path through
 * `apiPath`.
 */
import { apiPath, ecHttp } from '@/core/http'
import type { Id } from '@/core/records/common'
import type {
  ParkingSpotsUpdate,
  ServiceFacility,
  ServiceFacilityWrite,
  VisitorFacility,
} from '@/core/records/ec/facilities'

export const ecFacilityApi = {
  list: (facilityType?: string) => ecHttp.list<VisitorFacility>('/api/v1/ec/facility/list', { facilityType }),
  adminList: ecHttp.pageOf<ServiceFacility, { keyword?: string; facilityType?: string }>(
    '/api/v1/ec/facility/admin/list',
  ),
  detail: (id: Id) => ecHttp.get<unknown>(apiPath`/api/v1/ec/facility/${id}`),
  create: (body: ServiceFacilityWrite) => ecHttp.post<unknown>('/api/v1/ec/facility', body),
  update: (id: Id, body: ServiceFacilityWrite) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/facility/${id}`, body),
  remove: (id: Id) => ecHttp.del<unknown>(apiPath`/api/v1/ec/facility/${id}`),
  // Parking has its own path and body type, apart from the full `ServiceFacilityWrite` that
  // `update` sends.
  updateParking: (id: Id, body: ParkingSpotsUpdate) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/facility/${id}/parking`, body),
}
