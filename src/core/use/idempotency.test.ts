import { describe, expect, it, vi } from 'vitest'
import { http } from '@/core/http'
import { useRequestKeys } from './idempotency'

/** Sends orders under their keys through the real transport; `replies` come first, then successes. */
function orderDesk(...replies: Array<() => Response | Promise<Response>>) {
  const keys: string[] = []
  vi.stubGlobal('fetch', async (_path: string, { body }: RequestInit) => {
    keys.push(JSON.parse(String(body)).idempotencyKey)
    return replies.shift()?.() ?? Response.json({ code: 0, data: {} })
  })
  const { withKey, forget } = useRequestKeys()
  const order = (line: string, content: { qty: number }) =>
    withKey(line, content, (idempotencyKey) =>
      http.post('/api/v1/order', { ...content, idempotencyKey }),
    ).catch(() => {})
  return { order, forget, keys }
}

const refusal = { code: 3105, msg: '库存不足' }
const lostLine = () => Promise.reject(new TypeError())
const page = (status: number) => () => new Response('<html><body>网关</body></html>', { status })

describe('the key of a repeated order', () => {
  it.each([
    { first: 'lost its reply', reply: lostLine, same: true },
    { first: 'was given up by a host on the way', reply: page(504), same: true },
    { first: 'met a failure without an envelope', reply: page(500), same: true },
    { first: 'met a blocked gate', reply: page(403), same: true },
    { first: 'got a web page in place of data', reply: page(200), same: true },
    { first: 'broke the service', reply: () => Response.json(refusal, { status: 500 }), same: true },
    { first: 'met the end of the session', reply: () => Response.json({ code: 2001 }), same: true },
    { first: 'lost its reply, but the content changed', reply: lostLine, qty: 2, same: false },
    { first: 'was refused', reply: () => Response.json(refusal), same: false },
    { first: 'was refused by status', reply: () => Response.json(refusal, { status: 409 }), same: false },
    { first: 'went through', reply: () => Response.json({ code: 0 }), same: false },
  ])('when the first $first: the same is $same', async ({ reply, qty = 1, same }) => {
    const { order, keys } = orderDesk(reply)
    await order('line-1', { qty: 1 })
    await order('line-2', { qty: 1 })
    await order('line-1', { qty })
    expect(keys[2] === keys[0]).toBe(same)
    expect(keys[1]).not.toBe(keys[0])
  })

  it('is new for the next customer', async () => {
    const { order, forget, keys } = orderDesk(lostLine)
    await order('line', { qty: 1 })
    forget()
    await order('line', { qty: 1 })
    expect(new Set(keys).size).toBe(2)
  })
})
