/*
 * Tells which texts a product still lacks. An empty text counts as missing, so `lacksWords` is
 * true exactly when `wordTags` returns something other than its single success tag.
 */
import type { MerchantOpsProduct } from '@/core/records/ec/merchants'
import type { TagType } from '@/core/ui/statusTable'

type Words = Pick<MerchantOpsProduct, 'brief' | 'detailContent'>

export const lacksWords = ({ brief, detailContent }: Words): boolean => !brief || !detailContent

/** What the shop has still to write about a product. */
export function wordTags({ brief, detailContent }: Words): Array<{ text: string; type: TagType }> {
  if (brief && detailContent) return [{ text: '介绍完整', type: 'success' }]
  return [
    ...(brief ? [] : [{ text: '缺卖点', type: 'info' as const }]),
    ...(detailContent ? [] : [{ text: '缺详情', type: 'warning' as const }]),
  ]
}
