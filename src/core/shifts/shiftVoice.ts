import { getCurrentScope, h, onScopeDispose, shallowRef } from 'vue'
import { scheduleApi } from '@/core/api/rota'
import { speak, warmVoices } from '@/core/lib/speech'
import { storageGet, storageSet } from '@/core/lib/storage'
import { SHIFT_PHASES, type ScheduleToday, type ShiftPhase } from '@/core/records/rota'

const REMINDED_KEY = 'tp_shift_reminded_'
const CHECK_PERIOD_MS = 300_000

const PHASE_STYLES: Record<ShiftPhase, 'info' | 'success' | 'warning'> = {
  PREPARE: 'info',
  ONDUTY: 'success',
  ENDING: 'warning',
  GRACE: 'info',
  OFF: 'warning',
}

const OUTSIDE_WINDOW =
  '当前不在可登录窗口（上下班时间前后 2 小时内），本次登录已记录为异常登录，请与班长确认。'

/**
 * Nothing that is pressed first stands there: at the right a notice would cover 开班, and stay while the mouse
 * waits for it; at the gate the left corner has the box for numbers.
 */
const freeCorner = () => (location.pathname === '/gate' ? 'bottom-right' : 'bottom-left')

/** The login page must not carry the control kit's notices before there is one to show. */
const notices = () => import('@/core/ui/notification')

/** Tells who just signed in about today's shift, by voice and by a notice. Fails silently. */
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
    const { notification } = await notices()
    const phase = today.phase || 'OFF'
    notification({
      title: `今日班次 · ${today.shiftName ?? ''}（${SHIFT_PHASES[phase] ?? ''}）`,
      message: `${today.workStartTime || '—'} 至 ${today.workEndTime || '—'} · ${text}`,
      type: PHASE_STYLES[phase] ?? 'info',
      duration: 6000,
      position: freeCorner(),
    })
  } else {
    const { inform } = await import('@/core/ui/actions')
    const paragraphs = h('p', { style: 'white-space: pre-line' }, `${text}\n\n${OUTSIDE_WINDOW}`)
    void inform([paragraphs], { title: '排班时段提醒', confirmButtonText: '我知道了' })
  }
}

/** Reminds the staff member on this screen, once a day, that the shift is about to end. */
export function useShiftVoice(periodMs = CHECK_PERIOD_MS) {
  const info = shallowRef<ScheduleToday>()
  let timer: ReturnType<typeof setInterval> | undefined
  const scope = getCurrentScope()!

  async function check(): Promise<void> {
    try {
      const today = await scheduleApi.myToday()
      if (!today || !scope.active) return
      info.value = today
      if (today.hasSchedule && today.playVoice && (today.phase === 'ENDING' || today.phase === 'GRACE'))
        await remind(today, today.phase)
    } catch {
      // The next check tries again.
    }
  }

  async function remind({ date, message }: ScheduleToday, phase: 'ENDING' | 'GRACE'): Promise<void> {
    const { notification } = await notices()
    if (!scope.active || storageGet(REMINDED_KEY + date) === '1' || !storageSet(REMINDED_KEY + date, '1'))
      return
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

  onScopeDispose(() => {
    stop()
  })

  return { info, start, stop, check }
}
