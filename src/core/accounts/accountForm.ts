/*
 * The common part of all forms in which an administrator creates or changes another user's account. For an existing
 * account, an empty password or phone number means that it stays as it is.
 */
import type { FormItemRule, FormRules } from 'element-plus'
import type { AccountWrite } from '@/core/records/accounts'
import { MOBILE_PATTERN } from '@/core/records/common'
import type { PasswordRule } from './passwordRules'

const USER_NAME_PATTERN = /^[\w.-]{3,32}$/

export interface AccountForm {
  username: string
  password: string
  phone: string
  realName: string
  status: number
}

interface ExistingAccount {
  userId: number
  username: string
  realName?: string
  status: number
}

/** The values of the form when it opens. Without `account`, for a new one. */
export const accountFormOf = (account?: ExistingAccount): AccountForm => ({
  username: account?.username ?? '',
  password: '',
  phone: '',
  realName: account?.realName ?? '',
  status: !account || account.status === 1 ? 1 : 0,
})

/** The request that saves the form. */
export function accountWriteOf(form: AccountForm, account?: ExistingAccount): AccountWrite {
  const username = form.username.trim()
  const realName = form.realName.trim()
  const phone = form.phone.trim()
  const body: AccountWrite = { status: form.status }
  if (account) body.userId = account.userId
  if (username !== account?.username) body.username = username
  if (form.password) body.password = form.password
  if (phone) body.phone = phone
  // An empty name deletes the one of an existing account.
  if (account || realName) body.realName = realName
  return body
}

/** `missing` has the messages for an empty user name and an empty password. */
export function accountRules(
  isNew: boolean,
  { check, refusal }: PasswordRule,
  missing: { username: string; password: string },
): FormRules<AccountForm> {
  return {
    username: [
      { required: true, whitespace: true, message: missing.username, trigger: 'blur' },
      ruleOf((name) => !USER_NAME_PATTERN.test(name.trim()) && '3–32 位字母、数字、下划线、点或中划线'),
    ],
    password: [
      { required: isNew, message: missing.password, trigger: 'blur' },
      ruleOf((password) => {
        const { accepted, tip } = check(password)
        return !!password && !accepted && (refusal ?? tip)
      }),
    ],
    phone: [
      { required: isNew, message: '请输入手机号', trigger: 'blur' },
      ruleOf((phone) => !!phone && !MOBILE_PATTERN.test(phone.trim()) && '手机号格式不正确'),
    ],
  }
}

/** Makes a form rule of a function that returns the message for an invalid text, or false. */
const ruleOf = (problemOf: (text: string) => string | false): FormItemRule => ({
  trigger: 'blur',
  validator: (_rule, text: string, done) => {
    const problem = problemOf(text)
    done(problem ? new Error(problem) : undefined)
  },
})
