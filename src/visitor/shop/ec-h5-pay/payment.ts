import type { Cents } from '@/core/lib/money'
import { isRefusal } from '@/core/http'
import { ecOrderApi } from '@/core/api/ec/orders'
import { EC_ORDER_STATUS_CODES, type EcPayMethod } from '@/core/records/ec/orders'
import {
  COMBINED_TEXTS,
  type IsPageOpen,
  rollBackDeduction,
  visitPaymentPage,
  waitForResult,
} from '@/visitor/shared/payments/paymentStep'
import {
  isUnderWay,
  findLastStartedPayment,
  markUnderWay,
  removeStartedPayment,
  storeAndSend,
  storeStartedPayment,
} from '@/visitor/shared/payments/startedPayments'

/*
 * How an order is paid:
 *
 * 1. `payOrder` sends the payment. With "MEMBER_BALANCE", the service first deducts what the member account
 *    holds, and a third party takes only the rest. With any other method, it takes the whole sum.
 * 2. The visitor pays the third party on its payment page, which replaces the client.
 * 3. Back in the client, `finishPayment` waits until the order is paid.
 * 4. If it stays unpaid, `returnDeduction` returns the member account's part.
 *
 * If the client is closed before step 3, its next start opens the cashier again (`resumePayment`). The cashier
 * then calls `finishInterruptedPayment`, which continues with step 3.
 */

interface Choice {
  userId: number
  method: EcPayMethod
  usePoint: boolean
  isPageOpen: IsPageOpen
}

/**
 * What the member account has paid of an order. Undefined if the visitor doesn't use the account, null if the
 * reply was lost and the sum is unknown.
 */
type Deduction = Cents | null | undefined

/** What the visitor sees after a payment. */
export interface PaymentOutcome {
  text?: string
  /** Set after success: then `text` is only a toast. Any other text stays until the visitor confirms it. */
  paid?: true
  /** Whether the order's page opens. Otherwise the cashier stays, for another try. */
  opensOrder: boolean
}

const successWith = (text: string): PaymentOutcome => ({ text, paid: true, opensOrder: true })
const successAfter = (deduction: Deduction) =>
  successWith(typeof deduction === 'number' ? COMBINED_TEXTS.paid(deduction) : '支付成功')
const UNCLEAR: PaymentOutcome = {
  text: '支付结果暂未确认，请稍后在订单中查看，先不要重复支付',
  opensOrder: true,
}

/** The service cancels an unpaid order after a while, even while the visitor is paying the third party. */
const ORDER_CANCELLED: PaymentOutcome = {
  text: '订单已取消。如果已经付款，款项会原路退回。',
  opensOrder: true,
}

/** An order's payment that was started and has no known result. */
const findStartedPayment = (orderNo: string, userId: number | null) =>
  findLastStartedPayment<{ memberCent?: Deduction; method?: EcPayMethod }>(
    userId,
    ({ bizNo }) => bizNo === orderNo,
  )

/** The method of the interrupted payment, which stays selected for another try. */
export const interruptedMethod = (orderNo: string, userId: number | null): EcPayMethod | undefined =>
  findStartedPayment(orderNo, userId)?.wish.method

/** Runs a payment, and removes its stored entry unless the result is unclear. */
const runToEnd = (orderNo: string, pay: () => Promise<PaymentOutcome>): Promise<PaymentOutcome> =>
  markUnderWay(orderNo, async () => {
    const outcome = await pay()
    if (outcome !== UNCLEAR) removeStartedPayment(orderNo)
    return outcome
  })

/** Pays an order, from the click to the result. Throws only if no money can have moved. */
export const payOrder = (orderNo: string, choice: Choice): Promise<PaymentOutcome> =>
  runToEnd(orderNo, () =>
    choice.method === 'MEMBER_BALANCE' ? payByMember(orderNo, choice) : payByThirdParty(orderNo, choice),
  )

