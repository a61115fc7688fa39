import { moveDay } from '../../src/core/lib/calendar'
import { yuanOf } from '../../src/core/lib/money'
import type { SettlementStatement } from '../../src/core/records/tenants'
import { platformWide, records, type Scope } from '../core/world'
import { tenants, type Tenant } from './tenantBook'

interface Bill extends Pick<SettlementStatement, 'periodStart' | 'periodEnd' | 'payChannel'> {
  amountCent: number
  /** Whether it is for the fee of the contract, or for a part of it. */
  ofContract?: boolean
}

type Statement = SettlementStatement & Bill

const paidBy = (payChannel?: string) => ({
  payChannel,
  status: payChannel ? 1 : 0,
  invoiceStatus: payChannel ? 1 : 0,
})

/** A bill without a payment channel is unpaid. */
const statementOf = ({ tenantId }: Tenant, bill: Bill, createTime: string, number: number): Statement => ({
  ...bill,
  billingNo: `JS${createTime.slice(0, 10).replaceAll('-', '')}${String(number).padStart(4, '0')}`,
  tenantId,
  amountYuan: yuanOf(bill.amountCent),
  ...paidBy(bill.payChannel),
  createTime,
})

const RENEWAL_NOTICE_DAYS = 30

/** Seeded tenants have paid their current term. The next one is billed 30 days before the current one ends. */
function seeds(scope: Scope): Statement[] {
  const bills = tenants(scope)
    .where(({ createdOn }) => createdOn < scope.day()) // Tenants that are created today get their bills then.
    .flatMap((tenant) => {
      const { createdOn, expireDate, terms } = tenant
      const payChannel = terms.payMethod === 'offline' ? 'offline' : 'unionpay'
      const term = { periodStart: createdOn, periodEnd: expireDate, ofContract: true }
      const paid = { ...term, amountCent: terms.feeCent, payChannel }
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
    .map(({ tenant, bill, on }, index) => statementOf(tenant, bill, `${on} 09:30:00`, index + 1))
}

export const statements = platformWide(records<Statement>('billingNo', seeds, '结算单不存在'))

/** Adds a bill for a tenant. */
export function addStatement(scope: Scope, tenant: Tenant, bill: Bill): SettlementStatement {
  const book = statements(scope)
  return book.add(statementOf(tenant, bill, scope.time(), book.all().length + 1))
}

/**
 * Pays the open bills that the amount covers completely, the oldest first. The rest becomes a partial payment of the
 * oldest bill that is still open, with a bill of its own. Returns what remains when no bill is open.
 */
export function payOpenBills(scope: Scope, tenant: Tenant, cents: number, payChannel: string): number {
  let left = cents
  const isOpen = ({ tenantId, status }: Statement) => tenantId === tenant.tenantId && status !== 1
  for (const bill of statements(scope).where(isOpen)) {
    if (bill.amountCent > left) continue
    left -= bill.amountCent
    Object.assign(bill, paidBy(payChannel))
  }
  const [unpaid] = statements(scope).where(isOpen)
  if (!unpaid || !left) return left
  const { periodStart, periodEnd, ofContract } = unpaid
  addStatement(scope, tenant, { periodStart, periodEnd, ofContract, amountCent: left, payChannel })
  setAmount(unpaid, unpaid.amountCent - left)
  return 0
}

const setAmount = (bill: Statement, amountCent: number) =>
  Object.assign(bill, { amountCent, amountYuan: yuanOf(amountCent) })

/** Bills the unpaid part of a contract's fee. After a correction of the contract, updates the open bill. */
export function billContract(scope: Scope, tenant: Tenant): void {
  const { contractStart: periodStart, contractEnd: periodEnd, feeCent } = tenant.terms
  const bills = statements(scope).where((one) => one.tenantId === tenant.tenantId && !!one.ofContract)
  const open = bills.find(({ status }) => status !== 1)
  const paidCent = bills.reduce((sum, bill) => sum + (bill === open ? 0 : bill.amountCent), 0)
  const amountCent = Math.max(0, feeCent - paidCent)
  if (open) setAmount(Object.assign(open, { periodStart, periodEnd }), amountCent)
  else if (amountCent) addStatement(scope, tenant, { periodStart, periodEnd, amountCent, ofContract: true })
}
