import { ApiError, NO_REPLY } from '@/core/http'

/** No reply, or a host in front of the service that got none. */
const UNANSWERED = [NO_REPLY, 502, 503, 504]

/** Whether the service itself said no. After any other failure the call may have gone through all the same. */
export const isRefusal = (error: unknown): error is ApiError =>
  error instanceof ApiError && !UNANSWERED.includes(error.code)
