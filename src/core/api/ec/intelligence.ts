/*
 * Sends the office's requests for nearby shops and the audit of their texts, with loose types:
 * each reply is `unknown`, so callers must narrow it before use. `nearby.ts` exports an object of
 * the same name, with the same methods and paths but precise record types. The import path decides
 * which one a caller holds, and a changed path concerns both.
 */
import { at, ecHttp } from '@/core/http'
import type { Id } from '@/core/records/common'

export const ecAiNearbyApi = {
  overview: () => ecHttp.get<unknown>('/api/v1/ec/ai/nearby/overview'),
  getConfig: () => ecHttp.get<unknown>('/api/v1/ec/ai/nearby/config'),
  saveConfig: (body: object) => ecHttp.put<unknown>('/api/v1/ec/ai/nearby/config', body),
  // The second argument of `post` is the body, so `undefined` keeps that place free and `force`
  // travels in `params`.
  run: (force = false) => ecHttp.post<unknown>('/api/v1/ec/ai/nearby/run', undefined, { params: { force } }),
  merchants: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/ai/nearby/merchant/list', query),
  toggleMerchant: (id: Id, status: number) =>
    ecHttp.put<unknown>(at`/api/v1/ec/ai/nearby/merchant/${id}/status`, undefined, { params: { status } }),
  facilities: () => ecHttp.get<unknown>('/api/v1/ec/ai/nearby/facility/list'),
  tasks: (limit = 20) => ecHttp.get<unknown>('/api/v1/ec/ai/nearby/task/list', { limit }),
  auditPending: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/ai/nearby/audit/pending', query),
  auditTrace: (query?: object) => ecHttp.get<unknown>('/api/v1/ec/ai/nearby/audit/trace', query),
  auditResolve: (id: Id, pass: boolean, remark?: string) =>
    ecHttp.post<unknown>(at`/api/v1/ec/ai/nearby/audit/${id}/resolve`, { pass, remark }),
  words: (category?: string) => ecHttp.get<unknown>('/api/v1/ec/ai/nearby/audit/word/list', { category }),
  wordStats: () => ecHttp.get<unknown>('/api/v1/ec/ai/nearby/audit/word/stats'),
  saveWord: (body: object) => ecHttp.post<unknown>('/api/v1/ec/ai/nearby/audit/word', body),
  // Deleting is a POST to a path that ends in `delete`, not a DELETE request.
  deleteWord: (id: Id) => ecHttp.post<unknown>(at`/api/v1/ec/ai/nearby/audit/word/${id}/delete`),
  reloadWord: () => ecHttp.post<unknown>('/api/v1/ec/ai/nearby/audit/word/reload'),
  check: (text: string) => ecHttp.post<unknown>('/api/v1/ec/ai/nearby/audit/check', { text }),
}
