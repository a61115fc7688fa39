import type { Call, Handler } from './call'
import { perScope } from './world'

const keyOf = ({ headers, input }: Call) =>
  headers.get('idempotency-key') ?? headers.get('x-request-id') ?? input.idempotencyKey

/**
 * Executes a request only once for each idempotency key. A repeated click, or a retry after a timeout, gets the
 * first response again. After a refusal, the same key may be tried again.
 */
export function once(handler: Handler): Handler {
  const replies = perScope(() => new Map<string, Promise<unknown>>())
  return (call) => {
    const requestKey = keyOf(call)
    if (!requestKey) return handler(call)
    const key = `${call.caller?.userId} ${requestKey}`
    const earlier = replies(call).get(key)
    if (earlier) return earlier
    const reply = Promise.resolve(call).then(handler)
    replies(call).set(key, reply)
    reply.catch(() => replies(call).delete(key))
    return reply
  }
}
