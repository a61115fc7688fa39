import { apiPath, ecHttp } from '@/core/http'
import { formOf } from '@/core/http/form'
import type { EcPageQuery, Id } from '@/core/records/common'
import type {
  BuddyJoinRequest,
  BuddyMessage,
  BuddyMessageStatus,
  BuddyMessageWrite,
  BuddyPost,
  BuddyPostDetail,
  BuddyPostPage,
  BuddyPostWrite,
  BuddySort,
  BuddyStatus,
  UploadedRecording,
} from '@/core/records/ec/buddies'

export const ecBuddyApi = {
  /** Distances are measured from `lng` and `lat`. */
  list: (query: EcPageQuery & { keyword?: string; sort: BuddySort; lng?: number; lat?: number }) =>
    ecHttp.get<BuddyPostPage>('/api/v1/ec/buddy/list', query),
  /** For visitors and moderators. The service leaves out what the user may not see. */
  detail: (id: Id) => ecHttp.get<BuddyPostDetail | null>(apiPath`/api/v1/ec/buddy/${id}`),
  publish: (body: BuddyPostWrite) =>
    ecHttp.post<{ id?: Id; tip?: string } | null>('/api/v1/ec/buddy/publish', body),
  message: (body: BuddyMessageWrite) => ecHttp.post<unknown>('/api/v1/ec/buddy/message', body),
  join: (body: BuddyJoinRequest) => ecHttp.post<{ tip?: string } | null>('/api/v1/ec/buddy/join', body),
  mine: () => ecHttp.list<BuddyPost>('/api/v1/ec/buddy/mine'),
  uploadVoice: (file: File) =>
    ecHttp.post<UploadedRecording | null>('/api/v1/ec/buddy/voice/upload', formOf({ file })),
  adminList: (query: EcPageQuery & { status?: BuddyStatus }) =>
    ecHttp.get<BuddyPostPage>('/api/v1/ec/buddy/admin/list', query),
  adminStatus: (id: Id, status: BuddyStatus) =>
    ecHttp.post<unknown>('/api/v1/ec/buddy/admin/status', { id, status }),
  adminMessageStatus: (id: Id, status: BuddyMessageStatus) =>
    ecHttp.post<BuddyMessage | null>('/api/v1/ec/buddy/admin/message/status', { id, status }),
}
