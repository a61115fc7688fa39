/* What a visitor pays into the member account and out of it on the phone, with the payment side's help. */
import { yuanOf } from '../../src/core/lib/money'
import type { ThirdPartyPayment } from '../../src/core/records/ec/orders'
import type { MemberPayment, MemberRecharge } from '../../src/core/records/memberAccounts'
import { refuse } from '../core/refusal'
import type { Scope } from '../core/world'
import { cancel, holdUntilPaid, payFromAccount, SHOP_STATUS, shopOrders } from '../ec/orders/shopOrders'
import { startPayment } from '../payments/paymentBook'
import { bookOnce, isOverDayLimit, mustBeUsable, planPayment, topUp, type MemberAccount } from './memberBook'

const CARD_PAYMENT = {
  ...{ detailId: 1, productId: 0, skuId: 0, merchantId: null, categoryCode: '', coverImage: '' },
  ...{ productName: '会员卡付款', skuName: '组合支付', quantity: 1 },
}

/** Credits a top-up once the payment side confirms it. Until then, gives where to pay. */
export function payIn(
  scope: Scope,
  account: MemberAccount,
  wish: Pick<MemberRecharge, 'cent' | 'channel' | 'bizNo'>,
  check: () => void,
): ThirdPartyPayment | undefined {
  const { cent, channel } = wish
  const payment = bookOnce(scope, account, wish, () => {
    check()
    const begun: { open?: ThirdPartyPayment; failed?: string } = {}
    begun.open = startPayment(scope, {
      payMethod: channel,
      amountCent: cent,
      onPaid() {
        begun.open = undefined
        // A lost card keeps what is its owner's; a closed account takes nothing any more.
        const back = `¥${yuanOf(cent)} 已原路退回`
        if (account.status === 'CLOSED') begun.failed = `会员账户已注销，${back}`
        // Others that were begun before may have been paid meanwhile.
        else if (isOverDayLimit(scope, account, cent)) begun.failed = `单日充值不能超过 10000 元，${back}`
        else topUp(scope, account, { ...wish, giftCent: 0 })
      },
      onLapsed: () => Object.assign(begun, { open: undefined, failed: '充值超时未支付，请重新充值' }),
    })
    return begun
  })
  if (payment.failed) refuse(payment.failed)
  return payment.open
}

/** A sum paid with the card is income like any other: an order, of which nothing is left to be used. */
export function payOut(
  scope: Scope,
  account: MemberAccount,
  wish: Pick<MemberPayment, 'amountCent' | 'usePoint' | 'bizNo'>,
) {
  const { amountCent, usePoint, bizNo: orderNo } = wish
  const { userId, name: buyerName, phone: buyerPhone } = account
  const payment = bookOnce(scope, account, wish, () => {
    mustBeUsable(account, '支付')
    const [paidCent, createTime] = [amountCent, scope.now()]
    const order = shopOrders(scope).add({
      ...{
        orderNo,
        userId,
        buyerName,
        buyerPhone,
        payCent: amountCent,
        createTime,
        status: SHOP_STATUS.open,
      },
      lines: [{ ...CARD_PAYMENT, priceCent: amountCent, paidCent, useTime: createTime }],
    })
    holdUntilPaid(scope, order)
    const split = planPayment(account, amountCent, usePoint)
    return { order, split, rest: payFromAccount(scope, order, account, split) }
  })
  if (payment.order.status === SHOP_STATUS.cancelled) {
    refuse('该笔支付未完成，会员扣款已退回，请重新支付')
  }
  return payment
}

/** Ends a payment whose rest isn't paid. Asked for again, it has nothing left to give back. */
export function rollBack(scope: Scope, { userId }: MemberAccount, bizNo: string): void {
  const order = shopOrders(scope).find(bizNo)
  if (!order || order.userId !== userId) return
  if (order.payTime) refuse('该笔支付已完成，无需退回')
  if (order.status === SHOP_STATUS.open) cancel(scope, order)
}
