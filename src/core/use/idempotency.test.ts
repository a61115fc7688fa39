/*
 * Checks after which replies a repeated order keeps its idempotency key. A stubbed `fetch` records
 * the key in each request body, and the tests compare the keys of successive orders.
 */
import { describe, expect, it, vi } from 'vitest'
import { http } from '@/core/http'
import { useRequestKeys } from './idempotency'

/** Sends orders through the real HTTP client, which gets `replies` first, and then successes. Collects the keys. */
function orderDesk(...replies: Array<() => Response | Promise<Response>>) {
  const keys: string[] = []
  vi.stubGlobal('fetch', async (_path: string, { body }: RequestInit) => {
    // Recorded before the reply is made, so that orders that fail count too.
    keys.push(JSON.parse(String(body)).idempotencyKey)
    // Once `replies` is used up, `shift` returns undefined and the order succeeds with code 0.
    return replies.shift()?.() ?? Response.json({ code: 0, data: {} })
  })
  const { withKey, clearKeys } = useRequestKeys()
  // Swallows the failure, so that a test can go on to the next order.
  const order = (line: string, content: { qty: number }) =>
    withKey(line, content, (idempotencyKey) =>
      http.post('/api/v1/order', { ...content, idempotencyKey }),
    ).catch(() => {})
  return { order, clearKeys, keys }
}

const refusal = { code: 3105, msg: '库存不足' }
const noConnection = () => Promise.reject(new TypeError())
const htmlPage = (status: number) => () => new Response('<html><body>网关</body></html>', { status })

describe('the key of a repeated order', () => {
  // The same refusal, code 3105, gives a new key with status 200 or 409, but keeps the key with
  // status 500.
  it.each([
    { key: 'the same', first: 'no response', reply: noConnection },
    { key: 'the same', first: 'a gateway timeout', reply: htmlPage(504) },
    { key: 'the same', first: 'an HTML page with status 500', reply: htmlPage(500) },
    { key: 'the same', first: 'an HTML page with status 403', reply: htmlPage(403) },
    { key: 'the same', first: 'an HTML page with status 200', reply: htmlPage(200) },
    { key: 'the same', first: 'a service error', reply: () => Response.json(refusal, { status: 500 }) },
    { key: 'the same', first: 'the end of the session', reply: () => Response.json({ code: 2001 }) },
    { key: 'new', first: 'no response, if the content has changed', reply: noConnection, qty: 2 },
    { key: 'new', first: 'a refusal', reply: () => Response.json(refusal) },
    { key: 'new', first: 'a refusal with status 409', reply: () => Response.json(refusal, { status: 409 }) },
    { key: 'new', first: 'a success', reply: () => Response.json({ code: 0 }) },
  ])('is $key after $first', async ({ key, reply, qty = 1 }) => {
    // Only the first order gets `reply`. The one for line-2 succeeds in between, which must not
    // use up the key that line-1 still holds.
    const { order, keys } = orderDesk(reply)
    await order('line-1', { qty: 1 })
    await order('line-2', { qty: 1 })
    await order('line-1', { qty })
    // `keys[0]` and `keys[2]` belong to line-1, `keys[1]` to line-2.
    expect(keys[2] === keys[0]).toBe(key === 'the same')
    expect(keys[1]).not.toBe(keys[0])
  })

  it('is new after `clearKeys`, for the next customer', async () => {
    const { order, clearKeys, keys } = orderDesk(noConnection)
    await order('line', { qty: 1 })
    clearKeys()
    await order('line', { qty: 1 })
    // Two different keys, although the same content after a lost connection would otherwise keep
    // its key.
    expect(new Set(keys).size).toBe(2)
  })
})
