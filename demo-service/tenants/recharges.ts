import type { TenantRechargeRequest } from '../../src/core/records/tenants'
import { refuse } from '../core/refusal'
import { platformWide, records, type Scope } from '../core/world'
import { addStatement, payOpenBills } from './statementBook'
import type { Tenant } from './tenantBook'

interface Voucher {
  voucher: string
  tenantId: number
  amountCent: number
}

const vouchers = platformWide(records<Voucher>('voucher'))

/** Whether a payment is new. Repeating its voucher number, in capital or small letters, doesn't make a new payment. */
function isNew(scope: Scope, { tenantId }: Tenant, payment: TenantRechargeRequest): boolean {
  const { amountCent } = payment
  const voucher = payment.voucher?.toUpperCase()
  if (!voucher || !amountCent) return true // Without an amount, the number stays free for its payment.
  const existing = vouchers(scope).find(voucher)
  if (!existing) return !!vouchers(scope).add({ voucher, tenantId, amountCent })
  if (existing.tenantId !== tenantId || existing.amountCent !== amountCent)
    refuse('该凭证号已登记过另一笔充值')
  return false
}

/**
 * Pays the open bills of a tenant. What remains becomes a paid bill of its own. A new expiry date changes the term, and
 * unlocks the tenant when it is later than the old one and hasn't passed.
 */
export function recharge(scope: Scope, tenant: Tenant, payment: TenantRechargeRequest): void {
  const { amountCent, payChannel, newExpireDate } = payment
  const remainingCent = isNew(scope, tenant, payment)
    ? payOpenBills(scope, tenant, amountCent, payChannel)
    : 0
  if (remainingCent)
    addStatement(scope, tenant, {
      periodStart: scope.day(),
      periodEnd: newExpireDate ?? tenant.expireDate,
      amountCent: remainingCent,
      payChannel,
    })
  if (!newExpireDate) return
  if (newExpireDate > tenant.expireDate && newExpireDate >= scope.day()) tenant.locked = false
  tenant.expireDate = newExpireDate
}
