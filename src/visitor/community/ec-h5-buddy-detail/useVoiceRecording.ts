/*
 * Records a voice clip while a button is held and passes it to `onRecorded` with its length in
 * whole seconds. `hold` stores an empty press, waits for the recorder and then replaces it with
 * one that has a recording and a start time. `release`, `cancel`, a failure and the disposal of
 * the scope all go through `endPress`, which clears the press and stops the timer. Whichever comes
 * first gets the recording; later ones get undefined.
 */
import { computed, getCurrentScope, onScopeDispose, ref, shallowRef } from 'vue'
import { useInterval } from '@/core/use/interval'
import { toast } from '@/visitor/ui'
import type { Recording } from './recorder'

const MAX_SECONDS = 60
const TICK_MS = 250

/** One press of the button. Both fields are missing until the browser has allowed the microphone. */
interface ButtonPress {
  recording?: Recording
  startTime?: number
}

/** A finished recording. */
export interface VoiceClip {
  file: File
  seconds: number
}

/** Records while a button is held, for a minute at most. */
export function useVoiceRecording(onRecorded: (clip: VoiceClip) => void) {
  const press = shallowRef<ButtonPress>()
  const seconds = ref(0)
  /** The recording will be discarded when the button is released. */
  const willDiscard = ref(false)
  const scope = getCurrentScope()!
  const { start: startTicking, stop: stopTicking } = useInterval(tick, TICK_MS, { stopped: true })

  // Rounds down and caps: 0.9 s gives 0, which `release` rejects as too short, and 60.2 s gives
  // 60. Without a start time the result is 0.
  const secondsOf = ({ startTime = performance.now() }: ButtonPress) =>
    Math.min(MAX_SECONDS, Math.floor((performance.now() - startTime) / 1000))

  function tick() {
    if (!press.value) return
    seconds.value = secondsOf(press.value)
    if (seconds.value >= MAX_SECONDS) void release()
  }

  async function hold(): Promise<void> {
    if (press.value) return
    // An empty object that identifies this press. If the button is released and pressed again
    // during the wait, `press` holds another object and the older recording is discarded.
    const current: ButtonPress = {}
    press.value = current
    willDiscard.value = false
    const recording = await startRecording()
    if (press.value !== current) {
      // The button was released while the browser was still asking for the microphone.
      recording?.discard()
      if (recording && scope.active) toast('请按住话筒说话')
      return
    }
    // A new object is needed, since a shallow ref doesn't notice changed fields. If recording
    // didn't start, this becomes undefined and the next press can begin.
    press.value = recording && { recording, startTime: performance.now() }
    seconds.value = 0
    if (recording) startTicking()
  }

  async function startRecording(): Promise<Recording | undefined> {
    // A failed import becomes undefined, so the user sees the message below and not the loader's
    // own error.
    const recorder = await import('./recorder').catch(() => undefined)
    try {
      if (!recorder) throw new Error('录音功能没有加载成功，请重试')
      return await recorder.startRecording(onFailure)
    } catch (error) {
      if (scope.active) toast((error as Error).message, 'warning')
      return undefined
    }
  }

  function onFailure() {
    cancel()
    toast('录音失败，请重试', 'error')
  }

  function endPress(): ButtonPress | undefined {
    const ended = press.value
    press.value = undefined
    stopTicking()
    return ended
  }

  function cancel(): void {
    endPress()?.recording?.discard()
  }

  async function release(): Promise<void> {
    if (willDiscard.value) return cancel()
    const ended = endPress()
    if (!ended?.recording) return
    // Measured before `finish()`, so the time spent on finishing the file isn't counted.
    const length = secondsOf(ended)
    if (length < 1) {
      ended.recording.discard()
      toast('说话时间太短啦')
      return
    }
    onRecorded({ file: await ended.recording.finish(), seconds: length })
  }

  onScopeDispose(cancel)

  return {
    isRecording: computed(() => !!press.value?.recording),
    seconds,
    willDiscard,
    hold,
    release,
    cancel,
  }
}
