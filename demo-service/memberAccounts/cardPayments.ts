/* What a visitor pays into the member account and out of it on the phone, with the payment side's help. */
import { yuanOf } from '../../src/core/lib/money'
import type { MemberPayPlan, ThirdPartyPayment } from '../../src/core/records/ec/orders'
import type { MemberPayment, MemberRecharge } from '../../src/core/records/memberAccounts'
import { refuse } from '../core/refusal'
import { records, type Scope } from '../core/world'
import { startPayment } from '../payments/paymentBook'
import {
  bookOnce,
  isOverDayLimit,
  move,
  mustBeUsable,
  planPayment,
  topUp,
  type MemberAccount,
} from './memberBook'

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

interface CardPayment {
  id: number
  accountId: number
  bizNo: string
  split: MemberPayPlan
  /** Where the rest is to be paid. */
  rest?: ThirdPartyPayment
  state: 'open' | 'paid' | 'returned'
}

const cardPayments = records<CardPayment>('id')

/** Takes what the account has. The rest is paid elsewhere, or what was taken goes back. */
export function payOut(
  scope: Scope,
  account: MemberAccount,
  wish: Pick<MemberPayment, 'amountCent' | 'usePoint' | 'bizNo'>,
): CardPayment {
  const { amountCent, usePoint, bizNo } = wish
  const payment = bookOnce(scope, account, wish, () => {
    mustBeUsable(account, '支付')
    const split = planPayment(account, amountCent, usePoint)
    move(scope, account, split, bizNo, 1)
    const { accountId } = account
    const begun = cardPayments(scope).add({ accountId, bizNo, split, state: 'paid' })
    if (split.thirdPartyCent) {
      begun.state = 'open'
      begun.rest = startPayment(scope, {
        payMethod: 'WECHAT',
        amountCent: split.thirdPartyCent,
        onPaid() {
          if (begun.state === 'open') begun.state = 'paid'
        },
        onLapsed: () => giveBack(scope, account, begun),
      })
    }
    return begun
  })
  if (payment.state === 'returned') refuse('该笔支付未完成，会员扣款已退回，请重新支付')
  return payment
}

function giveBack(scope: Scope, account: MemberAccount, payment: CardPayment): void {
  if (payment.state !== 'open') return
  payment.state = 'returned'
  move(scope, account, payment.split, payment.bizNo, -1)
}

/** Ends a payment whose rest isn't paid. Asked for again, it has nothing left to give back. */
export function rollBack(scope: Scope, account: MemberAccount, bizNo: string): void {
  const [payment] = cardPayments(scope).where(
    (one) => one.accountId === account.accountId && one.bizNo === bizNo,
  )
  if (payment?.state === 'paid') refuse('该笔支付已完成，无需退回')
  if (payment) giveBack(scope, account, payment)
}
