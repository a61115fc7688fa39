/*
 * Handles the operator's calls for listing, creating, recharging, locking and suspending tenants.
 * The field tables describe what a request may contain, and the handlers pass the values on to the
 * tenant and statement books. Creating a tenant with a commerce package also opens its shop and
 * leaves an unpaid bill, which a later recharge can settle. A lock and a suspension are separate
 * states, kept in locked and stop, and each has its own call to end it.
 */
import { parseAddress } from '../../src/core/lib/address'
import {
  BILLING_PAY_CHANNELS,
  SCENIC_TYPES,
  SUSPEND_SCOPES,
  TENANT_INDUSTRIES,
  type SuspendReply,
  type TenantContact,
  type TenantCreateRequest,
  type TenantRechargeRequest,
  type TenantSuspendRequest,
} from '../../src/core/records/tenants'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { cents, day, objectOf, arrayOf, oneOf, optional, withMessage, text, type Fields } from '../core/input'
import { asAdded, listOf, recordFrom } from '../core/lists'
import { refuse } from '../core/refusal'
import { planByCode } from '../ec/platform/commerceTenant'
import { recharge } from './recharges'
import { addStatement } from './statementBook'
import { lockTenant, resumeModules, stopModules, tenants } from './tenantBook'
import { createTenant, nextTenantCode } from './tenantOpening'
import { tenantRecord } from './tenantView'

/**
 * The phone is accepted as plain text. tenantAdmin tests it against the mobile pattern before
 * using it for an account.
 */
const contact: Fields<TenantContact> = {
  name: withMessage('请输入联系人姓名', text(40)),
  phone: optional(text(40), ''),
}

const newTenant: Fields<TenantCreateRequest> = {
  name: withMessage('请输入景区名称', text(80)),
  tenantCode: withMessage('请先生成租户编码', text(40)),
  scenicType: oneOf(SCENIC_TYPES),
  scenicAddress: optional(text(300), ''),
  businessLicense: optional(text(300), ''),
  industry: oneOf(TENANT_INDUSTRIES),
  packageType: optional(text(40)),
  expireDate: optional(day),
  contacts: arrayOf(objectOf(contact), 3),
}

/**
 * Both refusals below come before createTenant, so neither leaves a tenant without its bill
 * behind.
 */
function create(call: Call): void {
  const { scope } = call
  // Without an expiry date, the term runs for 365 days from today.
  const { packageType, expireDate = scope.day(365), scenicAddress = '', ...given } = call.read(newTenant)
  // Two operators may have been offered the same free code.
  if (tenants(call).where(({ tenantCode }) => tenantCode === given.tenantCode).length)
    refuse('租户编码已被占用，请重新生成')
  // An unknown package code is refused and not treated like a missing one, which simply means a
  // tenant without a shop.
  const plan = packageType ? (planByCode(scope, packageType) ?? refuse('电商套餐不存在')) : undefined
  const { province, city } = parseAddress(scenicAddress)
  const opened = { ...given, province, city, address: scenicAddress, expireDate }
  if (!plan) {
    createTenant(call, opened)
    return
  }
  const today = scope.day()
  // The shop expires together with the tenant's term.
  const commerce = { planCode: plan.planCode, expireDate, openedAt: today }
  const tenant = createTenant(call, { ...opened, modules: ['ecommerce'], commerce })
  // The price is in yuan. Rounding removes floating-point remains: 19.99 * 100 gives
  // 1998.9999999999998, which becomes 1999.
  const amountCent = Math.round(plan.price * 100)
  // The bill has no payment channel, so it is open. Without ofContract, billContract doesn't count
  // it towards the contract's fee.
  addStatement(scope, tenant, { periodStart: today, periodEnd: expireDate, amountCent })
}

/**
 * An amount of 0 is valid and serves to change only the term.
 */
const payment: Fields<TenantRechargeRequest> = {
  amountCent: cents,
  payChannel: oneOf(BILLING_PAY_CHANNELS),
  newExpireDate: optional(day),
  voucher: optional(text(60)),
}

const suspension: Fields<TenantSuspendRequest> = {
  scope: oneOf(SUSPEND_SCOPES),
  modules: optional(arrayOf(text(40), 50), []),
  reason: optional(text(120), ''),
}

/**
 * Here scope is the extent of the suspension from the request, so the data scope has to be written
 * as call.scope.
 */
function suspend(call: Call): SuspendReply {
  const { scope, modules = [], reason = '' } = call.read(suspension)
  if (scope === 'MODULE' && !modules.length) refuse('请至少选择一个要停止使用的产品')
  const stop = stopModules(call.scope, recordFrom(tenants, call), { scope, modules, reason })
  return { lockedModuleCount: stop.modules.length }
}

export const registryArea: Area = allow('PLATFORM_ADMIN', {
  'GET /api/v1/tenant/list': listOf(tenants, {
    search: ['name', 'tenantCode'],
    // A missing parameter doesn't filter. Status "1" selects locked tenants and "0" the others,
    // while suspended is compared with the text "true" or "false".
    only: ({ locked, stop }, { query: { status, suspended } }) =>
      (!status || status === (locked ? '1' : '0')) && (!suspended || suspended === String(!!stop)),
    order: asAdded,
    view: (tenant, { scope }) => tenantRecord(scope, tenant),
  }),
  'GET /api/v1/tenant/next-code': (call) => ({
    tenantCode: nextTenantCode(call, call.query.province ?? '', call.query.scenicName ?? ''),
    desc: '省级名称缩写 + 景区名称缩写 + 三位序号',
  }),
  'POST /api/v1/tenant/create': create,
  'POST /api/v1/tenant/{tenantId}/recharge': (call) =>
    recharge(call.scope, recordFrom(tenants, call), call.read(payment)),
  'POST /api/v1/tenant/{tenantId}/lock': (call) => {
    const { remark } = call.read({ remark: optional(text(200), '') })
    lockTenant(call.scope, recordFrom(tenants, call), remark)
  },
  'POST /api/v1/tenant/{tenantId}/unlock': (call) => {
    // Lifts only the lock, whatever the expiry date. A suspension in stop remains.
    recordFrom(tenants, call).locked = false
  },
  'POST /api/v1/tenant/{tenantId}/suspend': suspend,
  'POST /api/v1/tenant/{tenantId}/resume': (call) => resumeModules(call.scope, recordFrom(tenants, call)),
})
