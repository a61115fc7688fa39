import type {
  PackagePlanWrite,
  PackageQuota,
  RenewalBillingSummary,
} from '../../../src/core/records/ec/platform'
import { BILLING_PAY_CHANNELS } from '../../../src/core/records/tenants'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { idIn, oneOf, optional, saying, text, whole, yuan, type Fields, type Reader } from '../../core/input'
import { asAdded, listOf, named, pageOf } from '../../core/kept'
import { refuse } from '../../core/refusal'
import { tenants } from '../../tenants/tenantBook'
import { planNamed } from './commerceTenant'
import { plans } from './packageBook'
import { orderRenewal, renewals } from './renewalBook'

const quota: Reader<PackageQuota> = (value) =>
  value && typeof value === 'object' && !Array.isArray(value)
    ? (value as PackageQuota)
    : refuse('配额必须是 JSON 对象')

const days = saying('请输入时长', whole(1, 36_500))

const plan: Fields<PackagePlanWrite> = {
  planName: saying('请输入套餐名称', text(40)),
  planCode: saying('请输入套餐代码', text(40)),
  price: saying('请输入价格', yuan),
  durationDays: days,
  quota: optional(quota, null),
  description: optional(text(300)),
}

function createPlan(call: Call): void {
  const given = call.read(plan)
  if (planNamed(call.scope, given.planCode)) refuse('套餐代码已存在')
  plans(call).add(given)
}

function updatePlan(call: Call): void {
  const given = call.read(plan)
  const before = named(plans, call)
  if (given.planCode !== before.planCode) {
    if (planNamed(call.scope, given.planCode)) refuse('套餐代码已存在')
    // Tenants name their plan by it, and orders the plan that their payment brings.
    const isNamed = ({ planCode }: { planCode: string }) => planCode === before.planCode
    const open = renewals(call).where(({ payStatus }) => payStatus === 0)
    if (tenants(call).where(({ commerce }) => !!commerce && isNamed(commerce)).length || open.some(isNamed))
      refuse('已有租户使用或订购该套餐，套餐代码不能修改')
  }
  Object.assign(before, given)
}

const order = {
  tenantId: saying('请选择租户', idIn(tenants)),
  planCode: saying('请选择套餐', text(40)),
  durationDays: days,
  amount: saying('请输入金额', yuan),
  payChannel: oneOf(BILLING_PAY_CHANNELS),
}

function summary(call: Call): Required<RenewalBillingSummary> {
  const { month = '' } = call.query
  const all = renewals(call).where(({ createTime }) => createTime.startsWith(month))
  const paid = all.filter(({ payStatus }) => payStatus === 1)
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
    same: ['payStatus'],
  }),
  'POST /api/v1/ec/package/renewal/create-order': ({ scope, read }) => orderRenewal(scope, read(order)),
  'GET /api/v1/ec/package/billing/summary': summary,
})
