/*
 * Checks how a refund without a response is judged. A table first tests the amounts alone with
 * `showsRefund`; then a mounted `useRefund` goes through the whole path, with both API calls
 * mocked.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { ref } from 'vue'
import { screen } from '#testing'
import { mountComposable } from '#testing/mountComposable'
import { refundApi } from '@/core/api/refunds'
import { ApiError, NO_REPLY } from '@/core/http'
import type { TicketOrder } from '@/core/records/orders'
import type { RefundPreview } from '@/core/records/refunds'
import { showsRefund, useRefund } from './refund'

const full = { type: 'FULL' } as const
const custom = { type: 'CUSTOM', amountCent: 2000 } as const

// Columns: case, request, cents refunded before, amounts now, verdict. A second refund of 2000
// counts because 4000 - 2000 reaches the 2000 requested; with only the earlier refund, 2000 - 2000
// is 0.
it.each([
  ['the whole order is refunded', full, 0, { refundableCent: 0, refundedCent: 6000 }, true],
  ['the rest is refunded', full, 2000, { refundableCent: 0, refundedCent: 6000 }, true],
  ['nothing is refunded', full, 0, { refundableCent: 6000, refundedCent: 0 }, false],
  ['another window has refunded a part', full, 0, { refundableCent: 4000, refundedCent: 2000 }, false],
  ['the tickets were used at the gate', full, 0, { refundableCent: 0, refundedCent: 0 }, false],
  ['the typed amount is refunded', custom, 0, { refundableCent: 4000, refundedCent: 2000 }, true],
  [
    'the same amount is refunded a second time',
    custom,
    2000,
    { refundableCent: 2000, refundedCent: 4000 },
    true,
  ],
  ['only an earlier refund is there', custom, 2000, { refundableCent: 4000, refundedCent: 2000 }, false],
])('a refund without a response is judged correctly when %s', (_name, request, before, now, isDone) => {
  expect(showsRefund(request, before, now)).toBe(isDone)
})

it('a refund that never arrived is not mistaken for an earlier one, even if no preview was loaded before', async () => {
  onTestFinished(() => void vi.restoreAllMocks())
  vi.spyOn(refundApi, 'apply').mockRejectedValue(new ApiError({ code: NO_REPLY }))
  const now = { refundableCent: 4000, refundedCent: 2000 } as RefundPreview
  vi.spyOn(refundApi, 'preview').mockResolvedValue(now)
  // The preview ref is empty, so the 2000 refunded before must come from the order. If it counted
  // as 0, the earlier refund would pass for this one.
  const order = { orderNo: 'W1', refundAmountCent: 2000 } as TicketOrder
  const { used } = mountComposable(() => useRefund(order, ref()))
  // Not awaited here, because the message has to be dismissed first.
  const refund = used.refund({ orderNo: 'W1', ...custom })
  ;(await screen.findByText('知道了')).click()
  expect(await refund).toBeUndefined()
})
