import { at, http } from '@/core/http'
import type { Id } from '@/core/records/common'

export const sentimentApi = {
  overview: (query?: object) => http.get<unknown>('/api/v1/sentiment/overview', query),
  topics: (query?: object) => http.get<unknown>('/api/v1/sentiment/topics', query),
  weeklyReport: () => http.get<unknown>('/api/v1/sentiment/weeklyReport'),
  workflowList: (query?: object) => http.get<unknown>('/api/v1/sentiment/workflow/list', query),
  createWorkflow: (body: object) => http.post<unknown>('/api/v1/sentiment/workflow/create', body),
  updateWorkflow: (workId: Id, body: object) =>
    http.put<unknown>(at`/api/v1/sentiment/workflow/${workId}`, body),
}
