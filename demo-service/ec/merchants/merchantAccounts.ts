import { MOBILE_PATTERN } from '../../../src/core/records/common'
import type { MerchantAccountIssue } from '../../../src/core/records/ec/merchants'
import { checkFree, randomPassword, visitorWithPhone } from '../../accounts/accountRules'
import { secretOf, users, type User } from '../../accounts/users'
import { refuse } from '../../core/refusal'
import type { Scope } from '../../core/world'
import { merchants, type Merchant } from './merchantBook'

/** A merchant's account whose shop is gone, or was never there. */
const idleMerchant = (scope: Scope, number: string): User | undefined =>
  users(scope).where(
    ({ phone, roleCode, tenantId, userId }) =>
      phone === number &&
      roleCode === 'MERCHANT' &&
      tenantId === scope.tenantId &&
      !merchants(scope).where((shop) => shop.userId === userId).length,
  )[0]

/**
 * The account that already has this phone number and could take over a shop. Whoever sells tickets, or runs
 * another shop, can't: the number has to be another one.
 */
export function holderOf(scope: Scope, phone: string): User | undefined {
  const known = visitorWithPhone(scope, phone) ?? idleMerchant(scope, phone)
  checkFree(scope, { phone }, known)
  return known
}

/**
 * Lets somebody sign in for a merchant. Anybody can name anybody's phone number, so a known account takes over
 * the shop only when it applied itself; it keeps its name and password. Otherwise the shop gets an account of its
 * own, and the number stays with whoever proves by a code that it is theirs.
 */
export function issueAccount(scope: Scope, merchant: Merchant): MerchantAccountIssue {
  const { contactName, merchantName, contactPhone: phone = '', applicantId } = merchant
  if (merchant.userId) refuse('该商家已分配账号，请刷新')
  if (!MOBILE_PATTERN.test(phone)) refuse('联系电话不是手机号，请先在「资料」中修改')
  const roleCode = 'MERCHANT'
  const holder = holderOf(scope, phone)
  if (holder && holder.userId === applicantId) {
    const { userId, username: merchantAccount } = Object.assign(holder, { roleCode })
    Object.assign(merchant, { userId, merchantAccount })
    return { merchantAccount, tip: '该手机号已有账号，已直接绑定，密码不变；也可以用手机验证码登录' }
  }

  const username = `m${phone}`
  checkFree(scope, { username })
  const initPassword = randomPassword()
  const { userId } = users(scope).add({
    ...{ username, phone: '', roleCode, status: 1, tenantId: scope.tenantId },
    realName: contactName || merchantName,
    ...secretOf(scope, initPassword),
  })
  Object.assign(merchant, { userId, merchantAccount: username })
  return { merchantAccount: username, initPassword }
}
