import type { Yuan } from '@/core/lib/money'

/** An amount in yuan with two decimals and without "¥". A missing amount is "0.00". */
export function yuanText(yuan: Yuan | string | null | undefined): string {
  const amount = Number(yuan)
  return (Number.isFinite(amount) ? amount : 0).toFixed(2)
}
