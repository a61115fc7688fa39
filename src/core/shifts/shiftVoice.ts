import { getCurrentScope, h, onScopeDispose, shallowRef } from 'vue'
import { scheduleApi } from '@/core/api/rota'
import { speak, warmVoices } from '@/core/lib/speech'
import { storageGet, storageSet } from '@/core/lib/storage'
import { SHIFT_PHASES, type ScheduleToday, type ShiftPhase } from '@/core/records/rota'

const REMINDED_KEY_PREFIX = 'tp_shift_reminded_'
const CHECK_PERIOD_MS = 300_000

const PHASE_STYLES: Record<ShiftPhase, 'info' | 'success' | 'warning'> = {
  PREPARE: 'info',
  ONDUTY: 'success',
  ENDING: 'warning',
  GRACE: 'info',
  OFF: 'warning',
}

const OUTSIDE_HOURS_TEXT =
  '当前不在可登录窗口（上下班时间前后 2 小时内），本次登录已记录为异常登录，请与班长确认。'

/**
 * Returns a corner where a notice covers nothing important. In most consoles the button "开班" is on the right; at the
 * gate, the input for ticket numbers is on the left.
 */
const freeCorner = () => (location.pathname === '/gate' ? 'bottom-right' : 'bottom-left')

/** Loaded on first use, because the login page must stay small. */
const loadNotification = () => import('@/core/ui/notification')

/** Announces today's shift after signing in, by voice and by a notice. Failures are ignored. */
export async function announceToday(): Promise<ScheduleToday | undefined> {
  warmVoices()
  const today = await scheduleApi.myToday().catch(() => null)
  if (!today) return undefined
  if (today.playVoice) speak(today.message)
  if (today.hasSchedule && today.message) await showToday(today, today.message).catch(() => {})
  return today
}

async function showToday(today: ScheduleToday, text: string): Promise<void> {
  if (today.allowLogin === undefined || today.allowLogin === null) return
  if (today.allowLogin) {
    const { notification } = await loadNotification()
    const phase = today.phase || 'OFF'
    notification({
      title: `今日班次 · ${today.shiftName ?? ''}（${SHIFT_PHASES[phase] ?? ''}）`,
      message: `${today.workStartTime || '—'} 至 ${today.workEndTime || '—'} · ${text}`,
      type: PHASE_STYLES[phase] ?? 'info',
      duration: 6000,
      position: freeCorner(),
    })
  } else {
    const { showNotice } = await import('@/core/ui/actions')
    const paragraphs = h('p', { style: 'white-space: pre-line' }, `${text}\n\n${OUTSIDE_HOURS_TEXT}`)
    void showNotice([paragraphs], { title: '排班时段提醒', confirmButtonText: '我知道了' })
  }
}

/** Reminds the user once a day, by voice and by a notice, that the shift is about to end. */
export function useShiftVoice(periodMs = CHECK_PERIOD_MS) {
  const info = shallowRef<ScheduleToday>()
  let timer: ReturnType<typeof setInterval> | undefined
  const scope = getCurrentScope()!

  async function check(): Promise<void> {
    try {
      const today = await scheduleApi.myToday()
      if (!today || !scope.active) return
      info.value = today
      const { phase } = today
      const isEnding = phase === 'ENDING' || phase === 'GRACE'
      if (isEnding && today.hasSchedule && today.playVoice) await remind(today, phase)
    } catch {
      // The next check tries again.
    }
  }

  async function remind({ date, message }: ScheduleToday, phase: 'ENDING' | 'GRACE'): Promise<void> {
    const { notification } = await loadNotification()
    if (!scope.active || storageGet(REMINDED_KEY_PREFIX + date) === '1') return
    // If it can't be stored, the user would be reminded at every check.
    const isStored = storageSet(REMINDED_KEY_PREFIX + date, '1')
    if (!isStored) return
    speak(message)
    notification({
      title: phase === 'ENDING' ? '下班提醒' : '下班收尾提醒',
      message,
      type: PHASE_STYLES[phase],
      duration: 8000,
      position: freeCorner(),
    })
  }

  function start(): void {
    if (timer !== undefined) return
    warmVoices()
    void check()
    timer = setInterval(check, periodMs)
  }

  function stop(): void {
    clearInterval(timer)
    timer = undefined
  }

  onScopeDispose(stop)

  return { info, start, stop, check }
}
