import { apiPath, ecHttp } from '@/core/http'
import type { EcPage, EcPageQuery, Id } from '@/core/records/common'
import type {
  AppointmentRequest,
  BlacklistEntry,
  BlacklistWrite,
  BookableProject,
  BookableProjectWrite,
  ProjectBooking,
  ProjectBookingQuery,
  ProjectBookingRow,
  ProjectTimeslot,
  TimeslotBatchRequest,
} from '@/core/records/ec/appointments'

export const ecAppointmentApi = {
  projects: () => ecHttp.list<BookableProject>('/api/v1/ec/appointment/project/list'),
  /** The slots of one day, or of all days if there is no `date`. */
  timeslots: (query: { projectId: Id; date?: string }) =>
    ecHttp.list<ProjectTimeslot>('/api/v1/ec/appointment/timeslot/list', query),
  createRecord: (body: AppointmentRequest) =>
    ecHttp.post<unknown>('/api/v1/ec/appointment/record/create', body),
  cancelRecord: (recordId: Id) =>
    ecHttp.post<unknown>('/api/v1/ec/appointment/record/cancel', undefined, { params: { recordId } }),
  records: (query: EcPageQuery) =>
    ecHttp.get<Partial<EcPage<ProjectBooking>>>('/api/v1/ec/appointment/record/list', query),
  adminRecords: (query: EcPageQuery & ProjectBookingQuery) =>
    ecHttp.get<Partial<EcPage<ProjectBookingRow>>>('/api/v1/ec/appointment/record/admin/list', query),
  verifyRecord: (recordId: Id) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/appointment/record/${recordId}/verify`),
  createProject: (body: BookableProjectWrite) => ecHttp.post<unknown>('/api/v1/ec/appointment/project', body),
  updateProject: (id: Id, body: BookableProjectWrite) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/appointment/project/${id}`, body),
  removeProject: (id: Id) => ecHttp.del<unknown>(apiPath`/api/v1/ec/appointment/project/${id}`),
  /** Turns the project's hot mark on or off. */
  refreshHot: (id: Id) => ecHttp.put<unknown>(apiPath`/api/v1/ec/appointment/project/${id}/refresh-hot`),
  generateTimeslot: (body: TimeslotBatchRequest) =>
    ecHttp.post<unknown>('/api/v1/ec/appointment/timeslot', body),
  updateTimeslot: (id: Id, body: object) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/appointment/timeslot/${id}`, body),
  removeTimeslot: (id: Id) => ecHttp.del<unknown>(apiPath`/api/v1/ec/appointment/timeslot/${id}`),
  blacklist: (query: EcPageQuery & { keyword?: string }) =>
    ecHttp.get<Partial<EcPage<BlacklistEntry>>>('/api/v1/ec/appointment/blacklist', query),
  createBlacklist: (body: BlacklistWrite) => ecHttp.post<unknown>('/api/v1/ec/appointment/blacklist', body),
  removeBlacklist: (id: Id) => ecHttp.del<unknown>(apiPath`/api/v1/ec/appointment/blacklist/${id}`),
}

export const ecAppointmentExtApi = {
  saveQueueRemind: (projectId: Id, body: object) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/appointment/project/${projectId}/queue-remind`, body),
}
