import type { Call, Handler } from './call'
import { remembered } from './world'

const keyOf = ({ headers, input }: Call) =>
  headers.get('idempotency-key') ?? headers.get('x-request-id') ?? input.idempotencyKey

/**
 * Same key, same answer: a press that is repeated, or sent again because no answer came, gets the first
 * reply and does nothing a second time. What was refused may be tried again.
 */
export function once(handler: Handler): Handler {
  const replies = remembered(() => new Map<string, Promise<unknown>>())
  return (call) => {
    const given = keyOf(call)
    if (!given) return handler(call)
    const key = `${call.caller?.userId} ${given}`
    const before = replies(call).get(key)
    if (before) return before
    const reply = Promise.resolve(call).then(handler)
    replies(call).set(key, reply)
    reply.catch(() => replies(call).delete(key))
    return reply
  }
}
