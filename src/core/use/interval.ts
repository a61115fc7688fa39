import { getCurrentScope, onScopeDispose, readonly, ref } from 'vue'

export interface IntervalOptions {
  /** Runs the task at the start too, not only after the first interval. */
  immediate?: boolean
  /** Rests while the page is hidden, and makes up for it once when the page shows again. */
  whileVisible?: boolean
  /** Waits for `start()`. */
  stopped?: boolean
}

/**
 * Runs a task again and again until the screen is left. A run that takes longer than the interval is
 * not overtaken by the next one.
 */
export function useInterval(
  task: () => unknown,
  ms: number,
  { immediate = false, whileVisible = false, stopped = false }: IntervalOptions = {},
) {
  let timer: ReturnType<typeof setInterval> | undefined
  let running = false
  let missed = false
  const scope = getCurrentScope()!

  async function run() {
    missed = whileVisible && document.hidden
    if (missed || running) return
    running = true
    try {
      await task()
    } finally {
      running = false
    }
  }

  function stop() {
    clearInterval(timer)
    timer = undefined
    missed = false
  }

  /** Begins anew; does nothing once the screen was left, so it may follow a late reply. */
  function start() {
    stop()
    if (!scope.active) return
    timer = setInterval(run, ms)
    if (immediate) void run()
  }

  const catchUp = () => {
    if (missed) void run()
  }

  if (whileVisible) document.addEventListener('visibilitychange', catchUp)
  onScopeDispose(() => {
    stop()
    document.removeEventListener('visibilitychange', catchUp)
  })
  if (!stopped) start()

  return { start, stop }
}

/** Counts down to 0 once started, as behind "获取验证码"; a new start begins at the full time again. */
export function useCountdown(seconds: number, whenOver?: () => void) {
  const secondsLeft = ref(0)
  let end = 0

  // Read from the clock: browsers slow the timers of hidden pages down.
  const { start: startTicking, stop: stopTicking } = useInterval(
    () => {
      secondsLeft.value = Math.max(0, Math.round((end - performance.now()) / 1000))
      if (secondsLeft.value > 0) return
      stopTicking()
      whenOver?.()
    },
    1000,
    { stopped: true },
  )

  function start() {
    end = performance.now() + seconds * 1000
    secondsLeft.value = seconds
    startTicking()
  }

  function stop() {
    secondsLeft.value = 0
    stopTicking()
  }

  return { secondsLeft: readonly(secondsLeft), start, stop }
}
