import type { RequestOptions } from './transport'

/**
 * Sends a key that identifies the request. When the same key arrives again, the service changes nothing and
 * returns the first response.
 */
export const withRequestKey = (key: string | undefined): RequestOptions => ({
  headers: key ? { 'Idempotency-Key': key } : {},
})
