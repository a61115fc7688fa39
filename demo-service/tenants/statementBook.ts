import { moveDay } from '../../src/core/lib/calendar'
import { yuanOf } from '../../src/core/lib/money'
import type { SettlementStatement } from '../../src/core/records/tenants'
import { platformWide, records, type Scope } from '../core/world'
import { tenants, type Tenant } from './tenantBook'

type Bill = Pick<SettlementStatement, 'periodStart' | 'periodEnd' | 'payChannel'> & { amountCent: number }

interface Statement extends SettlementStatement {
  amountCent: number
  /** What other bills have paid of it. */
  partCent?: number
}

const paidBy = (payChannel?: string) => ({
  payChannel,
  status: payChannel ? 1 : 0,
  invoiceStatus: payChannel ? 1 : 0,
})

/** A bill is open until it names the way in which it was paid. */
const statementOf = ({ tenantId }: Tenant, bill: Bill, createTime: string, number: number): Statement => ({
  ...bill,
  billingNo: `JS${createTime.slice(0, 10).replaceAll('-', '')}${String(number).padStart(4, '0')}`,
  tenantId,
  amountYuan: yuanOf(bill.amountCent),
  ...paidBy(bill.payChannel),
  createTime,
})

const RENEWAL_NOTICE_DAYS = 30

/** Each customer has paid its term, and owes the next one as soon as it is near. */
function seeds(scope: Scope): Statement[] {
  const bills = tenants(scope)
    .where(({ createdOn }) => createdOn < scope.day()) // Who was opened today is billed as it happens.
    .flatMap((tenant) => {
      const { createdOn, expireDate, terms } = tenant
      const payChannel = terms.payMethod === 'offline' ? 'offline' : 'unionpay'
      const paid = { periodStart: createdOn, periodEnd: expireDate, amountCent: terms.feeCent, payChannel }
      const billedOn = moveDay(expireDate, -RENEWAL_NOTICE_DAYS)
      const next = {
        periodStart: moveDay(expireDate, 1),
        periodEnd: moveDay(expireDate, 365),
        amountCent: terms.feeCent,
      }
      return [
        { tenant, bill: paid, on: createdOn },
        ...(billedOn <= scope.day() ? [{ tenant, bill: next, on: billedOn }] : []),
      ]
    })
  return bills
    .sort((a, b) => (a.on < b.on ? -1 : 1))
    .map(({ tenant, bill, on }, at) => statementOf(tenant, bill, `${on} 09:30:00`, at + 1))
}

export const statements = platformWide(records<Statement>('billingNo', seeds, '结算单不存在'))

/** Bills a tenant. */
export function addStatement(scope: Scope, tenant: Tenant, bill: Bill): SettlementStatement {
  const book = statements(scope)
  return book.add(statementOf(tenant, bill, scope.time(), book.all().length + 1))
}

/**
 * Pays the open bills that the money covers whole, the oldest first. What is left pays a part of the oldest one that
 * is still open, on a bill of its own, or else comes back.
 */
export function settle(scope: Scope, tenant: Tenant, cents: number, payChannel: string): number {
  let left = cents
  const isOpen = ({ tenantId, status }: Statement) => tenantId === tenant.tenantId && status !== 1
  for (const bill of statements(scope).where(isOpen)) {
    if (bill.amountCent > left) continue
    left -= bill.amountCent
    Object.assign(bill, paidBy(payChannel))
  }
  const [unpaid] = statements(scope).where(isOpen)
  if (!unpaid || !left) return left
  const { periodStart, periodEnd } = unpaid
  addStatement(scope, tenant, { periodStart, periodEnd, amountCent: left, payChannel })
  unpaid.partCent = (unpaid.partCent ?? 0) + left
  charge(unpaid, unpaid.amountCent - left)
  return 0
}

const charge = (bill: Statement, amountCent: number) =>
  Object.assign(bill, { amountCent, amountYuan: yuanOf(amountCent) })

const feeOf = ({ terms }: Tenant): Bill => ({
  periodStart: terms.contractStart,
  periodEnd: terms.contractEnd,
  amountCent: terms.feeCent,
})

/**
 * Bills the fee of a contract. When the contract is corrected, its open bill follows: `before` is how the
 * tenant stood then.
 */
export function billContract(scope: Scope, tenant: Tenant, before?: Tenant): void {
  const fee = feeOf(tenant)
  const old = before && feeOf(before)
  const open = statements(scope).where(
    (one) =>
      one.tenantId === tenant.tenantId &&
      one.status !== 1 &&
      one.periodStart === old?.periodStart &&
      one.periodEnd === old.periodEnd &&
      one.amountCent + (one.partCent ?? 0) === old.amountCent,
  )[0]
  if (open) charge(Object.assign(open, fee), Math.max(0, fee.amountCent - (open.partCent ?? 0)))
  else if (fee.amountCent && !old?.amountCent) addStatement(scope, tenant, fee)
}
