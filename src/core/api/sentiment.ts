/*
 * Loads the sentiment figures and the weekly report, and lists, creates and updates the work
 * orders that follow from them.
 */
import { apiPath, http } from '@/core/http'
import type { Id } from '@/core/records/common'
import type {
  SentimentOverview,
  SentimentTopicStat,
  SentimentWorkCreate,
  SentimentWorkOrder,
  SentimentWorkStatus,
  SentimentWorkUpdate,
} from '@/core/records/sentiment'

export const sentimentApi = {
  overview: () => http.get<SentimentOverview>('/api/v1/sentiment/overview'),
  // The list is wrapped in an object and its field is optional, so callers need a default for it.
  topics: () => http.get<{ topics?: SentimentTopicStat[] }>('/api/v1/sentiment/topics'),
  weeklyReport: () => http.get<{ reportText?: string }>('/api/v1/sentiment/weeklyReport'),
  workflowList: http.listOf<SentimentWorkOrder, { status?: SentimentWorkStatus }>(
    '/api/v1/sentiment/workflow/list',
  ),
  createWorkflow: (body: SentimentWorkCreate) =>
    http.post<unknown>('/api/v1/sentiment/workflow/create', body),
  // The id goes in the path and the changes in the body; an empty id throws before a request is
  // sent.
  updateWorkflow: (workId: Id, body: SentimentWorkUpdate) =>
    http.put<unknown>(apiPath`/api/v1/sentiment/workflow/${workId}`, body),
}
