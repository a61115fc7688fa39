import type { Ref } from 'vue'
import { refundApi } from '@/core/api/refunds'
import { isRefusal } from '@/core/http'
import type { TicketOrder } from '@/core/records/orders'
import type { RefundApplyRequest, RefundPreview } from '@/core/records/refunds'
import { useOnce } from '@/core/use/once'

/** Refunds one order, at the window and in the office. The preview is read again when nobody answers. */
export function useRefund(order: TicketOrder, preview: Ref<RefundPreview | undefined>) {
  const { once, unsure } = useOnce()

  const show = (now: RefundPreview) => void (preview.value = now)

  function refund(request: RefundApplyRequest) {
    const { orderNo, type, amountCent } = request
    const refundedBefore = preview.value?.refundedCent ?? order.refundAmountCent ?? 0
    return once({
      // The same amount once more, after the first has gone back, is another refund.
      request: { orderNo, type, amountCent, refundedBefore },
      about: orderNo,
      send: (key) =>
        refundApi.apply(request, key).catch((error) => {
          // A colleague may have been faster: then the sum on the screen is gone.
          if (isRefusal(error)) void refundApi.preview(orderNo).then(show, () => {})
          throw error
        }),
      isDone: async () => {
        const now = await refundApi.preview(orderNo)
        show(now)
        return isRefundSeen(request, refundedBefore, now)
      },
      failed: '退票失败',
    })
  }

  return { refund, unsure }
}

/** Whether an order's sums show a refund that got no answer. */
export const isRefundSeen = (
  { type, amountCent = 0 }: Pick<RefundApplyRequest, 'type' | 'amountCent'>,
  refundedBefore: number,
  { refundableCent, refundedCent = 0 }: Pick<RefundPreview, 'refundableCent' | 'refundedCent'>,
): boolean =>
  refundedCent > refundedBefore &&
  (type === 'FULL' ? refundableCent === 0 : refundedCent - refundedBefore >= amountCent)
