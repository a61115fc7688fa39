import { randomInt } from 'node:crypto'
import { paramOf } from '../cloud/platformParams'
import type { Call } from '../core/call'
import { mobile, withMessage, text } from '../core/input'
import { refuse } from '../core/refusal'
import { platformWide, perScope, type Scope } from '../core/world'

const CODE_VALID_MS = 5 * 60_000
const MIN_RESEND_MS = 60_000
const MAX_TRIES = 5

interface SmsCode {
  code: string
  sentAt: number
  triesLeft: number
}

const smsCodes = platformWide(perScope(() => new Map<string, SmsCode>()))

export const phone = withMessage('手机号格式不正确', mobile)
export const smsCode = withMessage('验证码错误或已过期', text(6))

export function sendSmsCode({ scope, read }: Call) {
  const { phone: to } = read({ phone })
  const sentAt = scope.now()
  const previous = smsCodes(scope).get(to)
  // Each code allows new tries, so requesting codes in quick succession would make guessing easy.
  if (previous && sentAt < previous.sentAt + MIN_RESEND_MS) refuse('验证码已发送，请一分钟后再重新获取')
  const code = String(randomInt(100_000, 1_000_000))
  smsCodes(scope).set(to, { code, sentAt, triesLeft: MAX_TRIES })
  scope.world.sendSms(`短信 → ${to}：【${paramOf(scope, 'sms.sign')}】验证码 ${code}，5 分钟内有效`)
  return { tip: '验证码已发送，请查收短信' }
}

/**
 * Accepts a code once. Five wrong tries make it invalid, because six digits are quickly guessed by a program.
 */
export function takeSmsCode(scope: Scope, to: string, code: string): void {
  const codes = smsCodes(scope)
  const sentCode = codes.get(to)
  const isValid = !!sentCode && scope.now() <= sentCode.sentAt + CODE_VALID_MS && sentCode.triesLeft > 0
  if (isValid) sentCode.triesLeft -= 1
  if (!isValid || sentCode.code !== code) refuse('验证码错误或已过期')
  codes.delete(to)
}
