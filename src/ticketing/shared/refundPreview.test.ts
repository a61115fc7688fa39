import { expect, it } from 'vitest'
import type { RefundPreview } from '@/core/records/refunds'
import { refundFacts } from './refundPreview'

// Vitest spreads the outer array of each case into arguments, so `items` is `[{}]` first and then
// null.
it.each([[[{}]], [null]])(
  'shows all plain values of a refund preview in their order, without the items %o',
  (items) => {
    const reply = { refundableCent: 999, tip: null, items, feeRate: 0, rule: '', orderNo: 'S20270101' }
    // Comparing the entries, not the object, makes their order count as well.
    expect(Object.entries(refundFacts(reply as unknown as RefundPreview))).toEqual([
      ['可退金额（元）', '9.99'],
      ['说明', '—'],
      ['feeRate', '0'],
      ['退改规则', '—'],
      ['订单号', 'S20270101'],
    ])
  },
)
