/*
 * Turns one press of a button into a voice file with its length. `hold` marks the press before
 * asking for the recorder, fills it in once recording has begun and starts a timer; `letGo` takes
 * the press away, stops the timer and either discards the recording or hands it to `whenSpoken`.
 * `press` is the shared state that decides who may act: whoever clears it ends the press, so a
 * late answer or a second release finds nothing to do. The composable must be called inside an
 * active effect scope, whose disposal throws away a running recording.
 */
import { computed, getCurrentScope, onScopeDispose, ref, shallowRef } from 'vue'
import { useInterval } from '@/core/use/interval'
import { toast } from '@/visitor/ui'
import type { Recording } from './recorder'

const LONGEST_S = 60
const TICK_MS = 250

interface Press {
  recording?: Recording
  since?: number
}

/** What was said, before it is sent. */
export interface Spoken {
  file: File
  seconds: number
}

/** Records as long as a button is held, for a minute at most. */
export function useVoice(whenSpoken: (spoken: Spoken) => void) {
  // Must stay shallow: `hold` compares object identity, and a deep ref would return a proxy that
  // never equals `own`.
  const press = shallowRef<Press>()
  const seconds = ref(0)
  /** Whether what is being said will be thrown away. */
  const discards = ref(false)
  // Kept from setup, because after an `await` there is no current scope to ask.
  const scope = getCurrentScope()!
  const { start: startTicking, stop: stopTicking } = useInterval(tick, TICK_MS, { stopped: true })

  const secondsSince = ({ since = performance.now() }: Press) =>
    Math.min(LONGEST_S, Math.floor((performance.now() - since) / 1000))

  function tick() {
    if (!press.value) return
    seconds.value = secondsSince(press.value)
    // Reaching the limit acts like a release, so `discards` still decides whether the recording is
    // sent.
    if (seconds.value >= LONGEST_S) void letGo()
  }

  async function hold(): Promise<void> {
    if (press.value) return
    const own: Press = (press.value = {})
    discards.value = false
    const recording = await record()
    if (press.value !== own) {
      // Let go while the browser was still asking for the microphone: nothing was said yet.
      recording?.discard()
      if (recording && scope.active) toast('请按住话筒说话')
      return
    }
    press.value = recording && { recording, since: performance.now() }
    seconds.value = 0
    if (recording) startTicking()
  }

  async function record(): Promise<Recording | undefined> {
    const recorder = await import('./recorder').catch(() => undefined)
    try {
      if (!recorder) throw new Error('录音功能没有加载成功，请重试')
      return await recorder.startRecording(whenBroken)
    } catch (error) {
      if (scope.active) toast((error as Error).message, 'warning')
      return undefined
    }
  }

  function whenBroken() {
    void letGo(false)
    toast('录音失败，请重试', 'error')
  }

  async function letGo(sends = !discards.value): Promise<void> {
    const held = press.value
    // Cleared before any `await`, so a release right after the time limit can't send the same
    // recording twice.
    press.value = undefined
    stopTicking()
    if (!held?.recording) return
    const length = secondsSince(held)
    if (!sends) return held.recording.discard()
    if (length < 1) {
      held.recording.discard()
      return toast('说话时间太短啦')
    }
    whenSpoken({ file: await held.recording.finish(), seconds: length })
  }

  onScopeDispose(() => {
    void letGo(false)
  })

  return { isRecording: computed(() => !!press.value?.recording), seconds, discards, hold, letGo }
}
