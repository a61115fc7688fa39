import { type Cents, centsOf, yuanOf } from '@/core/lib/money'
import type { RefundPreview } from '@/core/records/refunds'
import type { TicketOrder, TicketOrderExchangeResult } from '@/core/records/orders'

export interface ExchangeQuote {
  refundYuan: string
  newYuan: string
  /** Above 0 the visitor gets money back, below 0 the visitor pays more. */
  diffCent: Cents
  diffYuan: string
}

/** What an exchange will probably cost; the service settles it. */
export function exchangeQuote(
  order: Pick<TicketOrder, 'amountYuan' | 'personCount'>,
  newPriceCent: Cents,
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

/** What is left to say of an exchange that stands in the record, while its own answer stays lost. */
export const quotedResult = (orderNo: string, quote: ExchangeQuote): TicketOrderExchangeResult => ({
  oldOrderNo: orderNo,
  refundAmountYuan: quote.refundYuan,
  newAmountYuan: quote.newYuan,
  diffDirection: quote.diffCent > 0 ? 'REFUND_TO_GUEST' : quote.diffCent < 0 ? 'COLLECT_FROM_GUEST' : 'EVEN',
  diffYuan: quote.diffYuan,
})
