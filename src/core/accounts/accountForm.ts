/*
 * What every form has in which somebody makes an account for somebody else. An account that is there
 * keeps the password and the phone number that aren't typed.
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

interface KnownAccount {
  userId: number
  username: string
  realName?: string
  status: number
}

export const accountForm = (account?: KnownAccount): AccountForm => ({
  username: account?.username ?? '',
  password: '',
  phone: '',
  realName: account?.realName ?? '',
  status: !account || account.status === 1 ? 1 : 0,
})

export function accountWrite(form: AccountForm, account?: KnownAccount): AccountWrite {
  const username = form.username.trim()
  const realName = form.realName.trim()
  return {
    ...(account && { userId: account.userId }),
    ...(username !== account?.username && { username }),
    ...(form.password && { password: form.password }),
    ...(form.phone.trim() && { phone: form.phone.trim() }),
    ...((account || realName) && { realName }),
    status: form.status,
  }
}

/** `missing` is what the form says of a name or a first password that isn't there. */
export function accountRules(
  isNew: boolean,
  { judge, refusal }: PasswordRule,
  missing: { username: string; password: string },
): FormRules<AccountForm> {
  return {
    username: [
      { required: true, whitespace: true, message: missing.username, trigger: 'blur' },
      refused((name) => !USER_NAME_PATTERN.test(name.trim()) && '3–32 位字母、数字、下划线、点或中划线'),
    ],
    password: [
      { required: isNew, message: missing.password, trigger: 'blur' },
      refused((password) => {
        const { accepted, tip } = judge(password)
        return !!password && !accepted && (refusal ?? tip)
      }),
    ],
    phone: [
      { required: isNew, message: '请输入手机号', trigger: 'blur' },
      refused((phone) => !!phone && !MOBILE_PATTERN.test(phone.trim()) && '手机号格式不正确'),
    ],
  }
}

/** A rule that says what is wrong with a text, or nothing. */
const refused = (problemOf: (text: string) => string | false): FormItemRule => ({
  trigger: 'blur',
  validator: (_rule, text: string, done) => {
    const problem = problemOf(text)
    done(problem ? new Error(problem) : undefined)
  },
})
