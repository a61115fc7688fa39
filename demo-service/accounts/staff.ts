/*
 * Lets the operator and a tenant's administrators list, create, change and disable the accounts of
 * a tenant's staff. The route table at the end puts all handlers behind one permission. Handlers
 * for an existing account get it through `accountFrom`, which decides whether the caller may
 * manage it, before they read the rest of the form. Creating and updating share `assignmentFrom`,
 * whose result goes to `saveAccount`.
 */
import { PASSWORD_RULES } from '../../src/core/accounts/passwordRules'
import type { AssignableRoles, StaffAccount } from '../../src/core/records/accounts'
import { agencies } from '../agencies/agencyBook'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { flag, id, idIn, withMessage, text } from '../core/input'
import { asAdded, pageOf } from '../core/lists'
import { refuse } from '../core/refusal'
import { maskPhone } from '../core/visitors'
import { tenants } from '../tenants/tenantBook'
import { assignableRoles, passwordBy, saveAccount, setPassword, setStatus } from './accountRules'
import { roleOf } from './roles'
import { users, type User } from './users'

/** The tenant whose staff a call is about: the caller's own, or the one that the operator has selected. */
export const tenantIdOf = ({ user, input }: Call): number => user.tenantId ?? Number(input.tenantId)

/** Like `tenantIdOf`, but refuses an unknown tenant. Used when something is added. */
export const checkedTenantIdOf = (call: Call): number => tenants(call).get(tenantIdOf(call)).tenantId

/**
 * Agency accounts count as staff too. Only visitors and accounts without a tenant are left out.
 */
const isStaff = ({ tenantId, roleCode }: User) => tenantId !== null && roleCode !== 'VISITOR'

const roles = (call: Call): AssignableRoles => ({
  isPlatform: call.user.tenantId === null,
  roles: assignableRoles(call).map(({ code, name, remark }) => ({
    roleCode: code,
    roleName: name,
    desc: remark,
  })),
})

/**
 * Shows the phone number only masked and leaves out the password hash. If the role can't be found,
 * its code stands in for the name.
 */
const view = (account: User, { scope }: Call): StaffAccount => ({
  userId: account.userId,
  username: account.username,
  realName: account.realName,
  phoneMask: maskPhone(account.phone),
  roleName: roleOf(scope, account)?.name ?? account.roleCode,
  agencyId: account.agencyId,
  status: account.status,
  statusDesc: account.status ? '启用' : '停用',
  pwdExpireDate: account.passwordValidUntil,
  lastLoginTime: account.lastLoginTime,
})

/** Reads tenant, role and agency of an account from its form. */
function assignmentFrom(call: Call, account?: User) {
  const { roleCode } = call.read({ roleCode: withMessage('请选择要分配的角色', text(40)) })
  if (!assignableRoles(call).some(({ code }) => code === roleCode)) refuse('不能分配该角色')
  // For a role other than AGENCY, `agencyId` is undefined, even if the form sent one.
  const { agencyId } =
    roleCode === 'AGENCY'
      ? call.read({ agencyId: withMessage('旅行社账号必须选择所属旅行社', idIn(agencies)) })
      : {}
  // An existing account stays in its tenant. The call decides the tenant only for a new one.
  return { tenantId: account?.tenantId ?? checkedTenantIdOf(call), roleCode, agencyId }
}

/** The account that a call is about. Refuses it when the caller may not manage it. */
function accountFrom(call: Call): User {
  const { user, scope, read } = call
  const account = users(scope).get(read({ userId: id }).userId)
  // A caller without a tenant reaches the staff of every tenant, others only their own. The
  // refusal reads as if the account didn't exist, so it doesn't reveal accounts of other tenants.
  const isReachable = isStaff(account) && (user.tenantId === null || user.tenantId === account.tenantId)
  if (!isReachable) refuse('账号不存在')
  if (account.userId === user.userId) refuse('不能在这里修改或停用自己的账号')
  // Within a tenant, callers can only manage accounts whose role they could assign themselves.
  if (user.tenantId !== null && !assignableRoles(call).some(({ code }) => code === account.roleCode)) {
    refuse('该账号由上一级管理，不能修改')
  }
  return account
}

function update(call: Call): void {
  const account = accountFrom(call)
  saveAccount(call, PASSWORD_RULES.staff, assignmentFrom(call, account), account)
}

function resetPassword(call: Call): void {
  const account = accountFrom(call)
  const { password } = call.read({ password: passwordBy(PASSWORD_RULES.staff) })
  setPassword(call, account, password)
}

/** The accounts of a park's staff, managed by its administrators or by the operator. */
export const staffArea: Area = allow('menu:system:user', {
  'GET /api/v1/user/manage/roles': roles,
  'GET /api/v1/user/manage/list': pageOf(users, {
    search: ['username', 'realName'],
    filterBy: ['status', 'roleCode'],
    // If the operator sends no tenant, `tenantIdOf` gives NaN, which equals no tenant id, so the
    // list is empty.
    only: (account, call) => isStaff(account) && account.tenantId === tenantIdOf(call),
    order: asAdded,
    view,
  }),
  'POST /api/v1/user/manage/create': (call) => saveAccount(call, PASSWORD_RULES.staff, assignmentFrom(call)),
  'PUT /api/v1/user/manage/update': update,
  'PUT /api/v1/user/manage/status': (call) =>
    setStatus(call, accountFrom(call), call.read({ status: flag }).status),
  'POST /api/v1/user/manage/resetPwd': resetPassword,
})
