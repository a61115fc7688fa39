import { ref, shallowRef } from 'vue'
import { messageOf } from '@/core/http'
import { plainCertNo } from '@/core/lib/typed'
import type { LightColor } from '@/core/records/checks'
import { useVerify } from '../shared/verify'
import { checkOffline, type CheckMethod } from './offlineWork'
import type { Station } from './station'

interface Result {
  light?: LightColor
  title: string
  msg: string
}

const FIELDS = { qrcode: 'qrcode', idcard: 'idNo', phone: 'phone' } as const

/** Without a network the answer is there at once: somebody stands in front of the gate. */
function decideHere(method: CheckMethod, text: string, station: Station): Result {
  try {
    const ticket = checkOffline(method, text, station.deviceId)
    return ticket
      ? {
          light: 'green',
          title: '离线放行（本地票库命中）',
          msg: `${ticket.ticketTypeName} 剩余 ${ticket.left} 次`,
        }
      : {
          light: 'yellow',
          title: '未命中本地票库 · 待裁决',
          msg: '已记录，联网后上报后台裁决（不自动放行）',
        }
  } catch {
    return { light: 'red', title: '核验失败', msg: '本机存储写入失败，核验没有记录' }
  }
}

export function useChecks(station: Station) {
  const verify = useVerify()
  const shown = shallowRef<Result>({ title: '等待核验', msg: '' })
  /** Each result is a new one, also when it reads like the last. */
  const views = ref(0)
  /** Calls on their way: the next visitor doesn't wait for the reply to the one before. */
  const checking = ref(0)

  /** What became of a visitor whose reply came after the next one's. It has no light: that belongs to the next one. */
  const late = ref('')
  let asked = 0
  let answered = 0

  function show(result: Result, turn: number): void {
    if (turn < answered) {
      late.value = `较早的核验：${result.title} ${result.msg}`
      return
    }
    answered = turn
    shown.value = result
    views.value += 1
  }

  async function askService(method: CheckMethod, text: string): Promise<Result> {
    try {
      const { valid, resultDesc, msg, voiceText } = await verify({ method, [FIELDS[method]]: text })
      return {
        light: valid ? 'green' : 'red',
        title: resultDesc || (valid ? '放行' : '不放行'),
        msg: msg || voiceText || '',
      }
    } catch (error) {
      return { light: 'red', title: '核验失败', msg: messageOf(error, '') }
    }
  }

  async function check(method: CheckMethod, typed: string): Promise<void> {
    const turn = ++asked
    late.value = ''
    const text = method === 'qrcode' ? typed.trim() : plainCertNo(typed)
    if (!navigator.onLine) {
      show(decideHere(method, text, station), turn)
      station.refresh()
      return
    }
    checking.value += 1
    const result = await askService(method, text)
    checking.value -= 1
    show(result, turn)
  }

  return { shown, late, views, checking, check }
}
