import { isRefusal, type ApiError } from '@/core/http'

/**
 * Whether the service says that it doesn't show a record any longer. Only its own numbers speak of the record;
 * those of HTTP, in an answer as well, tell of trouble that passes, such as too many calls.
 */
export const isGone = (error: unknown): error is ApiError =>
  isRefusal(error) && (error.code >= 1000 || error.code === 404)
