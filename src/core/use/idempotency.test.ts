import { describe, expect, it } from 'vitest'
import { ApiError, NO_REPLY } from '@/core/http'
import { useRequestKeys } from './idempotency'

const noReply = new ApiError({ code: NO_REPLY, msg: '请求超时，请稍后重试' })
const gatewayGaveUp = new ApiError({ code: 504 })
const refusal = new ApiError({ code: 3105, msg: '库存不足' })

describe('the key of a repeated order', () => {
  it.each([
    { first: 'got no reply', outcome: noReply, again: { qty: 1 }, same: true },
    { first: 'was given up by a host on the way', outcome: gatewayGaveUp, again: { qty: 1 }, same: true },
    { first: 'got no reply, but the content changed', outcome: noReply, again: { qty: 2 }, same: false },
    { first: 'was refused', outcome: refusal, again: { qty: 1 }, same: false },
    { first: 'went through', outcome: undefined, again: { qty: 1 }, same: false },
  ])('when the first $first: the same is $same', async ({ outcome, again, same }) => {
    const { withKey } = useRequestKeys()
    const keys: string[] = []
    const order = async (key: string) => {
      keys.push(key)
      if (keys.length === 1 && outcome) throw outcome
    }
    await withKey('line-1', { qty: 1 }, order).catch(() => {})
    await withKey('line-2', { qty: 1 }, order)
    await withKey('line-1', again, order)
    expect(keys[2] === keys[0]).toBe(same)
    expect(keys[1]).not.toBe(keys[0])
  })

  it('is new for the next customer', async () => {
    const { withKey, forget } = useRequestKeys()
    const keys: string[] = []
    const unanswered = (key: string) => (keys.push(key), Promise.reject(noReply))
    await withKey('line', {}, unanswered).catch(() => {})
    forget()
    await withKey('line', {}, unanswered).catch(() => {})
    expect(new Set(keys).size).toBe(2)
  })
})
