/*
 * Idempotency keys: the service does requests with the same key only once.
 *
 *     const { withKey } = useRequestKeys()
 *
 *     await withKey('order', order, (key) => orderApi.create(order, key))
 *
 * When a request gets no response and the user sends the same content again, it gets the same key, so nothing is
 * ordered twice. After a success, after a refusal, or with other content, the next request gets a new key.
 *
 * It only chooses the key. `useOnce` uses it, and also finds out whether the first request was done.
 */
import { isRefusal, isReloginCode } from '@/core/http'
import { newUuid } from '@/core/lib/uuid'

/**
 * Whether the service has finally refused a request. "The session has ended" is no such refusal: an earlier try of the
 * same request may have been done.
 */
export const isFinalRefusal = (error: unknown): boolean => isRefusal(error) && !isReloginCode(error.code)

export function useRequestKeys() {
  /** Requests without a final response, by `id`. */
  const openRequests = new Map<string | number, { key: string; content: string }>()

  /**
   * Calls `call` with the key for this `content`. `id` separates requests that may be open at the same time, such as
   * the lines of a cart. Steps that belong together, such as order and payment, go into one call.
   */
  async function withKey<T>(
    id: string | number,
    content: unknown,
    call: (key: string) => Promise<T>,
    makeKey: () => string = newUuid,
  ): Promise<T> {
    const text = JSON.stringify(content)
    const earlier = openRequests.get(id)
    const key = earlier?.content === text ? earlier.key : makeKey()
    openRequests.set(id, { key, content: text })
    try {
      const reply = await call(key)
      openRequests.delete(id)
      return reply
    } catch (error) {
      if (isFinalRefusal(error)) openRequests.delete(id)
      throw error
    }
  }

  /** Deletes the key of one request, or all keys: the next customer's order may look the same, and needs a new key. */
  function clearKeys(id?: string | number): void {
    if (id === undefined) openRequests.clear()
    else openRequests.delete(id)
  }

  return { withKey, clearKeys }
}

/** Keys that outlast the screen, so that a request without a response can be sent again after it was left. */
export const lastingKeys = useRequestKeys()
