import { moveDay } from '../../src/core/lib/calendar'
import { yuanOf } from '../../src/core/lib/money'
import type { SettlementStatement } from '../../src/core/records/tenants'
import { platformWide, records, type Scope } from '../core/world'
import { tenants, type Tenant } from './tenantBook'

type Bill = Pick<SettlementStatement, 'periodStart' | 'periodEnd' | 'payChannel'> & { amountCent: number }

/** A bill is open until it names the way in which it was paid. */
const statementOf = (
  { tenantId }: Tenant,
  bill: Bill,
  createTime: string,
  number: number,
): SettlementStatement => ({
  ...bill,
  billingNo: `JS${createTime.slice(0, 10).replaceAll('-', '')}${String(number).padStart(4, '0')}`,
  tenantId,
  amountYuan: yuanOf(bill.amountCent),
  status: bill.payChannel ? 1 : 0,
  invoiceStatus: bill.payChannel ? 1 : 0,
  createTime,
})

const RENEWAL_NOTICE_DAYS = 30

/** Each customer has paid its term, and owes the next one as soon as it is near. */
function seeds(scope: Scope): SettlementStatement[] {
  const bills = tenants(scope)
    .all()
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

export const statements = platformWide(records<SettlementStatement>('billingNo', seeds, '结算单不存在'))

/** Bills a tenant. */
export function addStatement(scope: Scope, tenant: Tenant, bill: Bill): SettlementStatement {
  const book = statements(scope)
  return book.add(statementOf(tenant, bill, scope.time(), book.all().length + 1))
}
