import { at, ecHttp } from '@/core/http'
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
  StoredSound,
} from '@/core/records/ec/buddies'

export const ecBuddyApi = {
  /** The distances are those from the given place. */
  list: (query: EcPageQuery & { keyword?: string; sort: BuddySort; lng?: number; lat?: number }) =>
    ecHttp.get<BuddyPostPage>('/api/v1/ec/buddy/list', query),
  /** For visitors and moderators; the service decides who gets what of it. */
  detail: (id: Id) => ecHttp.get<BuddyPostDetail | null>(at`/api/v1/ec/buddy/${id}`),
  publish: (body: BuddyPostWrite) =>
    ecHttp.post<{ id?: Id; tip?: string } | null>('/api/v1/ec/buddy/publish', body),
  message: (body: BuddyMessageWrite) => ecHttp.post<unknown>('/api/v1/ec/buddy/message', body),
  join: (body: BuddyJoinRequest) => ecHttp.post<{ tip?: string } | null>('/api/v1/ec/buddy/join', body),
  mine: () => ecHttp.list<BuddyPost>('/api/v1/ec/buddy/mine'),
  uploadVoice: (file: File) =>
    ecHttp.post<StoredSound | null>('/api/v1/ec/buddy/voice/upload', formOf({ file })),
  adminList: (query: EcPageQuery & { status?: BuddyStatus }) =>
    ecHttp.get<BuddyPostPage>('/api/v1/ec/buddy/admin/list', query),
  adminStatus: (id: Id, status: BuddyStatus) =>
    ecHttp.post<unknown>('/api/v1/ec/buddy/admin/status', { id, status }),
  adminMessageStatus: (id: Id, status: BuddyMessageStatus) =>
    ecHttp.post<BuddyMessage | null>('/api/v1/ec/buddy/admin/message/status', { id, status }),
}
