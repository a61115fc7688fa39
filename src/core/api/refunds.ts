/*
 * Previews, applies for and lists refunds; the reply to `apply` may be null or lack `voiceText`,
 * so neither can be relied on.
 */
import { http, withRequestKey } from '@/core/http'
import type { RefundApplyRequest, RefundPreview, RefundQuery, RefundRecord } from '@/core/records/refunds'

export const refundApi = {
  apply: (body: RefundApplyRequest, key?: string) =>
    http.post<{ voiceText?: string } | null>('/api/v1/refund/apply', body, withRequestKey(key)),
  preview: (orderNo: string) => http.get<RefundPreview>('/api/v1/refund/preview', { orderNo }),
  list: http.pageOf<RefundRecord, RefundQuery>('/api/v1/refund/list'),
}
