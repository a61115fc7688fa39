import { apiPath, ecHttp } from '@/core/http'
import type { PageReply } from '@/core/lib/paging'
import type { EcPageQuery, Id } from '@/core/records/common'
import type { BuddyPost } from '@/core/records/ec/buddies'
import type {
  DriveActivity,
  DriveActivityScope,
  DriveActivityStatus,
  DriveActivityWrite,
  DriveBuddyWrite,
  DriveDifficulty,
  DriveRoute,
  DriveRouteWrite,
  DriveShare,
  DriveShareStatus,
  DriveShareType,
  DriveShareWrite,
  DriveSignup,
  DriveSignupReceipt,
  DriveSignupStatus,
  DriveSignupWrite,
  MyDriveSignup,
} from '@/core/records/ec/drive'

export const ecDriveApi = {
  routes: ecHttp.listOf<DriveRoute, { keyword?: string; difficulty?: DriveDifficulty; sort?: 'default' }>(
    '/api/v1/ec/drive/route/list',
  ),
  routeDetail: (id: Id) => ecHttp.get<DriveRoute | null>(apiPath`/api/v1/ec/drive/route/${id}`),
  activities: ecHttp.listOf<DriveActivity, { scope?: DriveActivityScope; routeId?: Id }>(
    '/api/v1/ec/drive/activity/list',
  ),
  activityDetail: (id: Id) => ecHttp.get<DriveActivity | null>(apiPath`/api/v1/ec/drive/activity/${id}`),
  signup: (body: DriveSignupWrite) =>
    ecHttp.post<DriveSignupReceipt | null>('/api/v1/ec/drive/activity/signup', body),
  cancelSignup: (activityId: Id) =>
    ecHttp.post<{ tip?: string } | null>(apiPath`/api/v1/ec/drive/activity/cancel/${activityId}`),
  mySignups: () => ecHttp.list<MyDriveSignup>('/api/v1/ec/drive/activity/mine'),
  shares: ecHttp.listOf<DriveShare, { shareType?: DriveShareType }>('/api/v1/ec/drive/share/list'),
  shareDetail: (id: Id) => ecHttp.get<DriveShare | null>(apiPath`/api/v1/ec/drive/share/${id}`),
  publishShare: (body: DriveShareWrite) =>
    ecHttp.post<{ tip?: string } | null>('/api/v1/ec/drive/share/publish', body),
  like: (id: Id) => ecHttp.post<{ likeCount?: number } | null>(apiPath`/api/v1/ec/drive/share/like/${id}`),
  buddies: ecHttp.listOf<BuddyPost, { keyword?: string }>('/api/v1/ec/drive/buddy/list'),
  publishBuddy: (body: DriveBuddyWrite) =>
    ecHttp.post<{ tip?: string } | null>('/api/v1/ec/drive/buddy/publish', body),
  adminRoutes: ecHttp.listOf<DriveRoute, { keyword?: string }>('/api/v1/ec/drive/admin/route/list'),
  saveRoute: (body: DriveRouteWrite & { id?: Id }) =>
    ecHttp.post<unknown>('/api/v1/ec/drive/admin/route/save', body),
  routeStatus: (id: Id, status: DriveRoute['status']) =>
    ecHttp.put<unknown>('/api/v1/ec/drive/admin/route/status', { id, status }),
  adminActivities: () => ecHttp.list<DriveActivity>('/api/v1/ec/drive/admin/activity/list'),
  saveActivity: (body: DriveActivityWrite & { id?: Id }) =>
    ecHttp.post<unknown>('/api/v1/ec/drive/admin/activity/save', body),
  activityStatus: (id: Id, status: DriveActivityStatus) =>
    ecHttp.put<unknown>('/api/v1/ec/drive/admin/activity/status', { id, status }),
  signups: (query: EcPageQuery & { activityId: Id }) =>
    ecHttp.get<PageReply<DriveSignup>>('/api/v1/ec/drive/admin/activity/signups', query),
  auditSignup: (id: Id, status: DriveSignupStatus, remark?: string) =>
    ecHttp.put<unknown>('/api/v1/ec/drive/admin/signup/status', { id, status, remark }),
  adminShares: ecHttp.listOf<DriveShare, { status?: DriveShareStatus }>('/api/v1/ec/drive/admin/share/list'),
  auditShare: (id: Id, status: DriveShareStatus) =>
    ecHttp.put<unknown>('/api/v1/ec/drive/admin/share/status', { id, status }),
}
