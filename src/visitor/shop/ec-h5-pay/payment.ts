import { isRefusal } from '@/core/http'
import { shallowReactive } from 'vue'
import { ecOrderApi } from '@/core/api/ec/orders'
import { yuanOf } from '@/core/lib/money'
import type { EcPayMethod } from '@/core/records/ec/orders'
import { answerOf, resultOf, visit, type ShowPage } from '@/visitor/shared/payments/paymentStep'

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
const paidTogether = (memberCent: number) => paid(`组合支付成功（会员抵扣 ¥${yuanOf(memberCent)}）`)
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
async function returnMemberMoney(orderNo: string, memberCent: number | undefined): Promise<PaymentEnd> {
  const giveBack = () => ecOrderApi.rollbackMemberPay({ orderNo })
  try {
    // Only what is still taken comes back, so a lost reply may be asked for once more.
    await giveBack().catch((error: unknown) => (isRefusal(error) ? Promise.reject(error) : giveBack()))
  } catch (error) {
    // The payment side's word may have come in between; then there is nothing to return.
    if (await answerOf(isPaid(orderNo))) return memberCent === undefined ? paid() : paidTogether(memberCent)
    console.error('会员扣款回退失败', error)
    if (memberCent === undefined) return UNCLEAR
    const text = `组合支付未完成，会员扣款 ¥${yuanOf(memberCent)} 未能退回，请联系客服处理`
    return { text, toOrder: true }
  }
  return memberCent === undefined
    ? { text: '支付未完成，会员账户没有扣款，请重试', toOrder: false }
    : { text: '组合支付未完成，会员扣款已退回', toOrder: true }
}

const isPaid = (orderNo: string) => async () => (await ecOrderApi.detail(orderNo)).payStatus === 1
