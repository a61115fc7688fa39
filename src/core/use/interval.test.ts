/*
 * Steps through intervals and countdowns with a faked clock, so that whole seconds pass at once,
 * and counts how often the task or the end callback ran. The composables run inside a mounted
 * component, because they need a scope that ends when the screen is left.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { mountComposable } from '#testing/mountComposable'
import { useCountdown, useInterval } from './interval'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

function hidePage(hidden: boolean) {
  // The value changes before the event, because the listener runs at once and reads
  // `document.hidden`.
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden)
  document.dispatchEvent(new Event('visibilitychange'))
}

describe('an interval', () => {
  it('does not run the task again before a slow run has ended', async () => {
    let reply = () => {}
    const task = vi.fn(() => new Promise<void>((resolve) => (reply = resolve)))
    mountComposable(() => useInterval(task, 1000, { immediate: true }))
    await vi.advanceTimersByTimeAsync(3500)
    expect(task).toHaveBeenCalledTimes(1)
    reply()
    // The ticks at 1000, 2000 and 3000 ms were skipped. The one at 4000 ms falls into this step.
    await vi.advanceTimersByTimeAsync(1000)
    expect(task).toHaveBeenCalledTimes(2)
  })

  it('ends when the screen is left, and can’t be started after that', async () => {
    const task = vi.fn()
    const { used: polling, leave } = mountComposable(() => useInterval(task, 1000, { immediate: true }))
    leave()
    polling.start()
    await vi.advanceTimersByTimeAsync(5000)
    expect(task).toHaveBeenCalledTimes(1)
  })

  it('pauses while the page is hidden, and runs once when it is visible again', async () => {
    const task = vi.fn()
    mountComposable(() => useInterval(task, 1000, { whileVisible: true }))
    hidePage(true)
    await vi.advanceTimersByTimeAsync(5000)
    expect(task).not.toHaveBeenCalled()
    hidePage(false)
    // The second event finds `missed` already reset, so it starts no further run.
    hidePage(false)
    expect(task).toHaveBeenCalledTimes(1)
  })
})

describe('a countdown', () => {
  it('begins at the full time after each start, and reports its end once', async () => {
    const whenOver = vi.fn()
    const { used: countdown } = mountComposable(() => useCountdown(60, whenOver))
    expect(countdown.secondsLeft.value).toBe(0)
    countdown.start()
    await vi.advanceTimersByTimeAsync(59_000)
    expect(countdown.secondsLeft.value).toBe(1)
    countdown.start()
    await vi.advanceTimersByTimeAsync(59_000)
    expect([countdown.secondsLeft.value, whenOver.mock.calls.length]).toEqual([1, 0])
    // The tick at 60 seconds sets 0 and stops the timer, so the remaining nine seconds can't
    // report the end again.
    await vi.advanceTimersByTimeAsync(10_000)
    expect([countdown.secondsLeft.value, whenOver.mock.calls.length]).toEqual([0, 1])
  })
})
