/*
 * Shows the operator the tenants that have a commerce module, and changes their contract data. The
 * requests for a single tenant find the tenant first and then its module through `sideOf`, which
 * refuses tenants without one. State and dates for display come from `commerceOf`, so the detail
 * and the lifecycle agree on when the package and the data retention end.
 */
import type { EcTenantUpdate, TenantLifecycleEvent } from '../../../src/core/records/ec/platform'
import { allow, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { idIn, matching, optional, withMessage, text, type Fields } from '../../core/input'
import { asAdded, recordFrom, pageOf } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { tenants, type CommerceSide, type Tenant } from '../../tenants/tenantBook'
import { commerceOf, planByCode } from './commerceTenant'

/**
 * `expireTime` must be a midnight, because the module stores only the day.
 */
const tenantUpdate: Fields<EcTenantUpdate> = {
  tenantId: idIn(tenants),
  tenantName: withMessage('请输入租户名称', text(80)),
  contactName: optional(text(40)),
  contactPhone: optional(text(40)),
  packageType: optional(text(40)),
  expireTime: optional(matching(/^\d{4}-\d\d-\d\d 00:00:00$/)),
  remark: optional(text(500)),
}

/**
 * `refuse` ends the request, so callers get a module in any case.
 */
const sideOf = ({ commerce }: Tenant): CommerceSide => commerce ?? refuse('该租户尚未开通电商业务')

/** Fields that are left out keep their value. */
function update(call: Call): void {
  // The name is required and the rest optional, so `changes` holds just the fields that fall back
  // to their old values.
  const { tenantId, tenantName, ...changes } = call.read(tenantUpdate)
  const tenant = tenants(call).get(tenantId)
  const side = sideOf(tenant)
  // Checked before the first assignment, so an unknown plan leaves the tenant untouched.
  if (changes.packageType && !planByCode(call.scope, changes.packageType)) refuse('电商套餐不存在')
  // The form edits one contact, the first. A tenant without contacts starts from an empty one, and
  // further contacts are kept.
  const [first = { name: '', phone: '' }, ...others] = tenant.contacts
  const { name, phone } = first
  tenant.name = tenantName
  tenant.contacts = [{ name: changes.contactName ?? name, phone: changes.contactPhone ?? phone }, ...others]
  side.planCode = changes.packageType ?? side.planCode
  // Cuts '2027-03-05 00:00:00' to '2027-03-05'; `commerceOf` appends the midnight again.
  side.expireDate = changes.expireTime?.slice(0, 10) ?? side.expireDate
  side.remark = changes.remark ?? side.remark
}

/**
 * Filtering drops a missing reason, so the text does not end in a lone colon.
 */
const lockText = ({ lockReason }: Tenant) => ['租户已锁定', lockReason].filter(Boolean).join('：')

/** Events from the module's opening to the end of the data's retention. */
function lifecycle({ scope, query }: Call): TenantLifecycleEvent[] {
  const tenant = tenants(scope).get(query.tenantId)
  const side = sideOf(tenant)
  const { expireTime = '', graceEndDate = '' } = commerceOf(scope, tenant, side)
  // Compares text, which follows time because the values begin with year, month and day in fixed
  // width.
  const isOver = (time: string) => time < scope.time()
  const planName = planByCode(scope, side.planCode)?.planName ?? side.planCode
  return [
    { time: side.openedAt, node: `开通电商业务 · ${planName}`, done: true },
    ...(tenant.locked ? [{ time: tenant.lockedAt, node: lockText(tenant), warning: true }] : []),
    { time: expireTime, node: '套餐到期', done: isOver(expireTime), warning: isOver(expireTime) },
    { time: graceEndDate, node: '数据保留期结束', done: isOver(graceEndDate) },
  ]
}

export const commerceTenantArea: Area = allow('PLATFORM_ADMIN', {
  'GET /api/v1/ec/tenant/list': pageOf(tenants, {
    // Leaves out the tenants that `sideOf` would refuse when opened.
    only: ({ commerce }) => !!commerce,
    order: asAdded,
    // The list sends three fields only; the module's data comes with the detail.
    view: ({ tenantId, name, tenantCode }) => ({ tenantId, name, tenantCode }),
  }),
  'PUT /api/v1/ec/tenant/update': update,
  'GET /api/v1/ec/tenant/lifecycle': lifecycle,
  'GET /api/v1/ec/tenant/{tenantId}': (call) => {
    const tenant = recordFrom(tenants, call)
    return commerceOf(call.scope, tenant, sideOf(tenant))
  },
})
