/*
 * Checks the time limit for a position request that is never answered. With a timeout of 5 seconds
 * the limit is 15 + 5 = 20, so it is still waiting after 10 and has ended by 30.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { currentPosition } from './position'

it('currentPosition gives up if the permission dialog stays open, but leaves time to answer it', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition: () => {} } })
  onTestFinished(() => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  })
  const ended = vi.fn()
  void currentPosition({ timeout: 5000 }).then(ended)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(ended).toHaveBeenCalledWith(undefined)
})
