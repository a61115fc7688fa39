import { formatYuan, NO_VALUE, type NumberLike } from '@/core/lib/money'

/** Returns "¥—" when the amount is missing. */
export function amountText(yuan: NumberLike): string {
  const text = formatYuan(yuan)
  return text === NO_VALUE ? `¥${NO_VALUE}` : text
}