/** Finishes a payment that was started before the client was closed. Undefined if there is none. */
export function finishInterruptedPayment(
  orderNo: string,
  userId: number | null,
): Promise<PaymentOutcome> | undefined {
  const startedPayment = findStartedPayment(orderNo, userId)
  if (!startedPayment || isUnderWay(orderNo)) return undefined
  // Without a `screen`, the next start of the client doesn't lead the visitor here again.
  storeStartedPayment({ ...startedPayment, screen: undefined })
  return runToEnd(orderNo, () => finishPayment(orderNo, startedPayment.wish.memberCent))
}

async function payByThirdParty(
  orderNo: string,
  { userId, method, isPageOpen }: Choice,
): Promise<PaymentOutcome> {
  const thirdParty = await ecOrderApi.pay({ orderNo, payMethod: method })
  const payment = buildStartedPayment(orderNo, { userId, method })
  const hasVisited = await visitPaymentPage(thirdParty, method, payment, isPageOpen)
  return hasVisited ? finishPayment(orderNo) : { opensOrder: false }
}

async function payByMember(
  orderNo: string,
  { userId, usePoint, isPageOpen }: Choice,
): Promise<PaymentOutcome> {
  const reply = await storeAndSend(buildStartedPayment(orderNo, { userId, memberCent: null }), () =>
    ecOrderApi.payByMember({ orderNo, usePoint, allowCombo: true }),
  ).catch((error: unknown) => {
    if (isRefusal(error)) throw error
    return undefined // The reply was lost, but the money may have been deducted: the order's status shows it.
  })
  if (!reply) return finishPayment(orderNo, null)
  const { memberCent = null } = reply
  if (reply.paid) return successWith('会员余额支付成功')
  if (!reply.needThirdPay) return { opensOrder: true }
  const payment = buildStartedPayment(orderNo, { userId, memberCent })
  const hasVisited = await visitPaymentPage(reply, 'WECHAT', payment, isPageOpen)
  return hasVisited ? finishPayment(orderNo, memberCent) : returnDeduction(orderNo, memberCent)
}

const buildStartedPayment = (
  orderNo: string,
  wish: { userId: number; memberCent?: Deduction; method?: EcPayMethod },
) => ({
  wish,
  bizNo: orderNo,
  screen: `/ec/h5/pay/${orderNo}`,
})

/** Waits for the result of a payment that was sent. If the order stays unpaid, a deduction is returned. */
async function finishPayment(orderNo: string, deduction?: Deduction): Promise<PaymentOutcome> {
  let isCancelled = false
  const result = await waitForResult(async () => {
    const { status, payStatus } = await ecOrderApi.detail(orderNo)
    isCancelled = status === EC_ORDER_STATUS_CODES.cancelled
    return payStatus === 1
  })
  if (result === 'unclear') return UNCLEAR
  if (result === 'paid') return successAfter(deduction)
  if (deduction !== undefined) return returnDeduction(orderNo, deduction, isCancelled)
  return isCancelled ? ORDER_CANCELLED : { text: '支付未完成，请重试', opensOrder: false }
}

/** Returns the member account's part of an unpaid order, unless the rest arrives at the last moment. */
async function returnDeduction(
  orderNo: string,
  deduction: Cents | null,
  isCancelled = false,
): Promise<PaymentOutcome> {
  const result = await rollBackDeduction(() => ecOrderApi.rollbackMemberPay({ orderNo }), {
    isPaid: async () => (await ecOrderApi.detail(orderNo)).payStatus === 1,
  })
  // If the sum is unknown, a refusal can also mean that nothing was deducted.
  if (result === 'unclear' || (result === 'notReturned' && deduction === null)) return UNCLEAR
  if (result === 'paid') return successAfter(deduction)
  if (isCancelled && result === 'returned') return ORDER_CANCELLED
  if (deduction === null) return { text: '支付未完成，会员账户如有扣款，已经退回，请重试', opensOrder: false }
  return { text: COMBINED_TEXTS[result](deduction), opensOrder: true }
}
