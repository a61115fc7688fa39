/*
 * Checks how the outcomes of a checkout's lines become change, held cash and a spoken sentence.
 * The first table feeds line statuses through saleOutcomeOf; the second gives saleAnnouncement a
 * finished outcome directly, so a mistake in one function does not hide in the other.
 */
import { expect, it } from 'vitest'
import type { WindowSaleResult } from '../shared/ticketPage'
import type { LineOutcome, UnsoldStatus } from '../shared/sellLine'
import { saleOutcomeOf, saleAnnouncement, type SaleOutcome } from './outcome'

/**
 * The price is fixed at 3500 cents a ticket, so the expected sums follow from the quantity alone:
 * two tickets give 70.00 yuan.
 */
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

const outcomeWith = (status: 'sold' | UnsoldStatus): LineOutcome =>
  status === 'sold' ? { status, result: sold('成人票') } : { status, error: '' }

// In the row with 10,000 cents for a sold and an unknown line, the sold one leaves 6500, of which
// 3500 are held and 3000 returned.
it.each<[received: number, statuses: Array<'sold' | UnsoldStatus>, change: number, held: number]>([
  [10_000, ['sold'], 6500, 0],
  [10_000, ['sold', 'sold'], 3000, 0],
  [3500, ['sold'], 0, 0],
  // Paid by phone or card.
  [0, ['sold', 'unknown'], 0, 0],
  // Cash for a line with an unknown result stays in the till, cash for a refused line is given back.
  [10_000, ['sold', 'unknown'], 3000, 3500],
  [10_000, ['sold', 'refused'], 6500, 0],
  [10_000, ['sold', 'repriced', 'unsent'], 6500, 0],
  [10_000, ['unknown', 'refused'], 6500, 3500],
  [7000, ['sold', 'unknown'], 0, 3500],
])(
  'saleOutcomeOf splits %i cents for the lines %j into %i cents of change and %i held',
  (received, statuses, changeCent, heldCent) => {
    // Nothing received stands for a payment without cash. Such lines must neither reduce the rest
    // nor add to the held sum.
    const line = { name: '', amountCent: 3500, payMethod: received ? ('cash' as const) : ('wx' as const) }
    const attempts = statuses.map((status, index) => ({
      ...line,
      key: String(index),
      outcome: outcomeWith(status),
    }))
    expect(saleOutcomeOf(attempts, received)).toMatchObject({ changeCent, heldCent })
  },
)

// Repeated names are spoken once, but their tickets all count. From three different names on, only
// the first is spoken, with the number of types.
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
      failures: [{ key: '', name: '儿童票', status: 'refused', error: '' }],
    },
    '出票成功。另有 1 个票型未出票',
  ],
  [
    {
      results: [sold('成人票')],
      voiceText: '出票成功',
      failures: [{ key: '', name: '儿童票', status: 'unknown', error: '' }],
    },
    '出票成功。另有 1 个票型结果未知',
  ],
])('saleAnnouncement turns %j into “%s”', (outcome, text) => {
  const emptySale = { results: [], failures: [], voiceText: '', changeCent: 0, heldCent: 0 }
  expect(saleAnnouncement({ ...emptySale, ...outcome })).toBe(text)
})
