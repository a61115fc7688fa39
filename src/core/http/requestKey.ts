import type { RequestOptions } from './transport'

/** Names a request, so that the service answers a repeated one with the reply of the first. */
export const keyed = (key: string | undefined): RequestOptions => ({
  headers: key ? { 'Idempotency-Key': key } : {},
})
