/*
 * Lets the platform operator manage packages, order renewals for tenants and see the billing of a
 * month. Requests are checked by the field readers first, then against the stored records, and
 * only then change anything. Plans are linked by their code and not by their id, which is why most
 * checks here concern the code. Renewal orders are handed to the renewal book, which also
 * completes the payment later.
 */
import type {
  PackagePlanWrite,
  PackageQuota,
  RenewalBillingSummary,
} from '../../../src/core/records/ec/platform'
import { BILLING_PAY_CHANNELS } from '../../../src/core/records/tenants'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import {
  idIn,
  oneOf,
  optional,
  withMessage,
  text,
  integer,
  yuan,
  type Fields,
  type Reader,
} from '../../core/input'
import { asAdded, listOf, recordFrom, pageOf } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { tenants } from '../../tenants/tenantBook'
import { planByCode } from './commerceTenant'
import { plans } from './packageBook'
import { orderRenewal, renewals } from './renewalBook'

/**
 * Arrays and null need their own tests because `typeof` calls both of them objects. The entries of
 * the quota are not checked.
 */
const quota: Reader<PackageQuota> = (value) =>
  value && typeof value === 'object' && !Array.isArray(value)
    ? (value as PackageQuota)
    : refuse('配额必须是 JSON 对象')

/**
 * Shared by plans and renewal orders, so both accept 1 to 36,500 days.
 */
const days = withMessage('请输入时长', integer(1, 36_500))

const plan: Fields<PackagePlanWrite> = {
  planName: withMessage('请输入套餐名称', text(40)),
  planCode: withMessage('请输入套餐代码', text(40)),
  price: withMessage('请输入价格', yuan),
  durationDays: days,
  quota: optional(quota, null),
  description: optional(text(300)),
}

/**
 * The code must be unique, since `planByCode` returns the first match and a second plan with that
 * code would never be found.
 */
function createPlan(call: Call): void {
  const fields = call.read(plan)
  if (planByCode(call.scope, fields.planCode)) refuse('套餐代码已存在')
  plans(call).add(fields)
}

function updatePlan(call: Call): void {
  const fields = call.read(plan)
  const existing = recordFrom(plans, call)
  // An unchanged code skips these checks; otherwise the plan would find itself and be refused as a
  // duplicate.
  if (fields.planCode !== existing.planCode) {
    if (planByCode(call.scope, fields.planCode)) refuse('套餐代码已存在')
    // Tenants refer to their plan by its code, and so do orders that aren't paid yet.
    const isThisPlan = ({ planCode }: { planCode: string }) => planCode === existing.planCode
    // Paid orders don't block the change: their completion, which looks the plan up by code, is
    // already done.
    const open = renewals(call).where(({ payStatus }) => payStatus === 0)
    const subscribers = tenants(call).where(({ commerce }) => !!commerce && isThisPlan(commerce))
    if (subscribers.length || open.some(isThisPlan)) refuse('已有租户使用或订购该套餐，套餐代码不能修改')
  }
  // Comes after all refusals, so a refused request leaves the plan as it was. The plan keeps its
  // `planId`, which is not among the fields.
  Object.assign(existing, fields)
}

const order = {
  tenantId: withMessage('请选择租户', idIn(tenants)),
  planCode: withMessage('请选择套餐', text(40)),
  durationDays: days,
  amount: withMessage('请输入金额', yuan),
  payChannel: oneOf(BILLING_PAY_CHANNELS),
}

/**
 * Without a month, the prefix is empty and matches every order. With '2027-03', only orders
 * created in that month count, even if they were paid in the next.
 */
function summary(call: Call): Required<RenewalBillingSummary> {
  const { month = '' } = call.query
  const all = renewals(call).where(({ createTime }) => createTime.startsWith(month))
  const paid = all.filter(({ payStatus }) => payStatus === 1)
  // Adds whole cents, because 19.99 * 100 gives slightly less than 1999 and such errors would pile
  // up. The results are divided by 100 only at the end.
  const sum = (orders: typeof all) =>
    orders.reduce((cents, { amount }) => cents + Math.round(amount * 100), 0)
  return {
    totalAmount: sum(all) / 100,
    orderCount: all.length,
    paidAmount: sum(paid) / 100,
    paidCount: paid.length,
    pendingAmount: (sum(all) - sum(paid)) / 100,
  }
}

export const packageArea: Area = allow('PLATFORM_ADMIN', {
  'GET /api/v1/ec/package/plan/list': listOf(plans, { order: asAdded }),
  'POST /api/v1/ec/package/plan/create': createPlan,
  'PUT /api/v1/ec/package/plan/{planId}': updatePlan,
  'GET /api/v1/ec/package/renewal/list': pageOf(renewals, {
    search: ['renewalNo', 'tenantName'],
    filterBy: ['payStatus'],
  }),
  'POST /api/v1/ec/package/renewal/create-order': ({ scope, read }) => orderRenewal(scope, read(order)),
  'GET /api/v1/ec/package/billing/summary': summary,
})
