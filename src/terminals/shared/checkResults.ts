import { getCurrentScope, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { clockTime } from '@/core/lib/dates'
import type { LightColor, VerifyResult } from '@/core/records/checks'

/** A refusal stays visible at least this long, so that the visitor notices it. */
const MIN_SHOWN_MS = 1000

/** A result with a value for every field, except the uses left, which not every ticket has. */
export type ShownResult = Required<Omit<VerifyResult, 'remain'>> & Pick<VerifyResult, 'remain'>

export function resultWithDefaults(reply: VerifyResult): ShownResult {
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
  /** Local time of day, such as "09:30:15". */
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
 * The results that a terminal shows and announces, with counts since the screen was opened. Results appear at once,
 * except a green one directly after a refusal: it waits until the refusal was visible for a second.
 */
export function useCheckResults(announce: (result: ShownResult) => void, maxRecent = 40) {
  const shownResult = shallowRef<ShownResult>()
  /** Number of results shown so far. */
  const shownCount = ref(0)
  /** True for one second after a result appears. */
  const isNew = ref(false)
  const counts = reactive({ total: 0, pass: 0, reject: 0 })
  const recentEntries = shallowRef<RecentVerifyEntry[]>([])
  /** A green result that has to wait until a refusal was visible for a second. Only the newest one is kept. */
  let waiting: ShownResult | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  const scope = getCurrentScope()!
  // Checks are numbered, so that a late response doesn't replace a newer visitor's result.
  let lastCheck = 0
  let lastShownCheck = 0

  /** Shows and announces the next result, if there is one. */
  function showNow(next?: ShownResult): void {
    clearTimeout(timer)
    waiting = undefined
    isNew.value = !!next
    if (!next) return
    shownResult.value = next
    shownCount.value += 1
    announce(next)
    timer = setTimeout(() => showNow(waiting), MIN_SHOWN_MS)
  }

  /**
   * Call this when a check starts, and the returned function with the response. If a later check was shown already,
   * the result is only counted and listed, and the function returns false.
   */
  function startCheck(): (reply: VerifyResult) => boolean {
    const check = ++lastCheck
    waiting = undefined // Otherwise the new visitor could take the previous visitor's green light for their own.
    return (reply) => addResult(reply, check)
  }

  /** Counts and lists a result, and shows it unless a later check was shown already. */
  function addResult(reply: VerifyResult, check = ++lastCheck): boolean {
    if (!scope.active) return true
    const result = resultWithDefaults(reply)
    counts.total += 1
    if (result.lightColor === 'green') counts.pass += 1
    if (result.lightColor === 'red') counts.reject += 1
    recentEntries.value = [entryOf(result), ...recentEntries.value].slice(0, maxRecent)
    if (check < lastShownCheck) return false
    lastShownCheck = check
    const hidesRefusal =
      isNew.value && result.lightColor === 'green' && shownResult.value?.lightColor !== 'green'
    if (hidesRefusal) waiting = result
    else showNow(result)
    return true
  }

  onScopeDispose(() => {
    clearTimeout(timer)
    window.speechSynthesis?.cancel()
  })

  return { shownResult, shownCount, isNew, counts, recentEntries, startCheck, addResult }
}
