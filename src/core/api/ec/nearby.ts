/*
 * Gives visitors the shops near a position, and gives the office the collecting of such shops and
 * the audit of their texts. On the office side `getConfig` and `saveConfig` handle the settings,
 * `run` asks for a collection, and `tasks`, `merchants` and `facilities` read lists. Methods made
 * with `listOf` are built once, when the module loads; the others put their request together on
 * each call.
 */
import { apiPath, ecHttp } from '@/core/http'
import type { Position } from '@/core/lib/shell'
import type { EcPageQuery, Id } from '@/core/records/common'
import type { MerchantCategory } from '@/core/records/ec/merchants'
import type {
  AiNearbyFacility,
  AiNearbyMerchant,
  ContentAuditItem,
  NearbyCollectTask,
  NearbyConfig,
  NearbyOverview,
  NearbyRunResult,
  NearbyStore,
  SensitiveWord,
  SensitiveWordStats,
} from '@/core/records/ec/nearby'

/** Shops near the park, for visitors. */
export const ecNearbyApi = {
  list: ecHttp.listOf<NearbyStore, Partial<Position & EcPageQuery>>('/api/v1/ec/merchant/nearby'),
  // The position is optional, so a shop can also be opened without one. The reply may be null.
  detail: (merchantId: Id, query?: Position) =>
    ecHttp.get<NearbyStore | null>(apiPath`/api/v1/ec/merchant/nearby/${merchantId}`, query),
  // Uses the same path and the same default as `categories` in `ecMerchantApi`, so a change to one
  // concerns the other.
  categories: (onlyOnSale = true) =>
    ecHttp.list<MerchantCategory>('/api/v1/ec/merchant/categories', { onlyOnSale }),
}

/** For the office: shops and facilities that AI models collect, and the review of their texts. */
export const ecAiNearbyApi = {
  overview: () => ecHttp.get<NearbyOverview | null>('/api/v1/ec/ai/nearby/overview'),
  getConfig: () => ecHttp.get<Partial<NearbyConfig> | null>('/api/v1/ec/ai/nearby/config'),
  saveConfig: (body: NearbyConfig) => ecHttp.put<unknown>('/api/v1/ec/ai/nearby/config', body),
  run: (force = false) =>
    ecHttp.post<NearbyRunResult | null>('/api/v1/ec/ai/nearby/run', undefined, { params: { force } }),
  merchants: ecHttp.listOf<AiNearbyMerchant, { keyword?: string; detail: boolean }>(
    '/api/v1/ec/ai/nearby/merchant/list',
  ),
  // `status` goes into `params`, and the body stays `undefined`. Passed as the second argument, it
  // would become the body instead.
  toggleMerchant: (id: Id, status: number) =>
    ecHttp.put<unknown>(apiPath`/api/v1/ec/ai/nearby/merchant/${id}/status`, undefined, {
      params: { status },
    }),
  facilities: () => ecHttp.list<AiNearbyFacility>('/api/v1/ec/ai/nearby/facility/list'),
  // The default covers a missing limit only: `tasks()` asks for 20, `tasks(5)` for 5.
  tasks: (limit = 20) => ecHttp.list<NearbyCollectTask>('/api/v1/ec/ai/nearby/task/list', { limit }),
  auditPending: ecHttp.listOf<ContentAuditItem, { limit: number }>('/api/v1/ec/ai/nearby/audit/pending'),
  auditTrace: ecHttp.listOf<ContentAuditItem, { auditStatus?: 'RESOLVED'; limit: number }>(
    '/api/v1/ec/ai/nearby/audit/trace',
  ),
  // `remark` is optional whether `pass` is true or false, so a caller that wants a reason for a
  // refusal must ask for it itself.
  auditResolve: (id: Id, pass: boolean, remark?: string) =>
    ecHttp.post<unknown>(apiPath`/api/v1/ec/ai/nearby/audit/${id}/resolve`, { pass, remark }),
  words: (category?: string) =>
    ecHttp.list<SensitiveWord>('/api/v1/ec/ai/nearby/audit/word/list', { category }),
  wordStats: () => ecHttp.get<SensitiveWordStats | null>('/api/v1/ec/ai/nearby/audit/word/stats'),
  saveWord: (body: SensitiveWord) => ecHttp.post<unknown>('/api/v1/ec/ai/nearby/audit/word', body),
  deleteWord: (id: Id) => ecHttp.post<unknown>(apiPath`/api/v1/ec/ai/nearby/audit/word/${id}/delete`),
  // Neither `saveWord` nor `deleteWord` sends this request, so a caller that wants a reload after
  // a change has to make the call itself.
  reloadWord: () => ecHttp.post<unknown>('/api/v1/ec/ai/nearby/audit/word/reload'),
  check: (text: string) => ecHttp.post<unknown>('/api/v1/ec/ai/nearby/audit/check', { text }),
}
