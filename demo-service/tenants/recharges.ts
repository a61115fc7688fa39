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

/** Whether a payment is new: the same voucher sent again, however it is typed, is the same payment. */
function isNew(scope: Scope, { tenantId }: Tenant, payment: TenantRechargeRequest): boolean {
  const { amountCent } = payment
  const voucher = payment.voucher?.toUpperCase()
  if (!voucher || !amountCent) return true // Without money the number stays free for the payment it belongs to.
  const before = vouchers(scope).find(voucher)
  if (!before) return !!vouchers(scope).add({ voucher, tenantId, amountCent })
  if (before.tenantId !== tenantId || before.amountCent !== amountCent) refuse('该凭证号已登记过另一笔充值')
  return false
}

/** Pays what the tenant owes; the rest is a paid bill of its own. With a date it changes the term; more time lifts a lock. */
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
  if (!newExpireDate) return
  if (newExpireDate > tenant.expireDate && newExpireDate >= scope.day()) tenant.locked = false
  tenant.expireDate = newExpireDate
}
