/* Top-ups and payments with the member account on a visitor's phone, partly through a third-party payment. */
import { yuanOf } from '../../src/core/lib/money'
import type { ThirdPartyPayment } from '../../src/core/records/ec/orders'
import type { MemberPayment, MemberRecharge } from '../../src/core/records/memberAccounts'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import {
  cancel,
  cancelIfUnpaid,
  payFromAccount,
  EC_ORDER_STATUS_CODES,
  shopOrders,
} from '../ec/orders/shopOrders'
import { startPayment } from '../payments/paymentBook'
import { bookOnce, isOverDayLimit, planPayment, requireUsable, topUp, type MemberAccount } from './memberBook'

const CARD_PAYMENT = {
  detailId: 1,
  productId: 0,
  skuId: 0,
  merchantId: null,
  categoryCode: '',
  coverImage: '',
  productName: '会员卡付款',
  skuName: '组合支付',
  quantity: 1,
}

/** Credits a top-up once its payment is confirmed. Until then, returns the payment page. */
export function topUpByPayment(
  scope: Scope,
  account: MemberAccount,
  request: Pick<MemberRecharge, 'cent' | 'channel' | 'bizNo'>,
  check: () => void,
): ThirdPartyPayment | undefined {
  const { cent, channel } = request
  const payment = bookOnce(scope, account, request, () => {
    check()
    const topUpState: { open?: ThirdPartyPayment; failed?: string } = {}
    topUpState.open = startPayment(scope, {
      payMethod: channel,
      amountCent: cent,
      onPaid() {
        topUpState.open = undefined
        // An account that is reported lost still gets the money, a closed one doesn't.
        const back = `¥${yuanOf(cent)} 已原路退回`
        if (account.status === 'CLOSED') topUpState.failed = `会员账户已注销，${back}`
        // Other top-ups may have been paid since this one was started.
        else if (isOverDayLimit(scope, account, cent))
          topUpState.failed = `单日充值不能超过 10000 元，${back}`
        else topUp(scope, account, { ...request, giftCent: 0 })
      },
      onExpired: () => Object.assign(topUpState, { open: undefined, failed: '充值超时未支付，请重新充值' }),
    })
    return topUpState
  })
  if (payment.failed) refuse(payment.failed)
  return payment.open
}

/** Pays an amount from the member account. It becomes a shop order that is used at once, so that reports count it. */
export function payFromCard(
  scope: Scope,
  account: MemberAccount,
  request: Pick<MemberPayment, 'amountCent' | 'usePoint' | 'bizNo'>,
) {
  const { amountCent, usePoint, bizNo: orderNo } = request
  const { userId, name: buyerName, phone: buyerPhone } = account
  const payment = bookOnce(scope, account, request, () => {
    requireUsable(account, '支付')
    const paidCent = amountCent
    const createTime = scope.now()
    const order = shopOrders(scope).add({
      orderNo,
      userId,
      buyerName,
      buyerPhone,
      payCent: amountCent,
      createTime,
      status: EC_ORDER_STATUS_CODES.unpaid,
      lines: [{ ...CARD_PAYMENT, priceCent: amountCent, paidCent, useTime: createTime }],
    })
    cancelIfUnpaid(scope, order)
    const split = planPayment(account, amountCent, usePoint)
    return { order, split, rest: payFromAccount(scope, order, account, split) }
  })
  if (payment.order.status === EC_ORDER_STATUS_CODES.cancelled) {
    refuse('该笔支付未完成，会员扣款已退回，请重新支付')
  }
  return payment
}

/** Cancels a payment whose remaining amount wasn't paid. Does nothing when it is cancelled already. */
export function cancelCardPayment(scope: Scope, { userId }: MemberAccount, bizNo: string): void {
  const order = shopOrders(scope).find(bizNo)
  if (!order || order.userId !== userId) return
  if (order.payTime) refuse('该笔支付已完成，无需退回')
  if (order.status === EC_ORDER_STATUS_CODES.unpaid) cancel(scope, order)
}
