import { checkApi } from '@/core/api/checks'
import { isRefusal } from '@/core/http'
import { clockTime } from '@/core/lib/dates'
import { plainCertNo } from '@/core/lib/typed'
import { classifyCode } from '@/core/orders/classifyCode'
import type { VerifyRequest, VerifyResult } from '@/core/records/checks'

/**
 * Builds the request for a scanned code. An ID number is checked as an ID card only if it was scanned outside the
 * code field (`elsewhere`); inside that field, the same digits may be another kind of code.
 */
export const requestFor = (code: string, elsewhere: boolean): VerifyRequest =>
  elsewhere && classifyCode(code)?.field === 'idNo'
    ? { method: 'idcard', idNo: plainCertNo(code) }
    : { method: 'qrcode', qrcode: code }

/** The checked code, whichever field of the request has it: the same code means the same visitor. */
const codeOf = ({ qrcode, cardNo, ticketNo, phone, idNo }: VerifyRequest) =>
  [qrcode, cardNo, ticketNo, phone, idNo].filter(Boolean).join(' ')

/**
 * Checks tickets, and remembers checks without a response. The service may have counted such a check although the
 * gate stayed closed. When it then reports the ticket as used, the result says that the visitor may not have
 * entered yet.
 */
export function useVerify() {
  let unanswered: Array<{ code: string; time: string }> = []

  return async function verify(request: VerifyRequest): Promise<VerifyResult> {
    const current = { code: codeOf(request), time: clockTime() }
    unanswered.push(current)
    try {
      const reply = await checkApi.verify(request)
      // After a successful entry, earlier lost checks of the same code no longer matter.
      unanswered = unanswered.filter((one) => one !== current && !(reply.valid && one.code === current.code))
      const lostChecks = unanswered.filter(({ code }) => code === current.code)
      return reply.lightColor === 'yellow' && lostChecks.length ? withHint(reply, lostChecks) : reply
    } catch (error) {
      if (isRefusal(error)) unanswered = unanswered.filter((one) => one !== current)
      throw error
    }
  }
}

/** Adds the times of the lost checks, so that staff can compare them with the time of the recorded entry. */
function withHint(reply: VerifyResult, lostChecks: Array<{ time: string }>): VerifyResult {
  const times = lostChecks.map(({ time }) => time).join('、')
  const hint = `本机 ${times} 的核验没有收到答复，可能就是那一次，请人工确认后放行`
  return {
    ...reply,
    msg: [reply.msg, hint].filter(Boolean).join('；'),
    voiceText: '上次核验没有收到答复，请人工确认',
  }
}
