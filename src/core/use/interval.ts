import { getCurrentScope, onScopeDispose, readonly, ref } from 'vue'

export interface IntervalOptions {
  /** Runs the task at the start as well, not only after the first interval. */
  immediate?: boolean
  /** Pauses while the page is hidden. If a run was missed, the task runs once when the page is visible again. */
  whileVisible?: boolean
  /** Doesn't run before `start()` is called. */
  stopped?: boolean
}

/** Runs a task every `ms` milliseconds until the screen is left. A run is skipped while the one before still runs. */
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

  /** Starts the interval again. Does nothing after the screen was left, so a late response may call it. */
  function start() {
    stop()
    if (!scope.active) return
    timer = setInterval(run, ms)
    if (immediate) void run()
  }

  const runMissed = () => {
    if (missed) void run()
  }

  if (whileVisible) document.addEventListener('visibilitychange', runMissed)
  onScopeDispose(() => {
    stop()
    document.removeEventListener('visibilitychange', runMissed)
  })
  if (!stopped) start()

  return { start, stop }
}

/** Counts down to 0 after `start()`, such as the seconds until "获取验证码" can be clicked again. */
export function useCountdown(seconds: number, whenOver?: () => void) {
  const secondsLeft = ref(0)
  let end = 0

  // Calculated from the clock, because browsers slow down the timers of hidden pages.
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
