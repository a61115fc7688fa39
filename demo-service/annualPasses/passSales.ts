/* Paid annual passes as ticket orders, so that reports count them like other sales. */
import { formatDate } from '../../src/core/lib/dates'
import { users } from '../accounts/users'
import type { Scope } from '../core/world'
import { STATUS, type Order } from '../orders/orderBook'
import { annualPasses, applyDueSteps, entriesLeft, holderOf, type AnnualPass } from './passBook'

export interface PassSale {
  order: Order
  refundTime?: number
}

/**
 * Orders that were never paid, including those cancelled because another was paid, have no
 * `paidAt` and don't count. Due steps come first so that completed refunds carry their time.
 */
export function passSales(scope: Scope): PassSale[] {
  applyDueSteps(scope)
  return annualPasses(scope)
    .where(({ paidAt }) => !!paidAt)
    .map((pass) => ({ order: orderOf(scope, pass), refundTime: pass.refundedAt }))
}

function orderOf(scope: Scope, pass: AnnualPass): Order {
  // `refundCent` is set when a refund starts, `refundedAt` when it completes. In between, the
  // order still counts as paid with nothing refunded. The uses allowed are those made plus those
  // left: 5 + 7 = 12 for a 12-entry pass, but 5 + 1 = 6 for an unlimited one, which thus has one
  // left.
  const { passNo, orderNo, userId, product, paidAt: payTime, refundedAt, refundCent = 0, entries } = pass
  const { name, certNo } = holderOf(pass)
  // The buyer may not be found; the holder's name then stands in.
  const buyer = users(scope).find(userId)
  return {
    orderNo,
    userId,
    scenicId: 0,
    ticketTypeId: 0,
    ticketTypeName: product.productName,
    priceCent: product.priceCent,
    amountCent: product.priceCent,
    channel: 'self',
    source: 'shop',
    bookDate: pass.validStart ?? formatDate(payTime!),
    lastDay: pass.validEnd,
    slot: '',
    buyerName: buyer?.realName ?? name,
    buyerPhone: buyer?.phone ?? '',
    buyerIdNo: certNo,
    createTime: payTime!,
    payTime,
    payMethod: 'wx',
    refundedCent: refundedAt ? refundCent : 0,
    status: refundedAt ? STATUS.refunded : STATUS.paid,
    tickets: [
      {
        ticketNo: passNo,
        holderName: name,
        holderIdNo: certNo,
        refunded: !!refundedAt,
        usedCount: entries.length,
        maxUseCount: entries.length + (entriesLeft(pass) ?? 1),
      },
    ],
  }
}
