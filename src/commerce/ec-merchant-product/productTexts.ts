import type { MerchantOpsProduct } from '@/core/records/ec/merchants'
import type { TagType } from '@/core/ui/statusTable'

type Texts = Pick<MerchantOpsProduct, 'brief' | 'detailContent'>

export const lacksTexts = ({ brief, detailContent }: Texts): boolean => !brief || !detailContent

/** One tag for each missing text, or a single tag if none is missing. */
export function textTags({ brief, detailContent }: Texts): Array<{ text: string; type: TagType }> {
  if (brief && detailContent) return [{ text: '介绍完整', type: 'success' }]
  return [
    ...(brief ? [] : [{ text: '缺卖点', type: 'info' as const }]),
    ...(detailContent ? [] : [{ text: '缺详情', type: 'warning' as const }]),
  ]
}
