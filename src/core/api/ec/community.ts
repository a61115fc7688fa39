import { at, ecHttp } from '@/core/http'
import type { Id } from '@/core/records/common'

export const ecDriveApi = {
  routes: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/drive/route/list', query),
  routeDetail: (id: Id) => ecHttp.get<unknown>(at`/api/v1/ec/drive/route/${id}`),
  activities: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/drive/activity/list', query),
  activityDetail: (id: Id) => ecHttp.get<unknown>(at`/api/v1/ec/drive/activity/${id}`),
  signup: (body: object) => ecHttp.post<unknown>('/api/v1/ec/drive/activity/signup', body),
  cancelSignup: (activityId: Id) => ecHttp.post<unknown>(at`/api/v1/ec/drive/activity/cancel/${activityId}`),
  mySignups: () => ecHttp.get<unknown>('/api/v1/ec/drive/activity/mine'),
  shares: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/drive/share/list', query),
  shareDetail: (id: Id) => ecHttp.get<unknown>(at`/api/v1/ec/drive/share/${id}`),
  publishShare: (body: object) => ecHttp.post<unknown>('/api/v1/ec/drive/share/publish', body),
  like: (id: Id) => ecHttp.post<unknown>(at`/api/v1/ec/drive/share/like/${id}`),
  buddies: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/drive/buddy/list', query),
  publishBuddy: (body: object) => ecHttp.post<unknown>('/api/v1/ec/drive/buddy/publish', body),
  adminRoutes: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/drive/admin/route/list', query),
  saveRoute: (body: object) => ecHttp.post<unknown>('/api/v1/ec/drive/admin/route/save', body),
  routeStatus: (id: Id, status: number) =>
    ecHttp.put<unknown>('/api/v1/ec/drive/admin/route/status', { id, status }),
  adminActivities: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/drive/admin/activity/list', query),
  saveActivity: (body: object) => ecHttp.post<unknown>('/api/v1/ec/drive/admin/activity/save', body),
  activityStatus: (id: Id, status: number) =>
    ecHttp.put<unknown>('/api/v1/ec/drive/admin/activity/status', { id, status }),
  signups: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/drive/admin/activity/signups', query),
  auditSignup: (id: Id, status: number, remark?: string) =>
    ecHttp.put<unknown>('/api/v1/ec/drive/admin/signup/status', { id, status, remark }),
  adminShares: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/drive/admin/share/list', query),
  auditShare: (id: Id, status: number) =>
    ecHttp.put<unknown>('/api/v1/ec/drive/admin/share/status', { id, status }),
}
