import { formatYuan, NO_VALUE, type Figure } from '@/core/lib/money'

/** Keeps its currency when the sum is missing: ¥—. */
export function amountText(yuan: Figure): string {
  const text = formatYuan(yuan)
  return text === NO_VALUE ? `¥${NO_VALUE}` : text
}
