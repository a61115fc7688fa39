import { randomInt } from 'node:crypto'
import { paramOf } from '../cloud/platformParams'
import type { Call } from '../core/call'
import { mobile, saying, text } from '../core/input'
import { refuse } from '../core/refusal'
import { platformWide, remembered, type Scope } from '../core/world'

const SMS_LIVES_MS = 5 * 60_000
const SMS_PAUSE_MS = 60_000
const SMS_TRIES = 5

interface SmsCode {
  code: string
  since: number
  triesLeft: number
}

const smsCodes = platformWide(remembered(() => new Map<string, SmsCode>()))

export const phone = saying('手机号格式不正确', mobile)
export const smsCode = saying('验证码错误或已过期', text(6))
export function sendSmsCode({ scope, read }: Call) {
  const { phone: to } = read({ phone })
  const since = scope.now()
  const before = smsCodes(scope).get(to)
  // Each code brings new tries, so there can't be one after the other.
  if (before && since < before.since + SMS_PAUSE_MS) refuse('验证码已发送，请一分钟后再重新获取')
  const code = String(randomInt(100_000, 1_000_000))
  smsCodes(scope).set(to, { code, since, triesLeft: SMS_TRIES })
  scope.world.tell(`短信 → ${to}：【${paramOf(scope, 'sms.sign')}】验证码 ${code}，5 分钟内有效`)
  return { tip: '验证码已发送，请查收短信' }
}

/** Uses a code up, as a few wrong tries do: six digits are soon guessed by a machine. */
export function takeSmsCode(scope: Scope, to: string, code: string): void {
  const codes = smsCodes(scope)
  const sent = codes.get(to)
  const isOpen = sent && scope.now() <= sent.since + SMS_LIVES_MS && sent.triesLeft-- > 0
  if (!isOpen || sent.code !== code) refuse('验证码错误或已过期')
  codes.delete(to)
}
