import type { TenantRechargeRequest } from '../../src/core/records/tenants'
import { refuse } from '../core/refusal'
import { platformWide, records, type Scope } from '../core/world'
import { addStatement, settle } from './statementBook'
import type { Tenant } from './tenantBook'

interface Voucher {
  voucher: string
  tenantId: number
  amountCent: number
}

const vouchers = platformWide(records<Voucher>('voucher'))

/** Whether a payment is new: the same voucher sent again is the same payment. */
function isNew(scope: Scope, { tenantId }: Tenant, { voucher, amountCent }: TenantRechargeRequest): boolean {
  if (!voucher) return true
  const before = vouchers(scope).find(voucher)
  if (!before) return !!vouchers(scope).add({ voucher, tenantId, amountCent })
  if (before.tenantId !== tenantId || before.amountCent !== amountCent) refuse('该凭证号已登记过另一笔充值')
  return false
}

/** Pays what the tenant owes; the rest is a paid bill of its own. With a new date it renews the term, which lifts a lock. */
export function recharge(scope: Scope, tenant: Tenant, payment: TenantRechargeRequest): void {
  const { amountCent, payChannel, newExpireDate } = payment
  const restCent = isNew(scope, tenant, payment) ? settle(scope, tenant, amountCent, payChannel) : 0
  if (restCent)
    addStatement(scope, tenant, {
      periodStart: scope.day(),
      periodEnd: newExpireDate ?? tenant.expireDate,
      amountCent: restCent,
      payChannel,
    })
  if (newExpireDate) Object.assign(tenant, { expireDate: newExpireDate, locked: false })
}
