/*
 * Binds language-model endpoints to typed calls, so callers pass plain values and get a promise of
 * the declared reply. Nothing is kept between calls: each one goes straight to `http`, and
 * provider ids enter the path through `apiPath`.
 */
import { apiPath, http } from '@/core/http'
import type { EcPageQuery, Id } from '@/core/records/common'
import type {
  DistillResult,
  LlmInferRequest,
  LlmInferResult,
  LlmLedgerFilter,
  LlmLedgerPage,
  LlmModule,
  LlmOverview,
  LlmProvider,
  LlmProviderSave,
  LocalModel,
  LocalTrainResult,
} from '@/core/records/llm'

/** The platform's language models: external providers, its own small models, and the log of their calls. */
export const llmApi = {
  providers: () => http.list<LlmProvider>('/api/v1/cloud/llm/providers'),
  models: () => http.list<LocalModel>('/api/v1/cloud/llm/models'),
  // The default of 14 days applies when `days` is left out or undefined; a 0 is passed on as it
  // is.
  overview: (days = 14) => http.get<LlmOverview>('/api/v1/cloud/llm/overview', { days }),
  logs: (query?: LlmLedgerFilter & EcPageQuery) => http.get<LlmLedgerPage>('/api/v1/cloud/llm/logs', query),
  infer: (body: LlmInferRequest) => http.post<LlmInferResult>('/api/v1/cloud/llm/infer', body),
  saveProvider: (body: LlmProviderSave) => http.post<void>('/api/v1/cloud/llm/provider/save', body),
  // The flag travels in the query string and there is no body: provider 3 with 0 becomes
  // `provider/3/toggle?enabled=0`.
  toggleProvider: (providerId: Id, enabled: number) =>
    http.post<void>(apiPath`/api/v1/cloud/llm/provider/${providerId}/toggle`, undefined, {
      params: { enabled },
    }),
  // The outcome is in `ok`, so a resolved promise alone does not mean that the test succeeded.
  testProvider: (providerId: Id) =>
    http.post<{ ok: boolean; message: string }>(apiPath`/api/v1/cloud/llm/provider/${providerId}/test`),
  distill: (body: { module: LlmModule; count: number }) =>
    http.post<DistillResult>('/api/v1/cloud/llm/distill', body),
  train: (body: { module: LlmModule }) => http.post<LocalTrainResult>('/api/v1/cloud/llm/train', body),
}
