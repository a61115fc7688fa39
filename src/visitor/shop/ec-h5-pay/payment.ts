import type { Cents } from '@/core/lib/money'
import { isRefusal } from '@/core/http'
import { shallowReactive } from 'vue'
import { ecOrderApi } from '@/core/api/ec/orders'
import type { EcPayMethod } from '@/core/records/ec/orders'
import { COMBINED, resultOf, takeBack, visit, type ShowPage } from '@/visitor/shared/payments/paymentStep'

interface Choice {
  method: EcPayMethod
  usePoint: boolean
}

/** What to say at the end, and whether the order is the place to go on. */
export interface PaymentEnd {
  text?: string
  /** Any other end is about money that somebody may miss. */
  paid?: true
  toOrder: boolean
}

const paid = (text = '支付成功'): PaymentEnd => ({ text, paid: true, toOrder: true })
const paidTogether = (memberCent: Cents) => paid(COMBINED.paid(memberCent))
const UNCLEAR: PaymentEnd = {
  text: '支付结果暂未确认，请稍后在订单中查看，先不要重复支付',
  toOrder: true,
}

const underWay = shallowReactive(new Set<string>())

/** A payment goes on when the visitor leaves the cashier, and is still the same one when they return. */
export const isBeingPaid = (orderNo: string): boolean => underWay.has(orderNo)

/** Takes a payment from the tap to its end. Fails only while no money can have moved. */
export async function payOrder(orderNo: string, choice: Choice, showPage: ShowPage): Promise<PaymentEnd> {
  underWay.add(orderNo)
  try {
    return await (choice.method === 'MEMBER_BALANCE' ? payAsMember : payElsewhere)(orderNo, choice, showPage)
  } finally {
    underWay.delete(orderNo)
  }
}

async function payElsewhere(orderNo: string, { method }: Choice, showPage: ShowPage): Promise<PaymentEnd> {
  const { payUrl } = await ecOrderApi.pay({ orderNo, payMethod: method })
  await visit(payUrl, showPage)
  const result = await resultOf(isPaid(orderNo))
  if (result === 'unpaid') return { text: '支付未完成，请重试', toOrder: false }
  return result === 'paid' ? paid() : UNCLEAR
}

async function payAsMember(orderNo: string, { usePoint }: Choice, showPage: ShowPage): Promise<PaymentEnd> {
  const deduction = await ecOrderApi
    .payByMember({ orderNo, usePoint, allowCombo: true })
    .catch((error: unknown) => {
      if (isRefusal(error)) throw error
      return undefined // Money may have been taken: only the order can tell.
    })
  if (deduction?.paid) return paid('会员余额支付成功')
  if (deduction && !deduction.needThirdPay) return { toOrder: true }

  if (deduction) await visit(deduction.payUrl, showPage)
  const result = await resultOf(isPaid(orderNo))
  if (result === 'unclear') return UNCLEAR
  if (result === 'unpaid') return returnMemberMoney(orderNo, deduction?.memberCent)
  return deduction ? paidTogether(deduction.memberCent) : paid()
}

/** `memberCent` is missing when nobody knows whether anything was taken. */
async function returnMemberMoney(orderNo: string, memberCent: Cents | undefined): Promise<PaymentEnd> {
  const end = await takeBack(() => ecOrderApi.rollbackMemberPay({ orderNo }), { isPaid: isPaid(orderNo) })
  if (end === 'unclear') return UNCLEAR
  if (end === 'paid') return memberCent === undefined ? paid() : paidTogether(memberCent)
  if (memberCent === undefined) {
    return end === 'kept' ? UNCLEAR : { text: COMBINED.returned(0), toOrder: false }
  }
  return { text: COMBINED[end](memberCent), toOrder: true }
}

const isPaid = (orderNo: string) => async () => (await ecOrderApi.detail(orderNo)).payStatus === 1
