import { getCurrentScope, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { clockTime } from '@/core/lib/dates'
import type { LightColor, VerifyResult } from '@/core/records/checks'

/** Long enough for somebody who looks up for it. */
const SHORTEST_VIEW_MS = 1000

/** A result with nothing missing but the uses left, which not every ticket has. */
export type ShownResult = Required<Omit<VerifyResult, 'remain'>> & Pick<VerifyResult, 'remain'>

export function completed(reply: VerifyResult): ShownResult {
  const valid = reply.valid ?? false
  return {
    valid,
    resultDesc: reply.resultDesc || (valid ? '核验成功' : '核验失败'),
    msg: reply.msg ?? '',
    lightColor: reply.lightColor || (valid ? 'green' : 'red'),
    ticketTypeDesc: reply.ticketTypeDesc ?? '',
    qty: reply.qty ?? 0,
    remain: reply.remain,
    holderName: reply.holderName ?? '',
    bookDate: reply.bookDate ?? '',
    orderNo: reply.orderNo ?? '',
    voiceText: reply.voiceText ?? '',
  }
}

export interface RecentVerifyEntry extends Pick<
  ShownResult,
  'resultDesc' | 'orderNo' | 'ticketTypeDesc' | 'remain'
> {
  id: string
  tone: LightColor
  /** Local clock time. */
  time: string
}

const entryOf = ({ resultDesc, lightColor, orderNo, ticketTypeDesc, remain }: ShownResult) => ({
  id: `${Date.now()}_${Math.random()}`,
  resultDesc,
  tone: lightColor,
  orderNo,
  ticketTypeDesc,
  remain,
  time: clockTime(),
})

/**
 * What a terminal shows and announces of its checks, counted since the screen was entered. Each is shown at
 * once, but nobody's green light follows a refusal before that could be seen.
 */
export function useResults(announce: (result: ShownResult) => void, mostRecent = 40) {
  const shown = shallowRef<ShownResult>()
  /** How many have been shown. */
  const views = ref(0)
  /** The visitor still has to see what is shown. */
  const isNew = ref(false)
  const counts = reactive({ total: 0, pass: 0, reject: 0 })
  const recent = shallowRef<RecentVerifyEntry[]>([])
  /** A green light that comes too soon after a refusal. Only the newest: the visitors before have gone on. */
  let waiting: ShownResult | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  const scope = getCurrentScope()!
  let begun = 0
  let newest = 0

  function light(next?: ShownResult): void {
    clearTimeout(timer)
    waiting = undefined
    isNew.value = !!next
    if (!next) return
    shown.value = next
    views.value += 1
    announce(next)
    timer = setTimeout(() => light(waiting), SHORTEST_VIEW_MS)
  }

  /**
   * Call it when a check begins; what it gives takes the reply. One that comes after the next visitor's is
   * only counted and listed, and gives false: the light belongs to whoever stands there now.
   */
  function begin(): (reply: VerifyResult) => boolean {
    const turn = ++begun
    waiting = undefined // Nobody takes the green light of the visitor before for the own one.
    return (reply) => show(reply, turn)
  }

  function show(reply: VerifyResult, turn = ++begun): boolean {
    if (!scope.active) return true
    const result = completed(reply)
    counts.total += 1
    if (result.lightColor === 'green') counts.pass += 1
    if (result.lightColor === 'red') counts.reject += 1
    recent.value = [entryOf(result), ...recent.value].slice(0, mostRecent)
    if (turn < newest) return false
    newest = turn
    const hidesRefusal = isNew.value && result.lightColor === 'green' && shown.value?.lightColor !== 'green'
    if (hidesRefusal) waiting = result
    else light(result)
    return true
  }

  onScopeDispose(() => {
    clearTimeout(timer)
    window.speechSynthesis?.cancel()
  })

  return { shown, views, isNew, counts, recent, begin, show }
}
