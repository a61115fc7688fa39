import { centsOf, yuanOf } from '@/core/lib/money'
import type { RefundPreview } from '@/core/records/refunds'
import type { TicketOrder } from '@/core/records/orders'

export interface ExchangeQuote {
  refundYuan: string
  newYuan: string
  /** Above 0 the visitor gets money back, below 0 the visitor pays more. */
  diffCent: number
  diffYuan: string
}

/** What an exchange will probably cost; the service settles it. */
export function exchangeQuote(
  order: Pick<TicketOrder, 'amountYuan' | 'personCount'>,
  newPriceCent: number,
  preview?: Pick<RefundPreview, 'refundableYuan'>,
): ExchangeQuote {
  const refundCent = centsOf(Number(preview ? preview.refundableYuan : order.amountYuan))
  const newCent = newPriceCent * (order.personCount ?? 1)
  const diffCent = refundCent - newCent
  return {
    refundYuan: yuanOf(refundCent),
    newYuan: yuanOf(newCent),
    diffCent,
    diffYuan: yuanOf(Math.abs(diffCent)),
  }
}
