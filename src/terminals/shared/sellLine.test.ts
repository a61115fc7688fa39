/*
 * Each case runs `sellLine` one or more times on the same cart line, because the order and payment
 * that an attempt leaves on the line decide what the next one sends. A stubbed `fetch` answers
 * from the attempt's list and checks that the calls come in exactly that order. The outcome and
 * the unused calls are then compared.
 */
import { expect, it, vi } from 'vitest'
import { useRequestKeys } from '@/core/use/idempotency'
import type { SaleLine } from './cart'
import { sellLine, type SellOptions, type UnsoldStatus } from './sellLine'

const respondWith = (data: unknown) => () => Response.json({ code: 0, data })
const refusal = () => Response.json({ code: 3302, msg: '支付被拒绝' })
/**
 * Not an answer from the service, so the outcome is unknown and the payment stays on the line,
 * whereas a refusal leads to a look at the order.
 */
const lost = () => new Response('<html>502</html>', { status: 502 })

const orderCreated = respondWith({ orderNo: 'C1', totalAmountCent: 6000 })
/**
 * The line shows 1 × 6000, so 9000 stops the first attempt before payment. The price isn't part of
 * the order's content, so the second attempt pays the same order.
 */
const higherPrice = respondWith({ orderNo: 'C1', totalAmountCent: 9000 })
const paid = respondWith({ amountCent: 6000, items: [{ itemId: 1, ticketNo: 'TKC1' }] })
/**
 * A `payStatus` of 1 means paid, and a `status` of 5 means cancelled, which makes the next attempt
 * create a new order.
 */
const orderIs = (payStatus: number, status: number) =>
  respondWith({ payStatus, status, amountCent: 6000, items: [{ ticketNo: 'TKC1' }] })

/** One attempt: its outcome, the expected calls in order, and the holder's name if it was changed before. */
type Attempt = [
  status: 'sold' | UnsoldStatus,
  calls: Partial<Record<'create' | 'pay' | 'detail', () => Response>>,
  holder?: string,
]

it.each<[string, Attempt[]]>([
  [
    'pays the same order after a declined payment',
    [
      ['refused', { create: orderCreated, pay: refusal, detail: orderIs(0, 0) }],
      ['sold', { pay: paid }],
    ],
  ],
  [
    'creates a new order if the old one was cancelled',
    [
      ['refused', { create: orderCreated, pay: refusal, detail: orderIs(0, 5) }],
      ['sold', { create: orderCreated, pay: paid }],
    ],
  ],
  [
    'counts as sold if the payment is refused because a lost one succeeded',
    [
      ['unknown', { create: orderCreated, pay: lost }],
      ['sold', { pay: refusal, detail: orderIs(1, 1) }],
    ],
  ],
  [
    'returns "unknown" as long as the order of a lost payment can’t be loaded',
    [
      ['unknown', { create: orderCreated, pay: lost }],
      ['unknown', { pay: refusal, detail: lost }],
    ],
  ],
  [
    'repeats a lost payment even if the holder has changed since',
    [
      ['unknown', { create: orderCreated, pay: lost }],
      ['sold', { pay: paid }, '李安'],
    ],
  ],
  [
    'pays a changed price only at the second attempt',
    [
      ['repriced', { create: higherPrice }],
      ['sold', { pay: paid }],
    ],
  ],
])('sellLine %s', async (_name, attempts) => {
  const line: SaleLine = {
    key: 'L1',
    ticketTypeId: 3,
    name: '老人票',
    priceCent: 6000,
    qty: 1,
    needRealname: true,
    certs: [],
    bookDate: '2027-03-09',
    slot: '',
    channel: 'window',
  }
  const options: SellOptions = { payMethod: 'wx', withKey: useRequestKeys().withKey }
  for (const [status, calls, name] of attempts) {
    // Names are part of the order's content on this real-name line, so without the pending payment
    // this change would create a second order.
    if (name) line.certs = [{ name, idNo: '110105199003070025', certType: 'idcard' }]
    const expectedCalls = Object.entries(calls)
    vi.stubGlobal('fetch', async (path: string) => {
      // Takes the next expected call; one call too many finds nothing here and fails.
      const [call, reply] = expectedCalls.shift()!
      expect(path).toContain(`/order/${call}`)
      return reply()
    })
    const outcome = await sellLine(line, options)
    expect(outcome.status).toBe(status)
    // Nothing may be left over, or an expected request was not sent.
    expect(expectedCalls).toEqual([])
    if (outcome.status === 'sold') expect(outcome.result.items).toMatchObject([{ ticketNo: 'TKC1' }])
  }
})
