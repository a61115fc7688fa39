import { expect, it, vi } from 'vitest'
import { useRequestKeys } from '@/core/use/idempotency'
import type { SaleLine } from './cart'
import { sellLine, type Selling, type Unsold } from './sellLine'

const answer = (data: unknown) => () => Response.json({ code: 0, data })
const refusal = () => Response.json({ code: 3302, msg: '支付被拒绝' })
const lost = () => new Response('<html>502</html>', { status: 502 })

const ordered = answer({ orderNo: 'C1', totalAmountCent: 6000 })
const dearer = answer({ orderNo: 'C1', totalAmountCent: 9000 })
const paid = answer({ amountCent: 6000, items: [{ itemId: 1, ticketNo: 'TKC1' }] })
const orderIs = (payStatus: number, status: number) =>
  answer({ payStatus, status, amountCent: 6000, items: [{ ticketNo: 'TKC1' }] })

/** How one try ends, and the calls that it makes, in their order; with the holder's name where it has changed. */
type Try = [
  end: 'sold' | Unsold,
  calls: Partial<Record<'create' | 'pay' | 'detail', () => Response>>,
  holder?: string,
]

it.each<[string, Try[]]>([
  [
    'a declined payment is tried again for the same order',
    [
      ['refused', { create: ordered, pay: refusal, detail: orderIs(0, 0) }],
      ['sold', { pay: paid }],
    ],
  ],
  [
    'an order that was cancelled meanwhile is made anew',
    [
      ['refused', { create: ordered, pay: refusal, detail: orderIs(0, 5) }],
      ['sold', { create: ordered, pay: paid }],
    ],
  ],
  [
    'a payment without an answer is no failure, also when its repetition is refused as paid already',
    [
      ['unknown', { create: ordered, pay: lost }],
      ['sold', { pay: refusal, detail: orderIs(1, 1) }],
    ],
  ],
  [
    'a payment without an answer stays unknown as long as the order cannot be read',
    [
      ['unknown', { create: ordered, pay: lost }],
      ['unknown', { pay: refusal, detail: lost }],
    ],
  ],
  [
    'a payment without an answer is asked for again, whosever card was read late',
    [
      ['unknown', { create: ordered, pay: lost }],
      ['sold', { pay: paid }, '李安'],
    ],
  ],
  [
    'another price is paid only after the seller has seen it',
    [
      ['repriced', { create: dearer }],
      ['sold', { pay: paid }],
    ],
  ],
])('sells a line: %s', async (_name, tries) => {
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
  const selling: Selling = { payMethod: 'wx', withKey: useRequestKeys().withKey }
  for (const [end, calls, name] of tries) {
    if (name) line.certs = [{ name, idNo: '110105199003070025', certType: 'idcard' }]
    const left = Object.entries(calls)
    vi.stubGlobal('fetch', async (path: string) => {
      const [call, reply] = left.shift()!
      expect(path).toContain(`/order/${call}`)
      return reply()
    })
    const result = await sellLine(line, selling)
    expect(result.end).toBe(end)
    expect(left).toEqual([])
    if (result.end === 'sold') expect(result.result.items).toMatchObject([{ ticketNo: 'TKC1' }])
  }
})
