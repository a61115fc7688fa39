import { formatYuan, NO_VALUE, type NumberLike } from '@/core/lib/money'

/** "¥12.00", or "¥12.00 ~ ¥30.00" for a product whose SKUs differ in price. */
export function priceRange(lowest: NumberLike, highest: NumberLike): string {
  const [from, to] = [lowest ?? highest, highest ?? lowest].map(formatYuan) as [string, string]
  return from === to || to === NO_VALUE ? from : `${from} ~ ${to}`
}
