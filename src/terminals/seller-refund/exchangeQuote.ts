import { type Cents, centsOf, yuanOf } from '@/core/lib/money'
import type { RefundPreview } from '@/core/records/refunds'
import type { TicketOrder, TicketOrderExchangeResult } from '@/core/records/orders'

export interface ExchangeQuote {
  refundYuan: string
  newYuan: string
  /** Positive: the visitor gets money back. Negative: the visitor pays more. */
  diffCent: Cents
  diffYuan: string
}

/** Estimates the price difference of an exchange. The service calculates the final one. */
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

function directionOf(diffCent: Cents): TicketOrderExchangeResult['diffDirection'] {
  if (diffCent > 0) return 'REFUND_TO_GUEST'
  return diffCent < 0 ? 'COLLECT_FROM_GUEST' : 'EVEN'
}

/** The result of an exchange whose response was lost, from the estimate before it. */
export const quotedResult = (orderNo: string, quote: ExchangeQuote): TicketOrderExchangeResult => ({
  oldOrderNo: orderNo,
  refundAmountYuan: quote.refundYuan,
  newAmountYuan: quote.newYuan,
  diffDirection: directionOf(quote.diffCent),
  diffYuan: quote.diffYuan,
})
