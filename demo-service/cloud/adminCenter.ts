/*
 * Lets platform administrators manage the operator's own accounts and see their logins, along with
 * platform sums, edge nodes and parameters. The account routes go through centreAccounts, a part
 * of the shared users, and leave the rules for saving and status changes to accountRules. The
 * routes for sums, nodes and parameters only hand over to other modules.
 */
import { PASSWORD_RULES } from '../../src/core/accounts/passwordRules'
import type { CentreAccount, CentreAccountList, LoginRecord } from '../../src/core/records/cloud'
import { saveAccount, setStatus } from '../accounts/accountRules'
import { loginRecords, loginView } from '../accounts/loginRecords'
import { PLATFORM_TENANT_ID, rolesOf } from '../accounts/roles'
import { users, type User } from '../accounts/users'
import { allow, type Area } from '../core/access'
import type { Call } from '../core/call'
import { flag } from '../core/input'
import { filtered, recordFrom } from '../core/lists'
import { partOf } from '../core/ownRecords'
import { maskPhone } from '../core/visitors'
import { edgeNodes } from './edgeNodes'
import { changeParam, resetParam, listParams } from './platformParams'
import { platformSums } from './platformSums'

/**
 * Used both to pick out the centre accounts and to save them, so that the two agree on tenant and
 * role.
 */
const OPERATOR = { tenantId: null, roleCode: 'PLATFORM_ADMIN' }

/** The platform operator's own accounts, which belong to no tenant. */
const centreAccounts = partOf<User>(users, () => OPERATOR)

function listAccounts(call: Call): CentreAccountList {
  // The role is looked up under PLATFORM_TENANT_ID, although the accounts themselves have a null
  // tenantId. It must exist there, because its fields are read without a check.
  const role = rolesOf(call, PLATFORM_TENANT_ID).find(({ code }) => code === OPERATOR.roleCode)!
  const items = centreAccounts(call)
    .all()
    .map((account): CentreAccount => ({
      userId: account.userId,
      username: account.username,
      realName: account.realName,
      phoneMask: maskPhone(account.phone),
      roleName: role.name,
      status: account.status,
      statusDesc: account.status ? '启用' : '停用',
      lastLoginTime: account.lastLoginTime,
    }))
  return {
    items,
    roleId: role.roleId,
    roleCode: role.code,
    roleName: role.name,
    permCount: role.points.length,
  }
}

function listLogins(call: Call): LoginRecord[] {
  const { scope, query } = call
  // Logins of tenant users are dropped here, as their userId isn't found among the centre
  // accounts.
  const shown = loginRecords(scope)
    .where(({ userId }) => !!centreAccounts(call).find(userId))
    .map((record) => loginView(scope, record))
  // The search runs before the cut, so the limit counts matching records. A missing, zero or
  // non-numeric limit means 100.
  return filtered(shown, call, { search: ['username', 'realName', 'ip', 'location'] }).slice(
    0,
    Number(query.limit) || 100,
  )
}

/**
 * Without an account this creates one; with an account it changes that one.
 */
const saveCentreAccount = (call: Call, account?: User) =>
  saveAccount(call, PASSWORD_RULES.centre, OPERATOR, account)

export const adminCenterArea: Area = allow('PLATFORM_ADMIN', {
  'GET /api/v1/cloud/admin/list': listAccounts,
  'POST /api/v1/cloud/admin/create': (call) => saveCentreAccount(call),
  'PUT /api/v1/cloud/admin/update': (call) => saveCentreAccount(call, recordFrom(centreAccounts, call)),
  'PUT /api/v1/cloud/admin/status': (call) =>
    setStatus(call, recordFrom(centreAccounts, call), call.read({ status: flag }).status),
  'GET /api/v1/cloud/admin/login-sessions': listLogins,
  'GET /api/v1/cloud/center/dashboard': ({ scope }) => platformSums(scope),
  'GET /api/v1/cloud/edge/nodes': ({ scope }) => edgeNodes(scope),
  'GET /api/v1/cloud/config/list': listParams,
  'PUT /api/v1/cloud/config/update': changeParam,
  'POST /api/v1/cloud/config/{configKey}/reset': resetParam,
})
