import { checkApi } from '@/core/api/checks'
import { isRefusal } from '@/core/http'
import { clockTime } from '@/core/lib/dates'
import { plainCertNo } from '@/core/lib/typed'
import { classifyCode } from '@/core/orders/classifyCode'
import type { VerifyRequest, VerifyResult } from '@/core/records/checks'

/** An ID card that is read beside the box for codes is checked as one; what it writes there may be anything. */
export const requestFor = (code: string, elsewhere: boolean): VerifyRequest =>
  elsewhere && classifyCode(code)?.field === 'idNo'
    ? { method: 'idcard', idNo: plainCertNo(code) }
    : { method: 'qrcode', qrcode: code }

/** The same text names the same visitor, in whichever box it was given. */
const codeOf = ({ qrcode, cardNo, ticketNo, phone, idNo }: VerifyRequest) =>
  [qrcode, cardNo, ticketNo, phone, idNo].filter(Boolean).join(' ')

/**
 * Checks tickets, and remembers the checks that got no answer. Such a one may have been counted although the
 * gate stayed shut: whoever is told next time that the ticket was used may never have been inside.
 */
export function useVerify() {
  let unanswered: Array<{ code: string; time: string }> = []

  return async function verify(request: VerifyRequest): Promise<VerifyResult> {
    const own = { code: codeOf(request), time: clockTime() }
    unanswered.push(own)
    try {
      const reply = await checkApi.verify(request)
      // Once they are in, what went before no longer matters.
      unanswered = unanswered.filter((one) => one !== own && !(reply.valid && one.code === own.code))
      const before = unanswered.filter(({ code }) => code === own.code)
      return reply.lightColor === 'yellow' && before.length ? explained(reply, before) : reply
    } catch (error) {
      if (isRefusal(error)) unanswered = unanswered.filter((one) => one !== own)
      throw error
    }
  }
}

/** With the times, the staff can tell their own lost check from an entry at another hour. */
function explained(reply: VerifyResult, before: Array<{ time: string }>): VerifyResult {
  const times = before.map(({ time }) => time).join('、')
  const hint = `本机 ${times} 的核验没有收到答复，可能就是那一次，请人工确认后放行`
  return {
    ...reply,
    msg: [reply.msg, hint].filter(Boolean).join('；'),
    voiceText: '上次核验没有收到答复，请人工确认',
  }
}
