import { MOBILE_PATTERN } from '../../../src/core/records/common'
import type { MerchantAccountIssue } from '../../../src/core/records/ec/merchants'
import { checkUnique, randomPassword, visitorWithPhone } from '../../accounts/accountRules'
import { passwordFieldsOf, users, type User } from '../../accounts/users'
import { refuse } from '../../core/refusal'
import type { Scope } from '../../core/world'
import { merchants, type Merchant } from './merchantBook'

/** A merchant's account with this phone number and without a shop. */
const merchantWithoutShop = (scope: Scope, number: string): User | undefined =>
  users(scope).where(
    ({ phone, roleCode, tenantId, userId }) =>
      phone === number &&
      roleCode === 'MERCHANT' &&
      tenantId === scope.tenantId &&
      !merchants(scope).where((shop) => shop.userId === userId).length,
  )[0]

/**
 * The account with this phone number that could take over a shop. The phone number of staff, or of another shop's
 * merchant, is refused.
 */
export function accountForShop(scope: Scope, phone: string): User | undefined {
  const account = visitorWithPhone(scope, phone) ?? merchantWithoutShop(scope, phone)
  checkUnique(scope, { phone }, account)
  return account
}

/**
 * Gives a merchant an account. Applicants can enter any phone number, so an existing account gets the shop only if
 * it sent the application itself; its name and password stay. Otherwise a new account is created without the phone
 * number, which stays free for its real owner.
 */
export function issueAccount(scope: Scope, merchant: Merchant): MerchantAccountIssue {
  const { contactName, merchantName, contactPhone: phone = '', applicantId } = merchant
  if (merchant.userId) refuse('该商家已分配账号，请刷新')
  if (!MOBILE_PATTERN.test(phone)) refuse('联系电话不是手机号，请先在「资料」中修改')
  const roleCode = 'MERCHANT'
  const holder = accountForShop(scope, phone)
  if (holder && holder.userId === applicantId) {
    const { userId, username: merchantAccount } = Object.assign(holder, { roleCode })
    Object.assign(merchant, { userId, merchantAccount })
    return { merchantAccount, tip: '该手机号已有账号，已直接绑定，密码不变；也可以用手机验证码登录' }
  }

  const username = `m${phone}`
  checkUnique(scope, { username })
  const initPassword = randomPassword()
  const { userId } = users(scope).add({
    username,
    phone: '',
    roleCode,
    status: 1,
    tenantId: scope.tenantId,
    realName: contactName || merchantName,
    ...passwordFieldsOf(scope, initPassword),
  })
  Object.assign(merchant, { userId, merchantAccount: username })
  return { merchantAccount: username, initPassword }
}
