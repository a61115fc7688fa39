import type { Ref } from 'vue'
import { refundApi } from '@/core/api/refunds'
import { isRefusal } from '@/core/http'
import type { TicketOrder } from '@/core/records/orders'
import type { RefundApplyRequest, RefundPreview } from '@/core/records/refunds'
import { useOnce } from '@/core/use/once'

/** Refunds an order, at a ticket window or in the office. Without a response, its preview shows whether it was done. */
export function useRefund(order: TicketOrder, preview: Ref<RefundPreview | undefined>) {
  const { once, isResultUnknown } = useOnce()

  const show = (now: RefundPreview) => {
    preview.value = now
  }

  function refund(request: RefundApplyRequest) {
    const { orderNo, type, amountCent } = request
    const refundedBefore = preview.value?.refundedCent ?? order.refundAmountCent ?? 0
    return once({
      // With `refundedBefore`, a second refund of the same amount counts as another request.
      request: { orderNo, type, amountCent, refundedBefore },
      about: orderNo,
      send: (key) =>
        refundApi.apply(request, key).catch((error) => {
          // A colleague may have refunded the order already. Then the amount on the screen is wrong.
          if (isRefusal(error)) void refundApi.preview(orderNo).then(show, () => {})
          throw error
        }),
      isDone: async () => {
        const now = await refundApi.preview(orderNo)
        show(now)
        return showsRefund(request, refundedBefore, now)
      },
      failed: '退票失败',
    })
  }

  return { refund, isResultUnknown }
}

/** Whether the amounts of an order show that a refund without a response was done. */
export function showsRefund(
  { type, amountCent = 0 }: Pick<RefundApplyRequest, 'type' | 'amountCent'>,
  refundedBefore: number,
  { refundableCent, refundedCent = 0 }: Pick<RefundPreview, 'refundableCent' | 'refundedCent'>,
): boolean {
  const refundedSince = refundedCent - refundedBefore
  if (refundedSince <= 0) return false
  return type === 'FULL' ? refundableCent === 0 : refundedSince >= amountCent
}
