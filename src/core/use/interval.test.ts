import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { inScreen } from '#testing/inScreen'
import { useCountdown, useInterval } from './interval'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function hidePage(hidden: boolean) {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden)
  document.dispatchEvent(new Event('visibilitychange'))
}

describe('an interval', () => {
  it('waits for a slow run before it begins the next', async () => {
    let reply = () => {}
    const task = vi.fn(() => new Promise<void>((resolve) => (reply = resolve)))
    inScreen(() => useInterval(task, 1000, { immediate: true }))
    await vi.advanceTimersByTimeAsync(3500)
    expect(task).toHaveBeenCalledTimes(1)
    reply()
    await vi.advanceTimersByTimeAsync(1000)
    expect(task).toHaveBeenCalledTimes(2)
  })

  it('ends with the screen, even when it is started by a reply that came too late', async () => {
    const task = vi.fn()
    const { used: polling, leave } = inScreen(() => useInterval(task, 1000, { immediate: true }))
    leave()
    polling.start()
    await vi.advanceTimersByTimeAsync(5000)
    expect(task).toHaveBeenCalledTimes(1)
  })

  it('rests while the page is hidden and makes up for it once', async () => {
    const task = vi.fn()
    inScreen(() => useInterval(task, 1000, { whileVisible: true }))
    hidePage(true)
    await vi.advanceTimersByTimeAsync(5000)
    expect(task).not.toHaveBeenCalled()
    hidePage(false)
    hidePage(false)
    expect(task).toHaveBeenCalledTimes(1)
  })
})

describe('a countdown', () => {
  it('begins anew at each start and reports its end once', async () => {
    const whenOver = vi.fn()
    const { used: countdown } = inScreen(() => useCountdown(60, whenOver))
    expect(countdown.secondsLeft.value).toBe(0)
    countdown.start()
    await vi.advanceTimersByTimeAsync(59_000)
    expect(countdown.secondsLeft.value).toBe(1)
    countdown.start()
    await vi.advanceTimersByTimeAsync(59_000)
    expect([countdown.secondsLeft.value, whenOver.mock.calls.length]).toEqual([1, 0])
    await vi.advanceTimersByTimeAsync(10_000)
    expect([countdown.secondsLeft.value, whenOver.mock.calls.length]).toEqual([0, 1])
  })
})
