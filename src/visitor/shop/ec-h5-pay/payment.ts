import type { Cents } from '@/core/lib/money'
import { isRefusal } from '@/core/http'
import { ecOrderApi } from '@/core/api/ec/orders'
import type { EcPayMethod } from '@/core/records/ec/orders'
import { COMBINED, resultOf, takeBack, visit } from '@/visitor/shared/payments/paymentStep'
import {
  forgetStarted,
  isUnderWay,
  lastStarted,
  noteStarted,
  started,
  toTheEnd,
} from '@/visitor/shared/payments/startedPayments'

interface Choice {
  userId: number
  method: EcPayMethod
  usePoint: boolean
}

/** What the member account has paid of an order: null when nobody knows. */
type MemberPart = Cents | null | undefined

/** What to say at the end, and whether the order is the place to go on. */
export interface PaymentEnd {
  text?: string
  /** Any other end is about money that somebody may miss. */
  paid?: true
  toOrder: boolean
}

const paid = (text: string): PaymentEnd => ({ text, paid: true, toOrder: true })
const paidWith = (memberCent: MemberPart) =>
  paid(typeof memberCent === 'number' ? COMBINED.paid(memberCent) : '支付成功')
const UNCLEAR: PaymentEnd = {
  text: '支付结果暂未确认，请稍后在订单中查看，先不要重复支付',
  toOrder: true,
}

const CANCELLED = 8
/** The time to pay can end while the payment side still takes the money. */
const TOO_LATE: PaymentEnd = {
  text: '订单已取消。如果已经付款，款项会原路退回。',
  toOrder: true,
}

const leftOf = (orderNo: string, userId: number | null) =>
  lastStarted<{ memberCent?: MemberPart; method?: EcPayMethod }>(userId, ({ bizNo }) => bizNo === orderNo)

/** How the visitor was paying elsewhere when the client was left: "try again" means the same way. */
export const methodLeft = (orderNo: string, userId: number | null): EcPayMethod | undefined =>
  leftOf(orderNo, userId)?.wish.method

/** Takes what was begun to its end, and forgets it once that is known. */
const finish = (orderNo: string, pay: () => Promise<PaymentEnd>): Promise<PaymentEnd> =>
  toTheEnd(orderNo, async () => {
    const end = await pay()
    if (end !== UNCLEAR) forgetStarted(orderNo)
    return end
  })

/** Takes a payment from the tap to its end. Fails only while no money can have moved. */
export const payOrder = (orderNo: string, choice: Choice): Promise<PaymentEnd> =>
  finish(orderNo, () => (choice.method === 'MEMBER_BALANCE' ? payAsMember : payElsewhere)(orderNo, choice))

/** Ends a payment that was begun before the client was closed, or left for the payment side's page. */
export function endLeft(orderNo: string, userId: number | null): Promise<PaymentEnd> | undefined {
  const left = leftOf(orderNo, userId)
  if (!left || isUnderWay(orderNo)) return undefined
  // Nobody is led here a second time, as for an order that is gone.
  noteStarted({ ...left, screen: undefined })
  return finish(orderNo, () => endOf(orderNo, left.wish.memberCent))
}

async function payElsewhere(orderNo: string, { userId, method }: Choice): Promise<PaymentEnd> {
  const payment = await ecOrderApi.pay({ orderNo, payMethod: method })
  const isBack = await visit(payment, method, begun(orderNo, { userId, method }))
  return isBack ? endOf(orderNo) : { toOrder: false }
}

async function payAsMember(orderNo: string, { userId, usePoint }: Choice): Promise<PaymentEnd> {
  const deduction = await started(begun(orderNo, { userId, memberCent: null }), () =>
    ecOrderApi.payByMember({ orderNo, usePoint, allowCombo: true }),
  ).catch((error: unknown) => {
    if (isRefusal(error)) throw error
    return undefined // Money may have been taken: only the order can tell.
  })
  if (!deduction) return endOf(orderNo, null)
  const { memberCent = null } = deduction
  if (deduction.paid) return paid('会员余额支付成功')
  if (!deduction.needThirdPay) return { toOrder: true }
  const isBack = await visit(deduction, 'WECHAT', begun(orderNo, { userId, memberCent }))
  return (isBack ? endOf : returnMemberMoney)(orderNo, memberCent)
}

const begun = (orderNo: string, wish: { userId: number; memberCent?: MemberPart; method?: EcPayMethod }) => ({
  wish,
  bizNo: orderNo,
  screen: `/ec/h5/pay/${orderNo}`,
})

async function endOf(orderNo: string, memberCent?: MemberPart): Promise<PaymentEnd> {
  let isCancelled = false
  const result = await resultOf(async () => {
    const { status, payStatus } = await ecOrderApi.detail(orderNo)
    isCancelled = status === CANCELLED
    return payStatus === 1
  })
  if (result === 'unclear') return UNCLEAR
  if (result === 'paid') return paidWith(memberCent)
  if (memberCent !== undefined) return returnMemberMoney(orderNo, memberCent, isCancelled)
  return isCancelled ? TOO_LATE : { text: '支付未完成，请重试', toOrder: false }
}

async function returnMemberMoney(
  orderNo: string,
  memberCent: Cents | null,
  isCancelled = false,
): Promise<PaymentEnd> {
  const end = await takeBack(() => ecOrderApi.rollbackMemberPay({ orderNo }), { isPaid: isPaid(orderNo) })
  if (end === 'unclear' || (end === 'kept' && memberCent === null)) return UNCLEAR
  if (end === 'paid') return paidWith(memberCent)
  if (isCancelled && end === 'returned') return TOO_LATE
  return { text: COMBINED[end](memberCent ?? 0), toOrder: memberCent !== null }
}

const isPaid = (orderNo: string) => async () => (await ecOrderApi.detail(orderNo)).payStatus === 1
