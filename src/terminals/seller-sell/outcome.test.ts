import { expect, it } from 'vitest'
import type { WindowSaleResult } from '../shared/ticketPage'
import type { LineEnd, Unsold } from '../shared/sellLine'
import { outcomeOf, saleAnnouncement, type SaleOutcome } from './outcome'

const sold = (ticketTypeName: string, qty = 1): WindowSaleResult => ({
  orderNo: ticketTypeName,
  ticketTypeName,
  isCard: false,
  qty,
  amountCent: 3500 * qty,
  bookDate: '',
  slot: '',
  items: [],
})

const endOf = (end: 'sold' | Unsold): LineEnd =>
  end === 'sold' ? { end, result: sold('成人票') } : { end, error: '' }

it.each<[received: number, ends: Array<'sold' | Unsold>, change: number, held: number]>([
  [10_000, ['sold'], 6500, 0],
  [10_000, ['sold', 'sold'], 3000, 0],
  [3500, ['sold'], 0, 0],
  // By phone or card.
  [0, ['sold', 'unknown'], 0, 0],
  // Money for a line without an answer stays here, that for a refused one goes back.
  [10_000, ['sold', 'unknown'], 3000, 3500],
  [10_000, ['sold', 'refused'], 6500, 0],
  [10_000, ['sold', 'repriced', 'unsent'], 6500, 0],
  [10_000, ['unknown', 'refused'], 6500, 3500],
  [7000, ['sold', 'unknown'], 0, 3500],
])(
  'of %i cents for lines that are %j, %i go back and %i are held',
  (received, ends, changeCent, heldCent) => {
    const turn = { name: '', amountCent: 3500, payMethod: received ? ('cash' as const) : ('wx' as const) }
    const turns = ends.map((end, key) => ({ ...turn, key: String(key), end: endOf(end) }))
    expect(outcomeOf(turns, received)).toMatchObject({ changeCent, heldCent })
  },
)

it.each<[Partial<SaleOutcome>, string]>([
  [{ results: [sold('成人票', 2)] }, '出票成功，成人票共 2 张，应收 70.00 元'],
  [
    { results: [sold('成人票'), sold('儿童票'), sold('成人票')], changeCent: 3000 },
    '出票成功，成人票、儿童票共 3 张，应收 105.00 元，找零 30.00 元',
  ],
  [
    { results: [sold('成人票'), sold('儿童票'), sold('年卡')] },
    '出票成功，成人票等 3 种票共 3 张，应收 105.00 元',
  ],
  [{ results: [sold('成人票')], voiceText: ' 请收好票据 ' }, '请收好票据'],
  [
    {
      results: [sold('成人票')],
      voiceText: '出票成功',
      failures: [{ key: '', name: '儿童票', end: 'refused', error: '' }],
    },
    '出票成功。另有 1 个票型未出票',
  ],
  [
    {
      results: [sold('成人票')],
      voiceText: '出票成功',
      failures: [{ key: '', name: '儿童票', end: 'unknown', error: '' }],
    },
    '出票成功。另有 1 个票型结果未知',
  ],
])('announces a sale', (outcome, text) => {
  const nothing = { results: [], failures: [], voiceText: '', changeCent: 0, heldCent: 0 }
  expect(saleAnnouncement({ ...nothing, ...outcome })).toBe(text)
})
