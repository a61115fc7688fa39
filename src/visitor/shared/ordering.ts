import { useRouter } from 'vue-router'
import { ecOrderApi } from '@/core/api/ec/orders'
import { isRefusal } from '@/core/http'
import { EC_ORDER_STATUS_CODES, type EcOrder, type EcOrderCreateRequest } from '@/core/records/ec/orders'
import type { ProductType } from '@/core/records/ec/products'
import { useAuthStore } from '@/core/session/auth'
import { useBusy } from '@/core/use/busy'
import { lastingKeys } from '@/core/use/idempotency'
import { attempt, toast } from '@/visitor/ui'

/** The type of an order, from the category codes of its products. One ticket makes it a ticket order. */
export function productTypeOf(...categoryCodes: Array<string | null | undefined>): ProductType {
  const codes = categoryCodes.map((code) => (code ?? '').toUpperCase())
  if (codes.includes('TICKET')) return 'TICKET'
  return codes.includes('FOOD') || codes.includes('SOUVENIR') ? 'PHYSICAL' : 'VIRTUAL'
}

/** If a request has the same key as the one before, it is repeated. */
let latestKey = ''

/** A visitor who leaves the page after a lost reply, and orders the same again, gets the first order. */
async function createOrder(request: EcOrderCreateRequest, userId: number | null): Promise<EcOrder> {
  let isRepeated = false
  const order = await lastingKeys.withKey(`order of ${userId}`, request, (key) => {
    isRepeated = key === latestKey
    latestKey = key
    return ecOrderApi.create(request, key)
  })
  if (!isRepeated) return order
  // The service sends its first reply again, but the order may have been cancelled since then.
  const { status } = await ecOrderApi.detail(order.orderNo).catch(() => order)
  return status === EC_ORDER_STATUS_CODES.cancelled ? createOrder(request, userId) : order
}

/** After a longer wait, the visitor sees the failure at once, and can try again. */
const MAX_WAIT_BEFORE_RETRY_MS = 10_000

/**
 * Sends an order and opens the cashier. `ordering` is true meanwhile, for the button's busy state. A click
 * after a lost reply doesn't create a second order.
 *
 *     await order({ cartItems, productType: 'TICKET', couponId }, () => (coupon.value = undefined))
 */
export function useOrdering() {
  const router = useRouter()
  const { busy: ordering, busyWhile } = useBusy()
  const auth = useAuthStore()

  /** `onCreated` runs once the order exists, for example to empty the cart. */
  const order = (request: EcOrderCreateRequest, onCreated?: () => void) =>
    busyWhile(async () => {
      const startPath = router.currentRoute.value.path
      const done = await attempt(async () => {
        const sentAt = performance.now()
        try {
          return await createOrder(request, auth.userId)
        } catch (error) {
          const hasWaitedLong = performance.now() - sentAt > MAX_WAIT_BEFORE_RETRY_MS
          if (isRefusal(error) || hasWaitedLong) throw error
          // The reply was lost. Under the same key, the service returns the order that it has created.
          // Without this second call, the ordered goods would stay in the cart.
          return createOrder(request, auth.userId)
        }
      }, '下单失败')
      if (!done) return
      onCreated?.()
      toast('下单成功，请完成支付', 'success')
      // A visitor who has opened another page meanwhile stays there, and finds the order in the list.
      if (router.currentRoute.value.path === startPath) await router.push(`/ec/h5/pay/${done.reply.orderNo}`)
    })

  return { ordering, order }
}
