/*
 * Opens the whole client and uses it as a visitor would: one test goes through the weather
 * dialogs, the other follows the intro across pages, sessions and dialogs. The second needs
 * `holdTimers` before the client opens, so that the intro's timers are caught from the start.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { openClient, screen, waitFor } from '#testing'

const HOME = '/ec/h5/home'
/**
 * A query that returns null, so that tests can also check that the intro is absent.
 */
const skipButton = () => screen.queryByRole('button', { name: '跳过开场动画' })

it('the place button shows the weather of today, and the whole forecast after another click', async () => {
  const { user } = await openClient('/ec/h5/mine')
  await user.click(await screen.findByRole('button', { name: /澄湾.*\d°C/ }))
  await screen.findByText('经度 121.94 · 纬度 30.13')
  expect(document.querySelectorAll('[role=dialog] li')).toHaveLength(3)

  await user.click(screen.getByRole('button', { name: /查看 7 天预报/ }))
  const dialog = await screen.findByRole('dialog', { name: '实时天气' })
  expect(screen.queryByRole('dialog', { name: '位置与天气' })).toBeNull()
  expect(dialog.querySelectorAll('li')).toHaveLength(7)
})

/** The delay before the intro. The intro itself takes longer. */
const DELAY_MS = 500

/**
 * Holds the timers of the intro until the returned function runs them, so that a slow machine doesn't matter.
 */
function holdTimers(): (maxMs?: number) => Promise<void> {
  // The real functions are kept, since short timers and the pause below still need them.
  const { setTimeout: start, clearTimeout: stop } = globalThis
  const held = new Map<unknown, { run: () => void; ms: number }>()
  vi.stubGlobal('setTimeout', (run: () => void, ms = 0) => {
    if (ms < DELAY_MS || ms > 5000) return start(run, ms)
    const timer = {}
    held.set(timer, { run, ms })
    return timer
  })
  // `delete` returns true for a held timer; any other goes to the real function.
  vi.stubGlobal('clearTimeout', (timer: never) => held.delete(timer) || stop(timer))
  onTestFinished(() => {
    vi.unstubAllGlobals()
  })
  return async (maxMs = 5000) => {
    // Loops over a copy, so timers that a callback adds wait for the next call. A callback can
    // also clear a later timer of the copy, hence the check.
    for (const [timer, { run, ms }] of [...held]) {
      const isCleared = !held.has(timer)
      if (isCleared || ms > maxMs) continue
      held.delete(timer)
      run()
    }
    await new Promise((resolve) => start(resolve, 50))
  }
}

it('the intro plays once in a session, goes on after a change of page, and waits until no dialog is open', async () => {
  const runTimers = holdTimers()
  const { router, user } = await openClient(HOME)
  // Repeated because the delay may not have started yet. The limit of 500 ms leaves the intro's
  // longer timers held, so it can't end before the click.
  await waitFor(() => runTimers(DELAY_MS).then(() => expect(skipButton()).toBeTruthy()))
  await user.click(skipButton()!)
  await waitFor(() => runTimers().then(() => expect(skipButton()).toBeNull()))
  await router.push('/ec/h5/mine')
  await router.push(HOME)
  await runTimers()
  expect(skipButton()).toBeNull()

  // Makes the intro due again, as in a new session.
  sessionStorage.clear()
  await router.push('/ec/h5/mine')
  await router.push(HOME)
  await user.click(screen.getByRole('button', { name: '更换皮肤' }))
  await screen.findByRole('dialog', { name: '更换皮肤' })
  await runTimers()
  expect(skipButton()).toBeNull()
  await user.keyboard('{Escape}')
  // No timers are run here: closing the dialog alone must start the intro.
  await waitFor(() => expect(skipButton()).toBeTruthy())
  await router.push('/ec/h5/mine')
  expect(skipButton()).toBeTruthy()
})
