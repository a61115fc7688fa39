import { ref } from 'vue'
import { messageOf } from '@/core/http'
import { serviceNow } from '@/core/http/serviceClock'
import { plainCertNo } from '@/core/lib/typed'
import type { VerifyResult } from '@/core/records/checks'
import { useCheckResults } from '../shared/checkResults'
import { useVerify } from '../shared/verify'
import { matchOffline } from './handheldDb'
import { checkOffline, recordOnlineEntry, type CheckMethod } from './offlineWork'
import type { Station } from './station'

const FIELDS = { qrcode: 'qrcode', idcard: 'idNo', phone: 'phone' } as const

/** The same code within this time counts as one visitor. The service has the same rule. */
const SAME_VISITOR_MS = 3000

/** Checks a ticket in the stored list, and returns the texts to show. */
function checkStoredTickets(method: CheckMethod, text: string, station: Station): VerifyResult {
  try {
    const entry = checkOffline(method, text, station)
    if (!entry) {
      return {
        lightColor: 'yellow',
        resultDesc: '未命中本地票库 · 待裁决',
        msg: '已记录，联网后上报后台裁决（不自动放行）',
      }
    }
    const people = entry.qty > 1 ? ` ${entry.qty} 人` : ''
    return {
      valid: true,
      resultDesc: `离线放行${people}（本地票库命中）`,
      msg: `${entry.ticketTypeName} 剩余 ${entry.left} 次`,
    }
  } catch {
    return { resultDesc: '核验失败', msg: '本机存储写入失败，核验没有记录' }
  }
}

/** Checks tickets online or, without a network, in the stored list. */
export function useChecks(station: Station) {
  const verify = useVerify()
  const { shownResult, shownCount, startCheck } = useCheckResults(() => {})
  /** Text about a result that arrived after the next visitor's. */
  const lateResult = ref('')

  /** The offline results of the last three seconds, newest first. */
  let recentResults: Array<{ code: string; time: number; result: VerifyResult }> = []

  function checkWithoutNetwork(method: CheckMethod, text: string): VerifyResult {
    const current = { code: `${method} ${text}`, time: serviceNow() }
    recentResults = recentResults.filter(({ time }) => current.time - time < SAME_VISITOR_MS)
    const previous = recentResults.find(({ code }) => code === current.code)
    // A ticket code with uses left can let in the next person. An ID card belongs to one person, and a second
    // reading must not use up another ticket of theirs.
    const hasUsesLeft = () => method === 'qrcode' && matchOffline({ ticketNo: text }).hit
    if (previous && !hasUsesLeft()) return previous.result
    const result = checkStoredTickets(method, text, station)
    recentResults = [{ ...current, result }, ...recentResults]
    return result
  }

  async function checkOnline(method: CheckMethod, text: string): Promise<VerifyResult> {
    try {
      const reply = await verify({ method, [FIELDS[method]]: text })
      const { valid, resultDesc, msg, voiceText } = reply
      if (valid) recordOnlineEntry(method, text, station, reply)
      return { valid, resultDesc: resultDesc || (valid ? '放行' : '不放行'), msg: msg || voiceText }
    } catch (error) {
      return { resultDesc: '核验失败', msg: messageOf(error, '') }
    }
  }

  async function check(method: CheckMethod, typed: string): Promise<void> {
    const show = startCheck()
    lateResult.value = ''
    const text = method === 'qrcode' ? typed.trim() : plainCertNo(typed)
    if (!navigator.onLine) {
      show(checkWithoutNetwork(method, text))
      station.refresh()
      return
    }
    // The fields stay enabled, so that the next visitor can be checked before this response arrives.
    station.runningChecks += 1
    const result = await checkOnline(method, text)
    station.runningChecks -= 1
    if (!show(result)) lateResult.value = `较早的核验：${result.resultDesc} ${result.msg ?? ''}`
  }

  return { shownResult, lateResult, shownCount, check }
}
