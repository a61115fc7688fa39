import { useRouter } from 'vue-router'
import { ecOrderApi } from '@/core/api/ec/orders'
import type { EcOrderCreateRequest } from '@/core/records/ec/orders'
import type { ProductType } from '@/core/records/ec/products'
import { useBusy } from '@/core/use/busy'
import { useRequestKeys } from '@/core/use/idempotency'
import { attempt, toast } from '@/visitor/ui'

/** What an order is, from the category codes of its products: one ticket makes it a ticket order. */
export function productTypeOf(...categoryCodes: Array<string | null | undefined>): ProductType {
  const codes = categoryCodes.map((code) => (code ?? '').toUpperCase())
  if (codes.includes('TICKET')) return 'TICKET'
  return codes.includes('FOOD') || codes.includes('SOUVENIR') ? 'PHYSICAL' : 'VIRTUAL'
}

/**
 * Places a screen's orders and leads to the cashier. `ordering` is for the button, which is busy from
 * the first tap; a tap after a lost reply doesn't order again.
 *
 *     await order({ cartItems, productType: 'TICKET', couponId: coupon.value?.id }, () => (coupon.value = undefined))
 */
export function useOrdering() {
  const router = useRouter()
  const { busy: ordering, busyWhile } = useBusy()
  const { withKey } = useRequestKeys()

  /** `ordered` tidies up once the order stands. */
  const order = (request: EcOrderCreateRequest, ordered?: () => void) =>
    busyWhile(async () => {
      const from = router.currentRoute.value.path
      const made = await attempt(
        () => withKey('order', request, (key) => ecOrderApi.create(request, key)),
        '下单失败',
      )
      if (!made) return
      ordered?.()
      toast('下单成功，请完成支付', 'success')
      // Whoever went on to another page meanwhile stays there; the order waits in the list.
      if (router.currentRoute.value.path === from) await router.push(`/ec/h5/pay/${made.reply.orderNo}`)
    })

  return { ordering, order }
}
