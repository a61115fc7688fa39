import { isRefusal, type ApiError } from '@/core/http'

/**
 * Whether an error means that the service doesn't show the record any longer: it is 404, or one of the service's own
 * codes, which start at 1000. Other HTTP codes mean a temporary problem, such as too many requests.
 */
export const isGone = (error: unknown): error is ApiError =>
  isRefusal(error) && (error.code >= 1000 || error.code === 404)
