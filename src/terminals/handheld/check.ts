import { ref } from 'vue'
import { messageOf } from '@/core/http'
import { serviceNow } from '@/core/http/serviceClock'
import { plainCertNo } from '@/core/lib/typed'
import type { VerifyResult } from '@/core/records/checks'
import { useResults } from '../shared/checkResults'
import { useVerify } from '../shared/verify'
import { matchOffline } from './handheldDb'
import { checkOffline, noteEntry, type CheckMethod } from './offlineWork'
import type { Station } from './station'

const FIELDS = { qrcode: 'qrcode', idcard: 'idNo', phone: 'phone' } as const

/** A code that is read twice in a row is one visitor, here as at the service. */
const READ_TWICE_MS = 3000

/** Without a network the answer is there at once: somebody stands in front of the gate. */
function decideHere(method: CheckMethod, text: string, station: Station): VerifyResult {
  try {
    const entry = checkOffline(method, text, station)
    return entry
      ? {
          valid: true,
          resultDesc: `离线放行${entry.qty > 1 ? ` ${entry.qty} 人` : ''}（本地票库命中）`,
          msg: `${entry.ticketTypeName} 剩余 ${entry.left} 次`,
        }
      : {
          lightColor: 'yellow',
          resultDesc: '未命中本地票库 · 待裁决',
          msg: '已记录，联网后上报后台裁决（不自动放行）',
        }
  } catch {
    return { resultDesc: '核验失败', msg: '本机存储写入失败，核验没有记录' }
  }
}

export function useChecks(station: Station) {
  const verify = useVerify()
  const { shown, views, begin } = useResults(() => {})
  /** What became of a visitor whose reply came after the next one's. */
  const late = ref('')

  /** The answers of the last seconds without a network, the newest first. */
  let given: Array<{ code: string; time: number; result: VerifyResult }> = []

  function decideOnce(method: CheckMethod, text: string): VerifyResult {
    const own = { code: `${method} ${text}`, time: serviceNow() }
    given = given.filter(({ time }) => own.time - time < READ_TWICE_MS)
    const before = given.find(({ code }) => code === own.code)
    // A ticket for two lets two in; an ID card is one person, who may have a second ticket for the evening.
    const isForMore = () => method === 'qrcode' && matchOffline({ ticketNo: text }).hit
    if (before && !isForMore()) return before.result
    const result = decideHere(method, text, station)
    given = [{ ...own, result }, ...given]
    return result
  }

  async function askService(method: CheckMethod, text: string): Promise<VerifyResult> {
    try {
      const reply = await verify({ method, [FIELDS[method]]: text })
      const { valid, resultDesc, msg, voiceText } = reply
      if (valid) noteEntry(method, text, station, reply)
      return { valid, resultDesc: resultDesc || (valid ? '放行' : '不放行'), msg: msg || voiceText }
    } catch (error) {
      return { resultDesc: '核验失败', msg: messageOf(error, '') }
    }
  }

  async function check(method: CheckMethod, typed: string): Promise<void> {
    const show = begin()
    late.value = ''
    const text = method === 'qrcode' ? typed.trim() : plainCertNo(typed)
    if (!navigator.onLine) {
      show(decideOnce(method, text))
      station.refresh()
      return
    }
    // The next visitor doesn't wait for the reply to the one before.
    station.checking += 1
    const result = await askService(method, text)
    station.checking -= 1
    if (!show(result)) late.value = `较早的核验：${result.resultDesc} ${result.msg ?? ''}`
  }

  return { shown, late, views, check }
}
